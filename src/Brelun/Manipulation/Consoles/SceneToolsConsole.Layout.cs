/*
 * Lays out the window with which the whole scene is scaled, moved and turned. Each button stands
 * by the fields it uses, and nothing happens on typing: the handlers read the numbers when a
 * button is pressed.
 */
namespace Brelun.Manipulation;

public sealed partial class SceneToolsConsole
{
    /// <summary>Largest number of metres, and largest factor, that can be typed: from farther away nobody brings a scene back.</summary>
    private const float k_most = 100;

    /// <summary>
    /// Ten full turns either way.
    /// </summary>
    private const float k_mostDegrees = 3600;

    [Authored] private UIInputTextField m_scaleByText = null!, m_moveXText = null!, m_moveYText = null!, m_moveZText = null!, m_rotateText = null!;

    public static readonly Template Template = Ui.Window<SceneToolsConsole>("Scene tools", theme: 1, (console, ui) =>
    {
        ui.Frame("Scene tools", 0.26f, console.OnClosedPressed);
        ui.Text("Scale everything by");
        ui.Row(() =>
        {
            // Lets through -100 to 100; zero and less are turned down only when the change is
            // carried out.
            console.m_scaleByText = Field("Factor", k_most);
            ui.Button("Scale", Icons.Size, console.OnScaleByPressed);
        });
        ui.Text("Move everything by metres");
        ui.Row(() =>
        {
            console.m_moveXText = Field("X", k_most);
            console.m_moveYText = Field("Y", k_most);
            console.m_moveZText = Field("Z", k_most);
        });
        // One press reads all three fields, and one without a number counts as 0: with only Y
        // filled in, things move along y alone.
        ui.Button("Move", Icons.Move, console.OnMoveByPressed);
        ui.Text("Turn everything by degrees");
        ui.Row(() =>
        {
            console.m_rotateText = Field("Degrees", k_mostDegrees);
            ui.Button("Turn", Icons.Refresh, console.OnRotateByPressed);
        });

        // Makes a decimal field with the same limit on both sides of zero, so that a minus sign
        // moves or turns the other way.
        UIInputTextField Field(string placeholder, float most)
        {
            UIInputTextField field = ui.TextField(placeholder, () => { });
            (field.m_contentType, field.m_isReplacedByTyping) = (UIInputTextField.CONTENT_TYPE.DECIMAL, true);
            (field.m_minValue, field.m_maxValue) = (-most, most);
            return field;
        }
    });
}
