namespace Brelun.UI;

public sealed partial class ModalDialog3D
{
    private const int k_linesOfBody = 4;

    public static readonly Template Template = Ui.Window<ModalDialog3D>("Two button dialog", 0, (dialog, ui) =>
    {
        ui.Frame(0.22f, hasText: true);
        dialog.m_title = ui.Title("Title");
        dialog.m_body = ui.Text("", k_linesOfBody);
        ui.Row(() =>
        {
            dialog.m_leftButton = ui.MainButton("Yes", null, dialog.LeftButtonPressed);
            dialog.m_rightButton = ui.MainButton("No", null, dialog.RightButtonPressed);
        });
        // The names of buttons that show icons.
        ui.Gap();
    });

    /// <summary>An icon takes the place of the text, which then shows only while a pointer is on the button.</summary>
    private static void Label(UIButton3D button, string text, Template? icon)
    {
        button.SetButtonText(text);
        button.SetIcon(icon);
        button.m_textContainer!.SetActive(icon is null);
    }
}
