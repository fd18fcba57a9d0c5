using Brelun.Physics;
using Platform.Graphics;
using Platform.Maths;
using Platform.Xr;

namespace Brelun.Tests.Physics;

/// <summary>Toys are alike on both sides, and do to the left what they do to the right.</summary>
public sealed class MirrorTests : RoomTest
{
    /// <summary>In the air small things grow, so airplanes needn't fly alike.</summary>
    [Theory]
    [MemberData(nameof(EveryToyTests.Toys), MemberType = typeof(EveryToyTests))]
    public void It_turns_left_as_it_turns_right(ToysItems kind)
    {
        World world = Start();
        ClearFloor(world);
        float left = Turn(world, kind, -1, out bool fliesOrStands);
        if (fliesOrStands)
            return;
        float right = Turn(world, kind, 1, out _);
        Assert.InRange(right, 20, 180);
        Assert.InRange(left, -right * 1.1f - 2, -right * 0.9f + 2);
    }

    /// <summary>Goes ahead, then to a side, and gives the degrees.</summary>
    private float Turn(World world, ToysItems kind, float side, out bool fliesOrStands)
    {
        var toy = SpawnToy<NetworkObject>(world, kind, new Vector3(0, 0.06f, 2.2f));
        fliesOrStands = toy is AirplaneController || EveryToyTests.FindStart(toy) is null;
        Run(1);
        Board(world, toy);
        Run(0.5f);
        SimulatedGamepad pad = world.Xr.Rig.Gamepad;
        (pad.LeftStick, pad.RightTrigger) = (new Vector2(0, 1), 1);
        Run(0.5f);
        if (toy is not AnimalToy)
            AssertAlikeOnBothSides(toy);
        (pad.LeftStick, pad.RightStick) = (new Vector2(side, 1), new Vector2(side, 0));
        Run(0.5f);
        Vector3 ahead = toy.Transform.Forward;
        (pad.LeftStick, pad.RightStick, pad.RightTrigger) = (default, default, 0);
        In(world, () => PlayerManager.Instance.GetLocalPlayer()!.DisconnectFromBeacon());
        Run(0.2f);
        Drive(world, "clear\nwait 0.3");
        return MathF.Atan2(ahead.X, ahead.Z) * Scalar.k_radToDeg;
    }

    private static void AssertAlikeOnBothSides(NetworkObject toy)
    {
        const float middle = 0.004f, little = 0.003f;
        Vector3[] places = [.. toy.SceneObject.GetAllBelow<MeshRenderer>().Where(part => part.Mesh is not null && part.Get<ParticleSystem>() is null)
            .Select(part => toy.Transform.ToLocalPoint(part.Transform.ToWorldPoint(part.Mesh!.Bounds.Center)))];
        Assert.DoesNotContain(places, place => MathF.Abs(place.X) > middle
            && !Array.Exists(places, other => Vector3.Distance(other, place with { X = -place.X }) < little));
    }
}
