namespace Brelun.Menus;

/// <summary>A page whose controls only the room's master may use. Everybody else can become master there.</summary>
public abstract class RoomMasterPage : UIPage3D
{
    [Authored] public SceneObject m_allowedToOperateContent = null!;
    [Authored] public SceneObject m_forbiddenToOperateContent = null!;

    /// <summary>Whether this user may use the controls of such pages.</summary>
    protected static bool MayChange => NetManager.Instance.IsMasterClient;

    protected void LayoutForMaster(Ui ui, string whatOthersRead, Action controls) => ui.Stack(() =>
    {
        m_allowedToOperateContent = ui.Group("Controls", controls);
        m_forbiddenToOperateContent = AddRequest(ui, whatOthersRead);
    });

    internal static SceneObject AddRequest(Ui ui, string whatOthersRead) => ui.Group("Request", () =>
    {
        ui.Text(whatOthersRead, lines: 2);
        ui.Button("Become master", Icons.Master, RequestBecomeMasterPressed);
    });

    private static void RequestBecomeMasterPressed() => NetManager.Instance.RequestBecomeMaster();

    protected override void OnEnabled()
    {
        base.OnEnabled();
        HandleIsMasterLogic();
    }

    [Notice]
    protected virtual void OnMasterClientChanged()
    {
        m_allowedToOperateContent.SetActive(false);
        m_forbiddenToOperateContent.SetActive(!MayChange);
        Cancel(HandleIsMasterLogic);
        // A double click on "Become master" would hit "Clear", which stands in its place.
        After(WaysOut.k_doubleClick, HandleIsMasterLogic);
    }

    private void HandleIsMasterLogic()
    {
        m_allowedToOperateContent.SetActive(MayChange);
        m_forbiddenToOperateContent.SetActive(!MayChange);
    }
}
