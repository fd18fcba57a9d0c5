namespace Brelun.UI;

/// <summary>
/// Numbers and searches are seldom typed on: all of the old one is selected, and the first key replaces it. Another click
/// ends that.
/// </summary>
public partial class UIInputTextField
{
    private const float k_selectionHeight = 0.009f, k_besideSelected = 0.001f;

    [Authored(optional: true)] public bool m_isReplacedByTyping;

    private bool m_isSelected;
    private SceneObject? m_selection;

    private void ShowSelection()
    {
        m_selection.OrNull()?.SetActive(m_isSelected);
        if (!m_isSelected)
            return;
        UiAssets assets = World.Service<UiAssets>();
        m_selection = m_selection.OrNull() ?? World.CreateObject("Selection", m_text.SceneObject);
        MeshRenderer ground = m_selection.Get<MeshRenderer>() ?? m_selection.Add<MeshRenderer>(made =>
            (made.Material, made.CastsShadows) = (assets.Flat(UiStyle.s_pointed), false));
        float width = m_text.GetTextBoundsUnscaled().Size.X;
        ground.Mesh = assets.MeshOf(new Slab(width + 2 * k_besideSelected, k_selectionHeight, k_besideSelected) { Thickness = UiStyle.k_hair, Shadow = 0 });
        m_selection.Transform.LocalPosition = new Vector3(m_text.GetTextObject()?.Transform.LocalPosition.X ?? 0, 0, -UiStyle.k_hair);
    }
}
