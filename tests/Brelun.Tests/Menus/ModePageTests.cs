using Brelun.Manipulation;

namespace Brelun.Tests.Menus;

public sealed class ModePageTests : RoomTest
{
    [Fact]
    public void A_hand_can_wear_the_choice_of_the_mode()
    {
        World world = Start();
        Drive(world, """
            click Mode
            wait 0.3
            """);
        MainMenuModePage page = world.Find<MainMenuModePage>()!;
        EditModeHandUIWindow hand = world.FindAll<EditModeHandUIWindow>().First(menu => menu.SceneObject.Name == "hand ui right");
        In(world, () => hand.Equip(page, "Mode", emitEquippedText: false));
        Run(0.2f);
        Assert.True(In(world, () => GameSettings.Instance.GetPlayModeEnabled()));
        HandUIPageMode worn = hand.SceneObject.GetBelow<HandUIPageMode>(inactiveToo: true)!;
        In(world, () => worn.SceneObject.GetBelow<CHUIButtonMain>(inactiveToo: true)!.OnClickEvents.Run());
        Run(0.2f);
        Assert.False(In(world, () => GameSettings.Instance.GetPlayModeEnabled()));
        Assert.False(In(world, () => page.IsContextAvailable("Mode")));
        In(world, worn.UnequipPressed);
        Run(0.2f);
        Assert.True(In(world, () => page.IsContextAvailable("Mode")));
    }
}
