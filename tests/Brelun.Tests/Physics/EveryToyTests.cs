using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.Xr;
using Platform.Graphics;
using Platform.Input;
using Platform.Maths;
using Platform.Xr;

namespace Brelun.Tests.Physics;

/// <summary>What holds for all toys that can be driven, however different they are.</summary>
public sealed class EveryToyTests : RoomTest
{
    /// <summary>Toys that nobody drives, made with <c>isDriven: false</c>.</summary>
    private static readonly ToysItems[] s_undriven = [ToysItems.SoccerBall];

    public static TheoryData<ToysItems> Toys => [.. All.Except(s_undriven)];

    internal static IEnumerable<ToysItems> All => Enum.GetValues<ToysItems>().Where(toy => Product.FindTemplates().Find($"Toys/{toy}") is not null);

    [Theory]
    [MemberData(nameof(Toys))]
    public void It_is_driven_by_keys_then_by_somebody_else_and_is_itself_after_loading(ToysItems kind)
    {
        World a = StartOnline();
        var toy = SpawnToy<NetworkObject>(a, kind, HomeRoom.TableTop + new Vector3(-0.5f, 0.06f, 0.25f), Rotation.FromEuler(0, 90, 0));
        var desk = new Desk(a);
        Run(1);
        Assert.DoesNotContain(toy.SceneObject.GetAllBelow<ParticleSystem>(), flame => flame.IsPlaying);
        Board(a, toy);
        Run(1);
        Key[] keys = [.. toy.Get<I_KeyDriven>()!.Keys.Uses.SelectMany(use => use.Keys)];
        Assert.Equal(keys.Distinct(), keys);

        // The latecomer sees who drives.
        World b = StartOnline();
        Key? start = FindStart(toy);
        Key key = start ?? Key.E;
        Assert.True(start is not null == HasMoved(a, toy, () => desk.Press(key), () => desk.Release(key)), "by keys");
        desk.Press(Key.Escape);
        desk.Release(Key.Escape);
        Run(1);
        Assert.False(toy.Get<InputSocket>()!.IsConnected());

        NetworkObject copy = SeenBy(b, toy)!;
        Board(b, copy);
        Run(1.5f);
        Assert.True(copy.Get<InputSocket>()!.IsConnected());
        SimulatedGamepad pad = b.Xr.Rig.Gamepad;
        Assert.True(start is not null == HasMoved(b, copy, () => Push(1), () => Push(0)), "by gamepad");
        In(b, () => PlayerManager.Instance.GetLocalPlayer()!.DisconnectFromBeacon());
        Run(1);
        Assert.True(Vector3.Distance(toy.Transform.Position, copy.Transform.Position) < 0.05f, $"{toy.Transform.Position} {copy.Transform.Position}");

        string[] parts = DescribeParts(toy);
        Drive(a, "save toy\nclear\nload toy");
        Run(0.5f);
        var loaded = (NetworkObject)In(a, () => a.Find<I_KeyDriven>()!);
        Assert.Equal(parts, DescribeParts(loaded));
        Assert.Equal(kind, (ToysItems)loaded.Get<NetView>()!.GetSpawnData()!.itemId);

        void Push(float strength)
        {
            if (start == Key.Space)
                pad.Buttons = strength > 0 ? GamepadButtons.A : GamepadButtons.None;
            else
                (pad.LeftStick, pad.RightTrigger) = (new Vector2(0, strength), strength);
        }
    }

    /// <summary>The key that gets a toy going: most drive by W, some are thrown by Space. One with neither stands still.</summary>
    internal static Key? FindStart(NetworkObject toy)
    {
        Key[] keys = [.. toy.Get<I_KeyDriven>()!.Keys.Uses.SelectMany(use => use.Keys)];
        return keys.Contains(Key.W) ? Key.W : keys.Contains(Key.Space) ? Key.Space : null;
    }

    private bool HasMoved(World world, NetworkObject toy, Action press, Action release)
    {
        Assert.True(In(world, () => BackOnTable.Put(toy.SceneObject)));
        Run(0.5f);
        Vector3 start = toy.Transform.Position;
        press();
        Run(0.8f);
        release();
        Run(0.2f);
        return Vector3.Distance(start, toy.Transform.Position) > 0.03f;
    }

    /// <summary>Without the specks of flames, which have a mesh once they have burnt.</summary>
    private static string[] DescribeParts(NetworkObject toy) =>
        [.. toy.SceneObject.GetAllBelow<MeshRenderer>(inactiveToo: true).Where(part => part.Get<ParticleSystem>() is null).Select(part => part.Mesh?.Name ?? "").Order()];
}
