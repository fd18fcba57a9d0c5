using Brelun.UI;

namespace Brelun.Tests.Menus;

public sealed class LoadingScreenTests : RoomTest
{
    [Fact]
    public void Nobody_waits_longer_than_he_likes_for_a_scene_that_never_comes()
    {
        World master = StartOnline(), guest = StartOnline();
        Announce();
        Assert.True(IsShown());
        Drive(guest, "keyboard Escape\nwait 0.5");
        Assert.False(IsShown());
        // Half a scene is not to be saved as a whole one.
        Assert.True(In(guest, () => StageOf(guest).AwaitsChildren));
        Run(10);
        Assert.False(In(guest, () => StageOf(guest).AwaitsChildren));
        Run(20);
        Announce();
        Assert.False(IsShown());

        void Announce()
        {
            In(master, () => master.NotifyAll("OnStageIsLoading"));
            Run(0.5f);
        }

        bool IsShown() => guest.FindAll<UIText3D>().Exists(text => text.GetTextString() == "Loading scene");
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_menu_comes_back_only_for_who_had_it_open(bool isOpen)
    {
        World master = StartOnline(), guest = StartOnline();
        In(guest, () => MainMenuManager.Instance.ShowMainMenuInFrontOfPlayer(force: true));
        if (!isOpen)
            In(guest, () => MainMenuManager.Instance.DismissMainMenu());
        Run(0.5f);
        In(master, () => master.NotifyAll("OnStageIsLoading"));
        Run(0.5f);
        In(master, () => master.NotifyAll("OnStageFinishedLoading"));
        Run(0.5f);
        Assert.Equal(isOpen, In(guest, () => PlayerManager.Instance.GetLocalPlayer()!.IsShowingUI()));
    }
}
