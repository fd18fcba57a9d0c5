namespace Brelun.UI;

/// <summary>Fills a slider's track up to the handle, and shows on handle and number what the slider is doing.</summary>
[FrameOrder(FrameOrder.Windows)]
internal sealed class UISliderLook : Component
{
    /// <summary>Stretched from the track's beginning to the handle.</summary>
    internal static readonly Slab s_fill = UiStyle.Groove(new Vector2(0.1f, UiStyle.k_trackHeight)) with { Radius = 0 };

    [Authored] public SceneObject m_fill = null!;

    private UISlider3D m_slider = null!;
    private MeshRenderer m_handle = null!;
    private UiAssets m_assets = null!;
    private float m_shown = float.NaN;

    protected override void OnCreated()
    {
        m_slider = Get<UISlider3D>()!;
        m_handle = m_slider.m_handle.GetBelow<MeshRenderer>(inactiveToo: true)!;
        m_assets = World.Service<UiAssets>();
    }

    protected override void OnLateFrame()
    {
        FillTrack();
        Material handle = !m_slider.GetInteractionEnabled() ? m_assets.Flat(UiStyle.s_ivoryOff)
            : m_slider.IsBeingFocused() ? m_assets.IvoryPointed
            : m_assets.Flat(UiStyle.s_ivory);
        if (m_handle.Material != handle)
            m_handle.Material = handle;
        // The number stands on the handle, or on the dark one that shows where a press would lead.
        Colour letters = m_slider.m_previewHandle.IsActive ? UiStyle.s_cream : UiStyle.s_ink;
        if (m_slider.m_myText is not { } text || text.m_frontColor == letters)
            return;
        text.m_frontColor = letters;
        text.Rebuild();
    }

    private void FillTrack()
    {
        float handle = m_slider.m_handle.Transform.LocalPosition.X;
        if (handle == m_shown)
            return;
        m_shown = handle;
        // It begins inside the rounded end of the track.
        const float start = -UiStyle.k_handleWidth / 2 + UiStyle.k_trackHeight / 2;
        Transform fill = m_fill.Transform;
        fill.LocalPosition = new Vector3((start + handle) / 2, 0, -UiStyle.k_grooveHeight - 2 * UiStyle.k_hair);
        fill.LocalScale = new Vector3((handle - start) / s_fill.Width, 1, 1);
    }
}
