namespace Brelun.UI;

/// <summary>A small question beside what it is about.</summary>
public sealed class ConfirmPopupMenu : Component
{
    [Authored] public UIButton3D m_myYesButton = null!, m_myNoButton = null!;

    private Action? m_yes, m_no;

    public static readonly Template Template = Ui.Part<ConfirmPopupMenu>("Confirm", (popup, ui) => ui.Popover(() =>
    {
        ui.Text("Are you sure?");
        ui.Row(() =>
        {
            popup.m_myYesButton = ui.Button("Yes", () => popup.m_yes?.Invoke());
            popup.m_myNoButton = ui.Button("No", () => popup.m_no?.Invoke());
        });
    }));

    public void SetCallbacks(Action yes, Action no)
    {
        (m_yes, m_no) = (yes, no);
        WayOut.AddTo(SceneObject, WayOutOf.Menu, no, accept: yes);
    }
}
