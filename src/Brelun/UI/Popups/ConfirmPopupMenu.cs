/*
 * Asks yes or no in a popover; SetCallbacks stores what each answer runs, and both buttons go
 * through Answer, which drops a press that comes too soon after enabling.
 */
namespace Brelun.UI;

/// <summary>A small question beside what it is about.</summary>
public sealed class ConfirmPopupMenu : Component
{
    [Authored] public UIButton3D m_myYesButton = null!, m_myNoButton = null!;
    [Authored] public UIText3D m_question = null!;

    private Action? m_yes, m_no;
    private double m_askedAt;

    public static readonly Template Template = Ui.Part<ConfirmPopupMenu>("Confirm", (popup, ui) => ui.Popover(() =>
    {
        popup.m_question = ui.Text("Are you sure?");
        ui.Row(() =>
        {
            // Looks the callback up at the press, so one set after the template was built still
            // counts.
            popup.m_myYesButton = ui.Button("Yes", () => popup.Answer(popup.m_yes));
            popup.m_myNoButton = ui.Button("No", () => popup.Answer(popup.m_no));
        });
    }));

    protected override void OnEnabled() => m_askedAt = World.Clock.Time;

    public void SetCallbacks(Action yes, Action no)
    {
        (m_yes, m_no) = (yes, no);
        // Here no is passed bare, so unlike accept it skips the wait in Answer.
        WayOut.AddTo(SceneObject, WayOutOf.Menu, no, accept: () => Answer(yes));
    }

    private void Answer(Action? action)
    {
        if (World.Clock.Time >= m_askedAt + WaysOut.k_doubleClick)
            action?.Invoke();
    }
}
