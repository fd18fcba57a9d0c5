namespace Brelun.UI;

/// <summary>Shows a slider's state on its handle, and fills the track up to there.</summary>
[FrameOrder(FrameOrder.Windows)]
internal sealed class UISliderLook : Component
{
    /// <summary>Stretched from the track's beginning to the handle.</summary>
    internal static readonly Slab s_fill = UiStyle.Groove(new Vector2(0.1f, UiStyle.k_trackHeight)) with { Radius = 0 };

    [Authored(optional: true)] public SceneObject? m_fill;

    /// <summary>All that is honey-coloured while the slider can be used.</summary>
    [Authored] public MeshRenderer[] m_warmParts = [];

    private UISlider3D m_slider = null!;
    private MeshRenderer m_handle = null!;
    private float m_shown = float.NaN;

    protected override void OnCreated()
    {
        m_slider = Get<UISlider3D>()!;
        m_handle = m_slider.m_handle.GetBelow<MeshRenderer>(inactiveToo: true)!;
    }

    protected override void OnLateFrame()
    {
        UiAssets assets = World.Service<UiAssets>();
        Material handle = m_slider.LooksOff ? assets.Flat(UiStyle.s_ivoryOff)
            : m_slider.IsHeld ? assets.IvoryHeld
            : m_slider.IsBeingFocused() ? assets.IvoryPointed
            : assets.Flat(UiStyle.s_ivory);
        if (m_handle.Material != handle)
            ShowState(handle, assets.Flat(m_slider.LooksOff ? UiStyle.s_honeyOff : UiStyle.s_honey));
        // The number lies on the handle or on its preview.
        if (m_slider.m_myText.OrNull() is { } number)
            number.SetColour(m_slider.m_previewHandle.IsActive ? UiStyle.s_cream : UiStyle.s_ink);
        if (m_fill.IsAlive())
            FillTrack(m_fill.Transform, m_slider.m_handle.Transform.LocalPosition.X);
    }

    private void ShowState(Material handle, Material fill)
    {
        m_handle.Material = handle;
        foreach (MeshRenderer part in m_warmParts)
            part.Material = fill;
    }

    private void FillTrack(Transform fill, float handle)
    {
        if (handle == m_shown)
            return;
        m_shown = handle;
        // It begins inside the rounded end of the track.
        const float start = -UiStyle.k_handleWidth / 2 + UiStyle.k_trackHeight / 2;
        fill.LocalPosition = new Vector3((start + handle) / 2, 0, -UiStyle.k_grooveHeight - 2 * UiStyle.k_hair);
        fill.LocalScale = new Vector3((handle - start) / s_fill.Width, 1, 1);
    }
}
