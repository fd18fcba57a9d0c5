namespace Brelun.Menus;

/// <summary>How many things stand in the room, and which.</summary>
public sealed class MainMenuRoomItemsPage : UIPage3D, I_UiLayout<MainMenuRoomItemsPage>
{
    private const int k_mostLines = 8;

    [Authored] public UIText3D m_statusText = null!;
    [Authored] private UIText3D m_names = null!;

    public static void Layout(MainMenuRoomItemsPage page, Ui ui)
    {
        page.m_statusText = ui.Text("Items on stage: 0");
        page.m_names = ui.Text("", lines: k_mostLines);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (GameManager.Instance.GetStage() is not { } stage)
            return;
        m_statusText.SetText($"Items on stage: {stage.GetItemCount()}");
        string[] kinds = [.. stage.GetChildren().Where(thing => !thing.IsPartOfPerson)
            .CountBy(thing => GameUtils.NameOf(thing.SceneObject))
            .OrderByDescending(kind => kind.Value)
            .Select(kind => kind.Value > 1 ? $"{kind.Value} x {kind.Key}" : kind.Key)];
        if (kinds.Length > k_mostLines)
            kinds = [.. kinds.Take(k_mostLines - 1), $"and {kinds.Length - k_mostLines + 1} other kinds"];
        m_names.SetText(string.Join('\n', kinds));
    }
}
