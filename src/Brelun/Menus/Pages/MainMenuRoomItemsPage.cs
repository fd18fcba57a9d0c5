namespace Brelun.Menus;

public sealed class MainMenuRoomItemsPage : UIPage3D, I_UiLayout<MainMenuRoomItemsPage>
{
    [Authored] public UIText3D m_statusText = null!;

    public static void Layout(MainMenuRoomItemsPage page, Ui ui) => page.m_statusText = ui.Text("Items on stage: 0");

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (GameManager.Instance.GetStage() is { } stage)
            m_statusText.SetText($"Items on stage: {stage.GetItemCount()}");
    }
}
