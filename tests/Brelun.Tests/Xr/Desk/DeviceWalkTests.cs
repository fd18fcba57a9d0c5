using Brelun.Manipulation;
using Brelun.Xr;

namespace Brelun.Tests.Xr;

/// <summary>Mouse and keys do the same on every device, and with bare hands.</summary>
public sealed class DeviceWalkTests : RoomTest
{
    private const string k_pointAtHorse = "wait 0.5\nmouse /Stage/Horse\nwait 0.7\n";

    public static TheoryData<string, bool> Hands => new()
    {
        { "desktop", true }, { "headset", false }, { "headset", true }, { "seethrough", false }, { "glasses", false }, { "goggles", false }, { "table", false },
    };

    [Theory]
    [MemberData(nameof(Hands))]
    public void One_answers_takes_and_opens_menus(string device, bool areBare)
    {
        World world = Start(isFirstStart: true, device: device, prepare: world => world.Data.Preferences.Set("GameOptions_HT", areBare ? 1 : 0));
        Drive(world, $"mouse 640 200\nuntil 5 No\nwait 1.2\nmouseclick No\nuntil 5 Settings\nwait 0.5\nkeyboard Tab\nspawn Horse 0 0.95 1");
        foreach (string press in (ReadOnlySpan<string>)["keyboard F", "keyboard LeftAlt down\nwait 0.1\nkeyboard MouseLeft 0.1\nkeyboard LeftAlt up"])
        {
            Drive(world, $"{k_pointAtHorse}{press}\nuntil 1 Connect\nkeyboard F\nwait 0.5");
            Assert.Empty(world.FindAll<EditModeContextMenu>());
        }
        Vector3 before = FindHorse();
        Drive(world, $"{k_pointAtHorse}keyboard MouseLeft down\nwait 0.4\nmouse 800 250 0.4\nwait 0.2\nkeyboard MouseLeft up\nwait 0.5");
        Assert.True(Vector3.Distance(before, FindHorse()) > 0.1f, $"{before} to {FindHorse()}");

        Vector3 FindHorse() => In(world, () => world.FindObject("/Stage/Horse")!.Transform.Position);
    }

    /// <summary>Its own menu lies under no mouse, but that of a hand which keeps still does.</summary>
    [Fact]
    public void The_other_bare_hand_presses_the_menu()
    {
        World world = Start();
        Drive(world, $"mouse 640 200\nwait 0.2\nkeyboard F3\nkeyboard Tab\nspawn Horse 0 0.95 1\n{k_pointAtHorse}keyboard L\nkeyboard D1\nwait 0.3");
        Vector3 disc = In(world, () => world.FindAll<CHUIButtonMain>().First(each => each.SceneObject.IsActiveInHierarchy).Transform.Position);
        Drive(world, FormattableString.Invariant($"mouseclick {disc.X},{disc.Y},{disc.Z}\nuntil 1 Connect"));
    }

    [Fact]
    public void The_phone_takes_what_the_hand_pointed_at_and_not_what_lies_behind_it()
    {
        World world = Start(device: "glasses");
        Drive(world, $"mouse 640 200\nwait 0.2\nkeyboard Tab\nspawn Horse 0 0.95 1\n{k_pointAtHorse}mouse Trigger 0.3\nwait 0.2\nkeyboard MouseLeft down\nwait 0.5");
        Interactible? held = In(world, () => (BeaconTrackerManager.Instance.FindTracker(BPNode.RightHand) as BeaconTrackerEdit)?.GetInteractibleBeingEdited());
        Assert.Equal("Horse", held?.SceneObject.Name);
    }
}
