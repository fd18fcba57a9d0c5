/*
 * Builds the question dialog once from a template and fits it to each question. The template fills
 * the part fields, RememberPlaces records the size and places of that first layout, and Fit works
 * out later layouts from those records, so changes do not add up. Fit measures the body text and
 * needs an active window, so both come first.
 */
namespace Brelun.UI;

public sealed partial class ModalDialog3D
{
    private const int k_mostLines = 6;
    private const float k_width = 0.2f, k_signSize = 0.015f, k_caseHeight = 0.07f;

    [Authored] private UICase m_case = null!;
    [Authored] private UIText3D m_sign = null!;
    [Authored] private SceneObject m_words = null!, m_twoAnswers = null!, m_oneAnswer = null!;
    [Authored] private UIButton3D m_onlyButton = null!;

    /// <summary>Size as it is made: with a thing in the case and one line of text.</summary>
    private Vector2 m_size;

    private Vector3 m_casePlace, m_wordsPlace, m_answersPlace, m_signPlace;

    public static readonly Template Template = Ui.Window<ModalDialog3D>("Two button dialog", 0, (dialog, ui) =>
    {
        ui.Frame(k_width, hasText: true);
        // Decline, not RightButtonPressed: it does nothing while an answer is needed, and gives a
        // notice its left action.
        ui.Answers(dialog.LeftButtonPressed, dialog.Decline);
        dialog.m_case = ui.Case(k_caseHeight);
        dialog.m_words = ui.Group("Words", () => ui.Row(() =>
        {
            dialog.m_sign = ui.Icon(Icons.Help, k_signSize);
            ui.Column(() =>
            {
                dialog.m_title = ui.Title("Title");
                dialog.m_body = ui.Text("", lines: 1);
            });
        }));
        ui.Stack(() =>
        {
            dialog.m_twoAnswers = ui.Group("Answers", () => ui.Row(() =>
            {
                dialog.m_leftButton = ui.MainButton("Yes", null, dialog.LeftButtonPressed);
                dialog.m_rightButton = ui.MainButton("No", null, dialog.RightButtonPressed);
            }));
            dialog.m_oneAnswer = ui.Group("Answer", () => dialog.m_onlyButton = ui.MainButton("Ok", null, dialog.LeftButtonPressed));
        });
    });

    private void RememberPlaces()
    {
        m_body.m_mostLines = k_mostLines;
        Vector3 size = UIWindowBody.GroundOf(SceneObject)!.Size;
        m_size = new Vector2(size.X, size.Y);
        (m_casePlace, m_wordsPlace) = (m_case.Transform.LocalPosition, m_words.Transform.LocalPosition);
        (m_answersPlace, m_signPlace) = (m_twoAnswers.Transform.LocalPosition, m_sign.Transform.LocalPosition);
    }

    /// <summary>The window is as high as what it shows.</summary>
    private void Fit(bool hasThing)
    {
        // The first line is already in m_size, so three lines add two pitches.
        float lines = m_body.m_size * Platform.Text.TextStyle.k_linePitch * (TextService.Instance.Measure(m_body).Lines - 1);
        float free = hasThing ? 0 : k_caseHeight + UiStyle.k_betweenGroups;
        Vector2 size = m_size with { Y = m_size.Y + lines - free };
        // The ground grows from its middle: 0.02 more height puts its upper edge 0.01 higher and
        // its lower edge 0.01 lower.
        var up = new Vector3(0, (size.Y - m_size.Y) / 2, 0);
        m_case.Transform.LocalPosition = m_casePlace + up;
        // Without a thing the words take the case's room. With one line, up is -free / 2, so words
        // and answers both rise by free / 2 and keep their distance.
        m_words.Transform.LocalPosition = m_wordsPlace + up + new Vector3(0, free, 0);
        m_sign.Transform.LocalPosition = m_signPlace - new Vector3(0, lines / 2, 0);
        m_twoAnswers.Transform.LocalPosition = m_oneAnswer.Transform.LocalPosition = m_answersPlace - up;
        UIWindowBody.Resize(UIWindowBody.GroundOf(SceneObject)!, size);
    }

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
        // Text and icon are centred as one: for a text width of 0.05, an icon of 0.02 and a gap of
        // 0.01, the text goes to 0.015 and the icon to -0.03.
        float textWidth = button.m_myText!.GetTextBoundsUnscaled().Size.X;
        button.m_myText.Transform.LocalPosition = new Vector3((size + gap) / 2, 0, 0);
        // Display also labels the buttons of the group that is off, hence inactiveToo.
        Transform mark = button.m_iconContainer!.GetBelow<UIText3D>(inactiveToo: true)!.Transform;
        mark.LocalPosition = new Vector3(-(textWidth + gap) / 2, 0, 0);
        mark.LocalScale = new Vector3(size / UiStyle.k_ringIcon);
    }
}
