/*
 * Builds the widgets of the placement window and ties each to its handler. The tabs switch between
 * the rotation, position and scale pages, with the Copy and Paste row standing outside them.
 * LoadValues and the handlers reach the widgets by axis number, so each array must keep its order:
 * X, Y, Z, or width, height, length, for 0 to 2.
 */
namespace Brelun.Manipulation;

public sealed partial class TransformWindow
{
    private const float k_farthest = 100;
    private const float k_largestScale = 1000;

    /// <summary>Down to a millimetre.</summary>
    private const int k_decimals = 3;

    private static readonly string[] s_axes = ["X", "Y", "Z"];

    [Authored] private UIPage3D m_rotationPage = null!, m_positionPage = null!, m_scalePage = null!;
    [Authored] private UIToggleGroup m_tabs = null!;
    [Authored] private LaserPointerArrow m_arrowPointer = null!;
    [Authored] private SceneObject m_copyButton = null!, m_pasteButton = null!, m_axisArrows = null!;
    [Authored] private UISlider3D[] m_rotationSliders = null!;
    [Authored] private UIInputNumericWithButtons[] m_positionInputs = null!, m_sizeInputs = null!;
    [Authored] private UIInputNumericWithButtons m_scaleInput = null!;

    public static readonly Template Template = Ui.Window<TransformWindow>("Placement", theme: 1, (window, ui) =>
    {
        ui.Frame("Placement", 0.24f, window.StopTransforming);
        // The pages are made further down, so these callbacks read the page fields when a tab is
        // pressed, not now. Rotation must stay first: OnCreated shows that page and marks index 0.
        window.m_tabs = ui.Tabs(
            ("Rotation", () => window.ShowTab(window.m_rotationPage, localAxisArrows: false)),
            ("Position", () => window.ShowTab(window.m_positionPage, localAxisArrows: false)),
            ("Scale", () => window.ShowTab(window.m_scalePage, localAxisArrows: true)));
        // Ends at 359 because 360 would be the same turn as 0. WholeDegrees brings loaded angles
        // into this range.
        window.m_rotationPage = ui.Page("Rotation", () =>
            window.m_rotationSliders = Array.ConvertAll(s_axes, axis => ui.Slider(axis, 0, k_lastDegree, 1, window.OnRotationChanged, "degrees")));
        window.m_positionPage = ui.Page("Position", () =>
            window.m_positionInputs = Array.ConvertAll(s_axes, axis => Field(ui, axis, "m", -k_farthest, k_farthest, 0.01f, window.OnPositionChanged)));
        window.m_scalePage = ui.Page("Scale", () =>
        {
            // The range begins at 0, yet OnScaleChanged takes only values above 0 and otherwise
            // writes the present scale back.
            window.m_scaleInput = Field(ui, "Scale", "", 0, k_largestScale, 0.1f, window.OnScaleChanged);
            // A typed side scales the whole object by its ratio: at scale 1 and a width of 0.5 m,
            // typing 1 gives scale 2.
            window.m_sizeInputs =
            [
                Field(ui, "Width", "m", 0, k_largestScale, 0.01f, window.OnWidthInputChanged),
                Field(ui, "Height", "m", 0, k_largestScale, 0.01f, window.OnHeightInputChanged),
                Field(ui, "Length", "m", 0, k_largestScale, 0.01f, window.OnLengthInputChanged),
            ];
        });
        ui.Row(() =>
        {
            window.m_copyButton = ui.Button("Copy", Icons.Copy, window.OnCopyPressed).SceneObject;
            window.m_pasteButton = ui.Button("Paste", Icons.Paste, window.OnPastePressed).SceneObject;
        });
        ui.Detail("Copy takes position, rotation and scale.");
        window.m_arrowPointer = ui.PointerArrow();
        window.m_axisArrows = window.World.Instantiate(ManipulatorIcon.Move, window.SceneObject);
        // Hidden until ConfigureWith has an object to show them on.
        window.m_axisArrows.SetActive(false);
    });

    private static UIInputNumericWithButtons Field(Ui ui, string caption, string unit, float min, float max, float step, Action onChanged)
    {
        // Filled inside the callback below, so returning it relies on Row running that callback
        // before it returns.
        UIInputNumericWithButtons field = null!;
        ui.Row(() =>
        {
            ui.Text(caption);
            field = ui.NumberField(min, max, step, onChanged);
            field.m_mostDecimals = k_decimals;
            ui.Detail(unit);
        });
        return field;
    }
}
