namespace Brelun.UI;

public sealed partial class ModalDialog3D
{
    private const int k_linesOfBody = 3;

    public static readonly Template Template = Ui.Window<ModalDialog3D>("Two button dialog", 0, (dialog, ui) =>
    {
        ui.Frame(0.22f);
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

    /// <summary>With an icon the text shows below the button, and only while a pointer is on it.</summary>
    private static void Label(UIButton3D button, string text, Template? icon)
    {
        button.SetButtonText(text);
        button.SetIcon(icon);
        button.m_showTextOnHighlight = icon is not null;
        button.m_textContainer!.SetActive(icon is null);
        float below = icon is null ? 0 : UiStyle.k_largeHeight / 2 + UiStyle.k_betweenGroups;
        button.m_myText!.Transform.LocalPosition = new Vector3(0, -below, 0);
    }
}
