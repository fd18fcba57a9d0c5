using Brelun.Manipulation;
using Brelun.UI;
using Brelun.Xr;

namespace Brelun.Tests.Sharing;

public sealed class MainMenuManagerTests : RoomTest
{
    private sealed class FloatingWindow(bool isBroken) : I_FreeFloatingMenuWindow
    {
        internal int m_closings, m_clearings;

        public void ManagerRequestsClose()
        {
            m_closings++;
            if (isBroken)
                throw new InvalidOperationException("stuck");
        }

        public void StageIsBeingCleared() => m_clearings++;
    }

    [Fact]
    public void Floating_windows_go_with_their_menu_even_after_one_that_fails()
    {
        World world = Start();
        using World.Visit visit = world.Enter();
        MainMenuManager manager = MainMenuManager.Instance;
        var windows = new[] { new FloatingWindow(isBroken: true), new FloatingWindow(isBroken: false) };
        foreach (FloatingWindow window in windows)
            manager.RegisterFreeFloatingWindow(window);
        Log.Expect("registered twice");
        manager.RegisterFreeFloatingWindow(windows[1]);
        Log.Expect("callback exception");

        manager.SetCurrentMainMenu(UIManager.Instance.GetMainMenu()!.SceneObject);
        StageOf(world).ClearStage();

        Assert.All(windows, window => Assert.Equal((1, 1), (window.m_closings, window.m_clearings)));
        foreach (FloatingWindow window in windows)
            manager.UnRegisterFreeFloatingWindow(window);
    }

    [Fact]
    public void The_menu_button_does_nothing_without_a_menu_and_never_hides_a_question()
    {
        World world = Start();
        using World.Visit visit = world.Enter();
        Player player = PlayerManager.Instance.GetLocalPlayer()!;
        player.ShowTwoButtonModalDialog("Warning", "Really?", "Ok", "Cancel", null, null, null, null);
        Run(0.2f);
        Assert.True(MainMenuManager.Instance.MenuButtonPressed(BPNode.RightHand));
        Assert.True(player.IsShowingModalDialog());
        player.ModalDialogComplete();

        MainMenuManager.Instance.SetCurrentMainMenu(null);
        Assert.False(MainMenuManager.Instance.MenuButtonPressed(BPNode.RightHand));
        Assert.False(player.IsShowingUI());
    }

    [Fact]
    public void The_first_window_lets_the_user_put_the_scene_on_the_floor_and_scan_the_room()
    {
        World world = Start();
        Stage stage = StageOf(world);
        SceneObject sceneObject = In(world, () =>
        {
            SceneObject made = world.Instantiate(StartupPlacementWindow.Template);
            made.Get<StartupPlacementWindow>()!.ConfigureWith(shouldShowPlacementPage: true, shouldShowMappingPage: true, shouldShowTutorialPage: false);
            PlayerManager.Instance.GetLocalPlayer()!.ShowModalUI(made, null, autoRotation: true, fastTracking: false, keepInView: false);
            return made;
        });
        Run(0.5f);
        StageCenterMarker marker = stage.SceneObject.GetBelow<StageCenterMarker>()!;
        Assert.False(marker.IsLocked());
        Assert.True(stage.GetMarkerPosition().Y < 1.2f);

        Drive(world, "click Done\nwait 0.2");
        Assert.True(marker.IsLocked());
        Drive(world, "click Yes\nwait 0.2");
        SpatialManager room = world.Find<SpatialManager>()!;
        Assert.True(room.IsCapturing());
        Drive(world, "click Done\nwait 0.2");
        Assert.True(room.IsMeshingEnabled() && !room.IsCapturing());
        Assert.Null(sceneObject.Get<StartupPlacementWindow>()!.GetCurrentActivePage());
    }
}
