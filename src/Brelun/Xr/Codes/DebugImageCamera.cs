/*
 * Edits the reading options of a QRCodeTrackingDesktop and shows the picture that it loaded last.
 * The template builds the controls and gives each the same callback, TakeOptions, which writes to
 * the tracker. InitializeWith has to come before a control is used, since it sets that tracker and
 * brings the controls to its present options.
 */
namespace Brelun.Xr;

/// <summary>Shows developers the last picture in which a code was looked for, and the options of the reader.</summary>
public sealed class DebugImageCamera : UIWindow3D
{
    private const float k_width = 0.16f, k_picture = k_width - 2 * UiStyle.k_platePadding;

    [Authored] public UICodePicture m_preview = null!;
    [Authored] public UISlider3D m_greys = null!;
    [Authored] public UIToggle3D m_tryHarder = null!, m_tryInverted = null!, m_autoRotate = null!;

    private QRCodeTrackingDesktop? m_tracker;

    internal static readonly Template Template = Ui.Window<DebugImageCamera>("Reader of codes", theme: 0, (panel, ui) =>
    {
        ui.Frame(k_width, hasText: true);
        ui.GrabBar();
        panel.m_preview = ui.CodePicture(k_picture);
        panel.m_greys = ui.Slider("Greys", 2, ScanOptions.k_allGreys, 1, panel.TakeOptions, "levels");
        panel.m_tryHarder = ui.Toggle("Try harder", panel.TakeOptions);
        panel.m_tryInverted = ui.Toggle("Try inverted", panel.TakeOptions);
        panel.m_autoRotate = ui.Toggle("Try turned", panel.TakeOptions);
    });

    internal void InitializeWith(QRCodeTrackingDesktop tracker)
    {
        m_tracker = tracker;
        m_greys.SetValueVisual(tracker.Options.Greys);
        m_tryHarder.SetToggleVisual(tracker.Options.TryHarder);
        m_tryInverted.SetToggleVisual(tracker.Options.TryInverted);
        m_autoRotate.SetToggleVisual(tracker.Options.AutoRotate);
    }

    internal void ShowFrame(Texture picture) => m_preview.Show(picture);

    /// <summary>
    /// Builds the options anew from all four controls, whichever was changed. The tracker reads
    /// them when a picture comes in, so a change counts from the next picture on.
    /// </summary>
    private void TakeOptions() =>
        m_tracker!.Options = new ScanOptions(m_tryHarder.IsToggled(), m_tryInverted.IsToggled(), m_autoRotate.IsToggled(), (int)m_greys.GetValue());
}
