/*
 * Plays long chains of random mouse drags in a furnished room and checks the outcome after each
 * one. Both tests build the table scene, then repeatedly choose a thing and a target pixel, and
 * ask FindHold for a visible spot at which to grasp it. For toys with physics, Drag performs the
 * move and compares the result with the ring, the picture and the neighbours. For things that do
 * not fall, the test itself checks that they stay still and that IsOnSomething finds a support.
 * The room is not reset between drags, so each starts from what the earlier ones left.
 */
using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.Xr;
using Platform.Input;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.Placing;

/// <summary>Somebody drags things all over the room: each one is seen, stands where the ring was, and leaves the others where they are.</summary>
public sealed class DragWalkTests : DraggingTest
{
    private const int k_drags = 20;

    /// <summary>Metres by which a toy may roll on, or push another one.</summary>
    private const float k_slip = 0.08f, k_push = 0.015f;

    [Theory]
    [MemberData(nameof(Walks.Seeds), MemberType = typeof(Walks))]
    public void Whatever_is_dragged_anywhere_stands_in_sight(int seed)
    {
        // One generator feeds all choices, FindHold's too, so a seed repeats the same draws. An
        // added or removed draw changes the rest of the walk.
        var random = new Random(seed);
        PhysicsComponent[] toys;
        using (World.Enter())
        {
            Stage stage = GameManager.Instance.GetStage()!;
            Assert.Single(TableScene.Build(stage));
            toys = [.. stage.GetChildren().Where(static thing => !thing.IsPartOfPerson).Select(static thing => thing.Get<PhysicsComponent>()!)];
        }
        // Things settle first, so that the first drag does not measure movement left over from
        // building.
        Run(1.5f);
        for (int i = 0; i < k_drags; i++)
        {
            PhysicsComponent toy = toys[random.Next(toys.Length)];
            // The upper bounds are exclusive: X runs from 40 to 1239 and Y from 60 to 699, which
            // keeps the target off the window's edges.
            var to = new Vector2(random.Next(40, 1240), random.Next(60, 700));
            // A toy without a visible hold is skipped but still uses up its turn, so a walk may
            // have fewer than 20 drags.
            if (FindHold(toy, random) is { } from)
                Drag(toy, toys, from, to, random.NextSingle(), $"drag {i} of walk {seed}, {toy.SceneObject.Name} from {from:0} to {to:0}");
        }
    }

    [Theory]
    [MemberData(nameof(Walks.Seeds), MemberType = typeof(Walks))]
    public void Whatever_cannot_fall_comes_to_rest_on_something_too(int seed)
    {
        var random = new Random(seed);
        using (World.Enter())
            Assert.Single(TableScene.Build(GameManager.Instance.GetStage()!));
        // The 0.15 is k_half at scale 3, which puts the underside of a box of that size at 0.477.
        Interactible[] things = [PutPicture(new Vector3(0.3f, 1.4f, 3.88f), 0), PutPicture(new Vector3(-0.45f, k_top + 0.051f, 0.85f), 0),
            PutLargeBox(new Vector3(0.9f, 0.477f + 0.15f, 3.1f), new Vector3(3)).Get<Interactible>()!];
        using (World.Enter())
            things[0].LocalScaleTo(things[0].m_currentScale * 3);
        Run(1.5f);
        for (int i = 0; i < k_drags; i++)
        {
            Interactible thing = things[random.Next(things.Length)];
            var to = new Vector2(random.Next(40, 1240), random.Next(60, 700));
            if (FindHold(thing, random) is not { } from)
                continue;
            // The mouse rests either 0 or 0.5 seconds before letting go, so release straight after
            // moving is tried too.
            DragFrom(from, to, random.Next(2) * 0.5f);
            Vector3 place = thing.Transform.Position;
            Run(0.1f);
            string what = $"drag {i} of walk {seed}, from {from:0} to {to:0}";
            // DragFrom has already waited 1.5 seconds after the release, so the place is compared
            // without any tolerance.
            Assert.True(place == thing.Transform.Position, $"It goes on from {place} to {thing.Transform.Position}: {what}");
            Assert.True(IsOnSomething(thing), $"It hangs in the air at {place}: {what}");
        }
    }

    /// <summary>
    /// Support is either under the thing or, as for a picture on a wall, close in front of or
    /// behind its middle.
    /// </summary>
    private bool IsOnSomething(Interactible thing)
    {
        const float gap = 0.01f, frame = 0.1f;
        using World.Visit visit = World.Enter();
        HeldThing held = HeldThing.Measure(thing, []);
        Vector3 place = thing.Transform.Position, middle = place + held.FindBox().Center, ahead = held.Rotation.Rotate(Vector3.UnitZ);
        Predicate<Collider> isOther = Aim.AtOthersThan(thing.SceneObject);
        // The cast starts 1 cm above the place and goes 2 cm down, so it covers 1 cm to either
        // side of the resting height. The thing's own colliders are left out, or it would support
        // itself.
        return held.Cast(place + Vector3.UnitY * gap, -Vector3.UnitY, 2 * gap, Layers.k_solid, isOther) is not null
            || new[] { ahead, -ahead }.Any(way => World.Physics.Raycast(new Ray(middle, way), frame, out _, Layers.k_solid, triggers: false, isOther));
    }

    private void Drag(PhysicsComponent toy, PhysicsComponent[] toys, Vector2 from, Vector2 to, float seconds, string what)
    {
        // What was on it falls.
        Vector3 start = toy.Transform.Position;
        (PhysicsComponent Toy, Vector3 Place)[] others = [.. toys.Where(other => other != toy && Vector3.Distance(other.Transform.Position, start) > 0.3f)
            .Select(static other => (other, other.Transform.Position))];
        MoveMouse(from, 0.15f);
        Desk.Press(Key.MouseLeft);
        Run(0.2f);
        // The last draw lies from 0 up to 1, so the move takes between 0.2 and 0.7 seconds.
        MoveMouse(to, 0.2f + seconds / 2);
        Run(0.5f);
        // Read while the button is still down, because the ring belongs to a thing in the hand.
        Vector3? ring = Ring;
        Desk.Release(Key.MouseLeft);
        Run(2.2f);

        using World.Visit visit = World.Enter();
        Bounds box = toy.SceneObject.ColliderWorldBounds(static part => !part.IsTrigger)!.Value;
        // The foot is the middle of the underside of the bounding box, and is compared with the
        // ring in height as well.
        Vector3 foot = box.Center with { Y = box.Min.Y };
        // Without a ring the toy was already where it would stand, so there is nothing to compare.
        Assert.True(ring is null || Vector3.Distance(foot, ring.Value) < k_slip, $"It stands at {foot}, and the ring was at {ring}: {what}");
        Assert.True(GameCamera.main.HasInPicture(box.Center), $"It is out of the picture at {box.Center}: {what}");
        int hidden = HeldThing.Measure(toy.Get<Interactible>()!, []).CountHidden(toy.Transform.Position);
        // Up to six hidden corners are accepted, so a toy may be partly covered.
        Assert.True(hidden < 7, $"{hidden} of its corners are hidden: {what}");
        foreach ((PhysicsComponent other, Vector3 place) in others)
            Assert.True(Vector3.Distance(other.Transform.Position, place) < k_push, $"It has moved {other.SceneObject.Name} from {place}: {what}");
    }

    /// <summary>Where one sees and presses it; null if others hide it.</summary>
    private Vector2? FindHold(Component toy, Random random)
    {
        const int tries = 50;
        using World.Visit visit = World.Enter();
        Bounds box = toy.SceneObject.ColliderWorldBounds(static part => !part.IsTrigger)!.Value;
        for (int i = 0; i < tries; i++)
        {
            // A random point in the bounding box may miss the toy's real shape, so it only gives
            // the direction of a ray from the eye.
            Vector3 point = box.Min + box.Size * new Vector3(random.NextSingle(), random.NextSingle(), random.NextSingle());
            Vector3 eye = GameCamera.main.Transform.Position;
            if (GameCamera.main.HasInPicture(point, border: 0.03f)
                && World.Physics.Raycast(new Ray(eye, Vector3.Normalize(point - eye)), 10, out RayHit hit, Layers.k_solid, triggers: false, Aim.s_canPointAt)
                && hit.SceneObject.IsBelow(toy.SceneObject))
                return Desk.ToWindow(hit.Point);
        }
        return null;
    }
}
