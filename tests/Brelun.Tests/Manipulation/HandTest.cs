using Brelun.Manipulation;
using Brelun.UI;
using Platform.Maths;
using Platform.Xr;

namespace Brelun.Tests.Manipulation;

/// <summary>Programs whose users reach for things with simulated hands.</summary>
public abstract class HandTest : RoomTest
{
    /// <summary>In create mode, where a short press keeps things in the hand.</summary>
    protected World StartWithThings(bool online = false)
    {
        World world = online ? StartOnline() : Start();
        In(world, Cube.AddToCatalogue);
        In(world, Brick.AddToCatalogue);
        In(world, () => GameSettings.Instance.SetEnablePlayMode(false));
        return world;
    }

    protected static Interactible? SeenBy(World world, Interactible original) =>
        SeenBy(world, original.Get<NetworkObject>()!)?.Get<Interactible>();

    /// <summary>Turns head and hand to a place.</summary>
    protected static void Aim(World world, Vector3 target, bool isLeft = false)
    {
        SimulatedHand hand = world.Xr.Rig.Hand(isLeft);
        hand.IsRaised = true;
        hand.Pose = hand.Pose with { Rotation = Rotation.LookRotation(target - hand.Pose.Position) };
        Vector3 eye = world.Xr.Rig.Head.Position;
        world.Xr.Rig.Head = new Pose(eye, Rotation.LookRotation(target - eye));
    }

    protected void Press(World world, float seconds, bool isLeft = false)
    {
        world.Xr.Rig.Hand(isLeft).PullTrigger(1);
        Run(seconds);
        world.Xr.Rig.Hand(isLeft).PullTrigger(0);
        Step(2);
    }

    /// <summary>A short press: it stays in the hand until the next one.</summary>
    protected void Take(World world, Interactible thing)
    {
        Aim(world, thing.Transform.Position);
        Step(3);
        Press(world, 0.1f);
        Assert.True(Holds(world, thing));
    }

    /// <summary>A long press, which lasts until the trigger is let go.</summary>
    protected void Grab(World world, Interactible thing)
    {
        Aim(world, thing.Transform.Position);
        Step(3);
        world.Xr.Rig.Right.PullTrigger(1);
        Run(0.5f);
        Assert.True(Holds(world, thing));
    }

    /// <summary>Opens what the hand menu offers.</summary>
    protected void PressSecond(World world)
    {
        world.Xr.Rig.Right.Set(HandButtons.SecondSelect, true);
        Run(0.1f);
        world.Xr.Rig.Right.Set(HandButtons.SecondSelect, false);
        Run(0.1f);
    }

    protected void Carry(World world, Vector3 way, float seconds, bool isLeft = false)
    {
        SimulatedHand hand = world.Xr.Rig.Hand(isLeft);
        int frames = (int)(seconds * 72);
        for (int i = 0; i < frames; i++)
        {
            hand.Pose = hand.Pose with { Position = hand.Pose.Position + way / frames };
            Step();
        }
    }

    /// <summary>Opens the window Placement of a thing, as its menu does.</summary>
    protected static TransformWindow OpenPlacement(World world, Interactible thing) => In(world, () =>
    {
        thing.LocalInteractionBegin(BPNode.RightHand, lockBeaconLocallyToo: true);
        thing.GetBeacon()!.SetHandledBy(BPNode.None);
        var window = world.Instantiate(TransformWindow.Template).Get<TransformWindow>()!;
        window.ConfigureWith(thing.GetBeacon()!, thing, BPNode.RightHand);
        return window;
    });

    protected static void Click(World world, Component window, string caption) => In(world, () =>
        window.SceneObject.GetAllBelow<UIButton3D>(inactiveToo: true).First(button => button.SceneObject.Name == caption)
            .OnPointerClick(new BodyPartPointerEventData(BPNode.RightHand)));

    /// <summary>Types a number into the scene tools, and waits until all things have changed by it.</summary>
    protected void ChangeScene(World world, string field, string number, string button)
    {
        SceneToolsConsole console = In(world, () => world.Instantiate(SceneToolsConsole.Template)).Get<SceneToolsConsole>()!;
        Run(0.1f);
        In(world, () => console.SceneObject.GetAllBelow<UIInputTextField>().Single(input => input.SceneObject.Name == field).SetTextString(number));
        Click(world, console, button);
        Run(2.5f);
        In(world, console.SceneObject.Destroy);
    }

    protected static BeaconTrackerEdit TrackerOf(World world, BPNode node = BPNode.RightHand) =>
        In(world, () => (BeaconTrackerEdit)BeaconTrackerManager.Instance.GetBeaconTracker(node)!);

    protected static bool Holds(World world, Interactible thing, BPNode node = BPNode.RightHand) =>
        TrackerOf(world, node).GetInteractibleBeingEdited() == thing;

    /// <summary>That of the hand menu.</summary>
    protected static I_UIPage? PageOf(World world, BPNode node = BPNode.RightHand) =>
        In(world, () => PlayerManager.Instance.GetLocalPlayer()!.GetBodyPartCHUI(node)!.GetCurrentActivePage());
}
