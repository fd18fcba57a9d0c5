namespace Brelun.UI;

/// <summary>Fills a slider's track up to the handle, and lights the handle under a pointer.</summary>
[FrameOrder(FrameOrder.Windows)]
internal sealed class UISliderLook : Component
{
    /// <summary>Stretched from the track's beginning to the handle.</summary>
    internal static readonly Slab s_fill = UiStyle.Groove(new Vector2(0.1f, UiStyle.k_trackHeight)) with { Radius = 0 };

    [Authored] public SceneObject m_fill = null!;

    private UISlider3D m_slider = null!;
    private float m_shown = float.NaN;

    protected override void OnCreated() => m_slider = Get<UISlider3D>()!;

    protected override void OnLateFrame()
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
