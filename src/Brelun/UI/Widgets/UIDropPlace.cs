namespace Brelun.UI;

/// <summary>Shows by its corners that a file, held over the window, can be dropped.</summary>
public sealed class UIDropPlace : Component
{
    internal const string k_mark = "Mark";

    [Authored] public Material m_rest = null!, m_lit = null!;

    private bool m_isLit;

    protected override void OnFrame()
    {
        if (World.Desk.IsFileAbove == m_isLit)
            return;
        m_isLit = !m_isLit;
        foreach (SceneObject mark in SceneObject.Children)
            if (mark.Name == k_mark)
                mark.Get<MeshRenderer>()!.Material = m_isLit ? m_lit : m_rest;
    }
}
