using Brelun.Manipulation;

namespace Brelun.Tests.Menus;

public sealed class SettingsPageTests : RoomTest
{
    [Fact]
    public void Each_option_does_what_it_says()
    {
        World world = Start();
        using World.Visit visit = world.Enter();
        GameSettings settings = GameSettings.Instance;
        settings.SetEnablePlayMode(false);
        Assert.Equal((false, true, true), (settings.GetSnappingEnabled(), settings.GetSelectGrabToggleEnabled(), DeviceManager.Instance.IsSeeThroughDisplay()));

        Drive(world, """
            click Settings
            wait 0.2
            click "/UI container/Main menu/Settings/Settings"
            wait 0.2
            click Snapping
            click "Press to carry"
            click Outdoors
            click Workshop
            click Messages
            wait 0.2
            """);
        Assert.Equal((true, false, false), (settings.GetSnappingEnabled(), settings.GetSelectGrabToggleEnabled(), DeviceManager.Instance.IsSeeThroughDisplay()));
        Assert.Single(world.FindAll<DeveloperLogConsole>());

        Drive(world, "click \"Scene tools\"\nwait 0.2\nclick \"/UI container/Main menu/Settings/Settings\"\nwait 0.2\nclick \"Reset preferences\"\nwait 0.1");
        Assert.Empty(world.FindAll<DeveloperLogConsole>());
        Assert.Single(world.FindAll<SceneToolsConsole>());
        Assert.True(settings.GetPreferenceTutorialAtStart());
        Assert.True(settings.GetSnappingEnabled());
    }
}
