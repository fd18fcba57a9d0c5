using Brelun.Keeping;
using Brelun.Physics;

namespace Brelun.Menus;

/// <summary>Leads back to an empty scene in a room as it is at first.</summary>
public sealed class MainMenuClearScenePage : RoomMasterPage, I_UiLayout<MainMenuClearScenePage>
{
    [Authored] public MainMenuWindow m_mainMenuWindow = null!;

    public static void Layout(MainMenuClearScenePage page, Ui ui) => page.LayoutForMaster(ui, "Only the room master can<br>clear the scene.", () =>
    {
        StageFigure.Add(ui);
        ui.Text("This removes everything from the room,<br>for everybody.", lines: 2);
        ui.MainButton("Clear", Icons.Clear, page.ClearScenePressed);
    });

    private void ClearScenePressed()
    {
        if (!MayChange)
            FloatingTextManager.Instance.Display("You are not room master", Transform.Position);
        else
            KeptScenes.Instance.LetGo(Clear);
        m_mainMenuWindow.ClearShownPage();
        // Which leads back to what stood there.
        m_mainMenuWindow.ShowWelcomePage();
    }

    private void Clear()
    {
        if (!MayChange || GameManager.Instance.GetStage() is not { } stage)
            return;
        // What people have worked on or saved waits on the first page.
        bool isUntouched = stage.State is { IsFirst: true, HasUnsavedWork: false };
        SceneObject[] toys = [.. stage.GetChildren().Where(thing => isUntouched && !thing.IsPartOfPerson).Select(thing => thing.SceneObject)];
        RemovedThings.Removed? removed = RemovedThings.Describe(toys);
        Vector3 middle = FindMiddleOfSeen(toys);
        string? scene = KeptScenes.NameAfterClearing(stage);
        var removedThings = World.Service<RemovedThings>();
        (RemovedThings.Removed[] before, RemovedThings.Scene? sceneBefore) = (removedThings.All, removedThings.ClearedScene);
        stage.ClearStage();
        stage.SetToDefaultBoundarySize();
        PhysicsManager.Instance.SetToDefaultQuality();
        removedThings.ClearedScene = scene is null ? sceneBefore : new(scene, before, () => KeptScenes.Instance.GoOnWith(scene));
        if (scene is null)
            removedThings.TakeUp(before);
        if (removed is not null)
            BringBackCard.Show(removed, middle);
        FloatingTextManager.Instance.Display(KeptScenes.k_cleared, Transform.Position);
    }

    /// <summary>Middle of the toys that are seen. Those that were thrown or flown away would draw it out of sight.</summary>
    private static Vector3 FindMiddleOfSeen(SceneObject[] toys)
    {
        Camera eye = GameCamera.main;
        Vector3[] seen = [.. toys.Select(toy => toy.Transform.Position).Where(place => GameUtils.IsInCameraView(place, eye, 0))];
        return seen.Length > 0 ? seen.Aggregate(Vector3.Add) / seen.Length : eye.Transform.Position + eye.Transform.Forward;
    }
}
