namespace Brelun.Menus;

/// <summary>How many things stand in the room, and which.</summary>
public sealed class MainMenuRoomItemsPage : UIPage3D, I_UiLayout<MainMenuRoomItemsPage>
{
    private const int k_mostLines = 8;

    /// <summary>Seconds; others add and remove things while one reads.</summary>
    private const float k_betweenCounts = 0.5f;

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
        ShowThings();
    }

    protected override void OnDisabled()
    {
        Cancel(ShowThings);
        base.OnDisabled();
    }

    private void ShowThings()
    {
        if (GameManager.Instance.GetStage() is { } stage)
        {
            m_statusText.SetText($"Items on stage: {stage.GetItemCount()}");
            m_names.SetText(string.Join('\n', KindsOn(stage)));
        }
        After(k_betweenCounts, ShowThings);
    }

    private static string[] KindsOn(Stage stage)
    {
        string[] kinds = [.. stage.GetChildren().Where(thing => !thing.IsPartOfPerson)
            .CountBy(thing => GameUtils.NameOf(thing.SceneObject))
            .OrderByDescending(kind => kind.Value)
            .Select(kind => kind.Value > 1 ? $"{kind.Value} x {kind.Key}" : kind.Key)];
        return kinds.Length <= k_mostLines ? kinds : [.. kinds.Take(k_mostLines - 1), $"and {kinds.Length - k_mostLines + 1} other kinds"];
    }
}
