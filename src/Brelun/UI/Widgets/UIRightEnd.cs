namespace Brelun.UI;

/// <summary>Widgets at the right end of a line. Those that are shown close up there.</summary>
public sealed class UIRightEnd : Component
{
    /// <summary>The parts from right to left, each with its width and its place from its right edge on.</summary>
    [Authored] public List<(SceneObject Part, float Width, float Place)> m_parts = [];

    [Authored] public float m_end;

    protected override void OnCreated() => CloseUp();

    public void Show(SceneObject part, bool isShown)
    {
        if (part.IsActive == isShown)
            return;
        part.SetActive(isShown);
        CloseUp();
    }

    private void CloseUp()
    {
        float right = m_end;
        foreach ((SceneObject part, float width, float place) in m_parts.Where(entry => entry.Part.IsActive))
        {
            part.Transform.LocalPosition = part.Transform.LocalPosition with { X = right + place };
            right -= width + UiStyle.k_betweenEquals;
        }
    }
}
