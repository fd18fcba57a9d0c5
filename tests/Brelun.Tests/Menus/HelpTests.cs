using Brelun.UI;

namespace Brelun.Tests.Menus;

public sealed class HelpTests : RoomTest
{
    [Fact]
    public void Help_is_offered_until_the_user_has_had_enough_of_it()
    {
        World world = Start();
        string answers = Drive(world, """
            click Mode
            wait 0.2
            click "Play and create"
            wait 0.5
            texts
            click "Don't show again"
            wait 0.2
            aim right 1,1,3
            wait 1
            """);
        Assert.Contains("Play keeps things simple. Create offers every tool.", answers);
        TutorialTooltipWidget help = In(world, () => UIManager.Instance.GetMainMenu()!.m_modePage.SceneObject.GetBelow<TutorialTooltipWidget>(inactiveToo: true)!);
        Assert.False(help.SceneObject.IsActive);

        In(world, () => GameSettings.Instance.ResetPreferences());
        Assert.True(help.SceneObject.IsActive);
        Assert.True(help.m_notSeenVFX.IsActive);
    }
}
