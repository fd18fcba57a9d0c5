namespace Brelun.Manipulation;

/// <summary>Builds menus from descriptions, and owns the dialog that asks the user to confirm.</summary>
public sealed partial class OptionsMenuGenerator : Singleton<OptionsMenuGenerator>
{
    private ModalDialog3D? m_twoButtonModalUI;

    protected override void OnStart() => GetTwoButtonModal();

    /// <summary>The dialog that asks the user to confirm, made when first asked for.</summary>
    public ModalDialog3D GetTwoButtonModal()
    {
        if (m_twoButtonModalUI.OrNull() is { } dialog)
            return dialog;
        SceneObject sceneObject = UIManager.Instance.MakeElement(ModalDialog3D.Template);
        sceneObject.SetActive(false);
        return m_twoButtonModalUI = sceneObject.Get<ModalDialog3D>()!;
    }

    /// <summary>Asks first.</summary>
    [Agreed]
    public void QuitGame() => PlayerManager.Instance.m_localPlayer.OrNull()?.ShowTwoButtonModalDialog(
        "Quit game", "Are you sure you want to quit?",
        "Yes", "No", UIManager.Instance.m_confirmIconPrefab, UIManager.Instance.m_cancelIconPrefab,
        QuitConfirm, null);

    public void QuitConfirm() => GameManager.Instance.ExitApp();

    [Agreed]
    public void DismissMenu() => MainMenuManager.Instance.DismissMainMenu();

    /// <summary>Shows how the program takes a lost connection.</summary>
    [Agreed]
    public void TestDisconnect()
    {
        if (NetManager.Instance.IsOnline)
            World.Room.Disconnect();
        else
            Log.Error("Can't TestDisconnect while offline, doing so would just break everything");
    }
}
