namespace Brelun.Menus;

public sealed class MainMenuRoomItemsPage : UIPage3D, I_UiLayout<MainMenuRoomItemsPage>
{
    /// <summary>Seconds; others add and remove things while one reads.</summary>
    private const float k_betweenCounts = 0.5f;

    [Authored] public UIText3D m_statusText = null!;

    public static void Layout(MainMenuRoomItemsPage page, Ui ui) => page.m_statusText = ui.Text("Items on stage: 0");

    protected override void OnEnabled()
    {
        base.OnEnabled();
        ShowCount();
    }

    protected override void OnDisabled()
    {
        Cancel(ShowCount);
        base.OnDisabled();
    }

    private void ShowCount()
    {
        if (GameManager.Instance.GetStage() is { } stage)
            m_statusText.SetText($"Items on stage: {stage.GetItemCount()}");
        After(k_betweenCounts, ShowCount);
    }
}
