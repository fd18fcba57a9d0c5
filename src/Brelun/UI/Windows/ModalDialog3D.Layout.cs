namespace Brelun.UI;

public sealed partial class ModalDialog3D
{
    private const int k_linesOfBody = 5;

    public static readonly Template Template = Ui.Window<ModalDialog3D>("Two button dialog", 0, (dialog, ui) =>
    {
        ui.Frame(0.22f, hasText: true);
        ui.Answers(dialog.LeftButtonPressed, dialog.Decline);
        dialog.m_title = ui.Title("Title");
        dialog.m_body = ui.Text("", k_linesOfBody);
        ui.Row(() =>
        {
            dialog.m_leftButton = ui.MainButton("Yes", null, dialog.LeftButtonPressed);
            dialog.m_rightButton = ui.MainButton("No", null, dialog.RightButtonPressed);
        });
    });

    /// <summary>An icon stands before the text.</summary>
    private static void Label(UIButton3D button, string text, Template? icon)
    {
        button.SetButtonText(text);
        button.SetIcon(icon);
        if (icon is null)
        {
            button.m_myText!.Transform.LocalPosition = Vector3.Zero;
            return;
        }
        const float size = UiStyle.k_largeIcon, gap = UiStyle.k_betweenEquals;
        float textWidth = button.m_myText!.GetTextBoundsUnscaled().Size.X;
        button.m_myText.Transform.LocalPosition = new Vector3((size + gap) / 2, 0, 0);
        Transform mark = button.m_iconContainer!.GetBelow<UIText3D>(inactiveToo: true)!.Transform;
        mark.LocalPosition = new Vector3(-(textWidth + gap) / 2, 0, 0);
        mark.LocalScale = new Vector3(size / UiStyle.k_ringIcon);
    }
}
