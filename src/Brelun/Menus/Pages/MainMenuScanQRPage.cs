using Brelun.Content.Cloud;

namespace Brelun.Menus;

/// <summary>Takes codes that people bring, and opens what they lead to.</summary>
public sealed class MainMenuScanQRPage : UIPage3D, I_UiSubPage, I_UiLayout<MainMenuScanQRPage>
{
    private const float k_dropHeight = 0.072f;

    [Authored] public MainMenuWindow m_mainMenuWindow = null!;
    [Authored] public CodeField m_codeField = null!;
    [Authored] public UIText3D m_statusText = null!;

    public static void Layout(MainMenuScanQRPage page, Ui ui)
    {
        ui.Text("Type or paste the code<br>that somebody gave you.", lines: 2);
        page.m_codeField = CodeField.AddTo(ui, "BRL:A:...");
        ui.DropPlace(k_dropHeight, Icons.QrCode, "Or drop a picture of it here");
        page.m_statusText = ui.Detail("", lines: 2);
    }

    protected override void OnCreated() => QRCodePublishingManager.Instance.RegisterScanQRPage(this);

    protected override void OnEnabled()
    {
        base.OnEnabled();
        QRCodePublishingManager.Instance.EnableQRImport();
        CheckPublishingManagerState();
        CloudManager.Instance.PingServer();
    }

    protected override void OnDisabled() => QRCodePublishingManager.Instance.OrNull()?.DisableQRImport();

    public void BackPressed() => m_mainMenuWindow.ShowSubPage(m_mainMenuWindow.m_importSelectPage);

    public void CheckPublishingManagerState() => m_statusText.SetText(QRCodePublishingManager.Instance.GetErrorMessage());

    public void ForceStopQRCodetracking()
    {
        if (SceneObject.IsActiveInHierarchy)
            BackPressed();
    }
}
