/*
 * Shows the number of items on stage and lists their kinds in two columns, renewed while the page
 * is open. OnEnabled starts ShowThings, which gets its lines from KindsOn and then orders its own
 * next run. OnDisabled has to cancel that run, or the counting would go on behind a closed page.
 */
namespace Brelun.Menus;

/// <summary>How many things stand in the room, and which.</summary>
public sealed class MainMenuRoomItemsPage : UIPage3D, I_UiLayout<MainMenuRoomItemsPage>
{
    private const int k_columns = 2, k_linesOfColumn = 4, k_mostLines = k_columns * k_linesOfColumn;

    /// <summary>Seconds from one count to the next: others add and remove things while one reads.</summary>
    private const float k_betweenCounts = 0.5f;

    [Authored] public UIText3D m_statusText = null!;
    [Authored] private UIText3D[] m_names = null!;

    public static void Layout(MainMenuRoomItemsPage page, Ui ui)
    {
        page.m_statusText = ui.Text("Items on stage: 0");
        StageFigure.Add(ui);
        ui.Row(() => page.m_names = [.. Enumerable.Range(0, k_columns).Select(_ => ui.Text("", lines: k_linesOfColumn))]);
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
            string[] kinds = KindsOn(stage);
            // Rounds up, so the left column is the longer one: five kinds give three and two.
            int first = (kinds.Length + 1) / k_columns;
            m_names[0].SetText(string.Join('\n', kinds[..first]));
            m_names[1].SetText(string.Join('\n', kinds[first..]));
        }
        // Ordered even without a stage, so that one which comes later is noticed.
        After(k_betweenCounts, ShowThings);
    }

    private static string[] KindsOn(Stage stage)
    {
        string[] kinds = [.. stage.GetChildren().Where(thing => !thing.IsPartOfPerson)
            .CountBy(thing => GameUtils.NameOf(thing.SceneObject))
            .OrderByDescending(kind => kind.Value)
            .Select(kind => kind.Value > 1 ? $"{kind.Value} x {kind.Key}" : kind.Key)];
        // The last line is kept for the rest: ten kinds give seven lines and "and 3 other kinds".
        return kinds.Length <= k_mostLines ? kinds : [.. kinds.Take(k_mostLines - 1), $"and {kinds.Length - k_mostLines + 1} other kinds"];
    }
}
