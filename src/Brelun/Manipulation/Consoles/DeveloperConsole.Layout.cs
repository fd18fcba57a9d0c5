/*
 * Lays out the developer console: traffic readings on top, the log below them, and a row that
 * steers the log. The builder stores the widgets in fields of the console and of its log console,
 * through which the running code later writes to them.
 */
using Platform.Text;

namespace Brelun.Manipulation;

public sealed partial class DeveloperConsole
{
    private const float k_width = 0.34f;

    [Authored] private UIText3D m_inText = null!, m_outText = null!, m_msgText = null!, m_msgResends = null!;
    [Authored] private UIToggle3D m_stackTraceToggle = null!;
    [Authored] private DeveloperLogConsole m_logger = null!;

    public static readonly Template Template = Ui.Window<DeveloperConsole>("Developer console", theme: 1, (console, ui) =>
    {
        // Added before any widget: the log's texts are stored in it, and the scroll buttons bind
        // to this instance.
        DeveloperLogConsole logger = console.m_logger = console.SceneObject.Add<DeveloperLogConsole>();
        ui.Frame("Developer console", k_width, console.OnHidePressed);
        ui.Row(() =>
        {
            console.m_inText = ui.Detail("In 0");
            console.m_outText = ui.Detail("Out 0");
            console.m_msgText = ui.Detail("Out: 0 In: 0");
            console.m_msgResends = ui.Detail("Res: 0");
        });
        logger.logCanvas = ui.Group("Log", () =>
        {
            // Shares its line count with the log console's paging, so both change together.
            logger.logText = ui.Detail("", DeveloperLogConsole.k_maxVisible);
            logger.logText.m_font = Fonts.Typewriter;
        });
        ui.Row(() =>
        {
            logger.placeText = ui.Detail("0 of 0");
            console.m_stackTraceToggle = ui.Toggle("Stack trace", console.OnStackTraceToggled);
            ui.IconButton(Icons.Up, "Older", logger.ScrollUp);
            ui.IconButton(Icons.Down, "Newer", logger.ScrollDown);
            ui.IconButton(Icons.Enter, "Newest", logger.JumpToBottom);
            ui.IconButton(Icons.List, "Show or hide", logger.ToggleVisibility);
        });
    });
}
