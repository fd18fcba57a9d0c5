/*
 * Lets up to eight people each be busy with a thing of their own, makes them all leave in one way,
 * and checks the things in a program that stayed and in one that came meanwhile. A Deed says how
 * to make a thing, how to begin, how to tell that one is busy and what others see of it. Cases
 * groups the deeds by name, and the test looks them up again. Describe puts a thing's state into
 * text, which must be the same before and after.
 */
using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.UI;
using Platform.Audio;
using Platform.Graphics;
using Platform.Physics;
using static Brelun.Services.ServiceManager;

namespace Brelun.Tests.Sharing;

/// <summary>
/// People leave while they are busy with something, in every way there is, and somebody comes meanwhile. For all others the
/// thing is free then, at rest, and can be used at once.
/// </summary>
public sealed class ComingAndGoingTests : LeavingTest
{
    /// <summary>People who leave together: a room has places for ten.</summary>
    private const int k_leavers = 8;

    /// <summary>One for each way in which toys are made.</summary>
    private static readonly ToysItems[] s_kinds = [ToysItems.Biplane, ToysItems.Harrier, ToysItems.Drone, ToysItems.FlyingCar, ToysItems.SoccerCar, ToysItems.Horse];

    /// <summary>
    /// Static fields are set in the order of the text, so s_kinds has to stand above this list and
    /// the next. Names must differ across both lists, because the test looks a deed up with Single.
    /// A null at the end means that others are shown nothing of the deed.
    /// </summary>
    private static readonly Deed[] s_deeds =
    [
        .. s_kinds.Select(Drive),
        Drive((int)ToolsItems.WindGenerator, ItemType.Tools, "wind machine"),
        Drive((int)ToolsItems.GravityTool, ItemType.Tools, "gravity tool"),
        new("hold", MakeCube, Take, thing => RightHand.GetInteractibleBeingEdited()?.SceneObject == thing.SceneObject, "holds"),
        new("place by numbers", MakeCube, Place, _ => World.Current.Find<TransformWindow>() is not null, "holds"),
        new("hold with two hands", MakeCube, ReachWithBoth, _ => RightHand.GetCollaborator() is not null, "holds") { Then = () => PullTriggers(1) },
        Edit(SERVICE_IDS.VOXEL_EDIT, MakeFigure, "edits"),
        Edit(SERVICE_IDS.TEXT_EDIT, MakeText, "edits"),
        Edit(SERVICE_IDS.PHYSICS_EDIT, MakeText, "edits"),
        Edit(SERVICE_IDS.GROUP_EDIT, MakeGroup, null),
        new("publish", MakeCube, thing => UIManager.Instance.DisplayExportWindow(thing.SceneObject),
            _ => World.Current.Find<AssetExportWindow>() is not null, null),
    ];

    /// <summary>
    /// The remaining toys are tried with one way of leaving, IsKilled, which keeps the number of
    /// cases down.
    /// </summary>
    private static readonly Deed[] s_otherToys =
        [.. Enum.GetValues<ToysItems>().Where(toy => toy is not ToysItems.None and not ToysItems.SoccerBall).Except(s_kinds).Select(Drive)];

    /// <summary>
    /// The sixteen deeds of s_deeds make two groups of eight for each way of leaving. With the one
    /// who stays and the one who comes, eight leavers fill the ten places of the room.
    /// </summary>
    public static TheoryData<Way, string[]> Cases
    {
        get
        {
            var cases = new TheoryData<Way, string[]>();
            foreach (Way way in Enum.GetValues<Way>())
                foreach (Deed[] together in s_deeds.Chunk(k_leavers))
                    cases.Add(way, Array.ConvertAll(together, deed => deed.Name));
            foreach (Deed[] together in s_otherToys.Chunk(k_leavers))
                cases.Add(Way.IsKilled, Array.ConvertAll(together, deed => deed.Name));
            return cases;
        }
    }

    [Theory]
    [MemberData(nameof(Cases))]
    public void What_somebody_leaves_is_free_at_rest_and_can_be_used_at_once(Way way, string[] names)
    {
        Deed[] deeds = [.. names.Select(name => s_deeds.Concat(s_otherToys).Single(deed => deed.Name == name))];
        World[] people = Join(deeds.Length + 1);
        (World stays, World[] leavers) = (people[0], people[1..]);
        // The one who stays makes all the things; the others reach their own copies through
        // SeenBy.
        NetworkObject[] things = [.. deeds.Select((deed, i) => In(stays, () => deed.Make(PlaceOf(i))))];
        Wait(2);
        string[] before = Array.ConvertAll(things, Describe);
        for (int i = 0; i < deeds.Length; i++)
            In(leavers[i], () => deeds[i].Begin(SeenBy(leavers[i], things[i])!));
        Wait(1);
        // The second half of a deed needs the first to have taken effect, such as pulling the
        // triggers once both hands have reached the thing.
        for (int i = 0; i < deeds.Length; i++)
            In(leavers[i], deeds[i].Then);
        Wait(1);
        // The newcomer arrives while all are busy, so he must learn of the deeds from the state of
        // the room and not from seeing them begin.
        World comes = Join(1)[0];
        for (int i = 0; i < deeds.Length; i++)
        {
            Assert.True(In(leavers[i], () => deeds[i].IsBusy(SeenBy(leavers[i], things[i])!)), deeds[i].Name);
            // The name stands on both sides so that a failure tells which deed it was.
            foreach (World other in (World[])[stays, comes])
                Assert.Equal((deeds[i].Name, deeds[i].SeenAs), (deeds[i].Name, DeedIn(other, things[i])));
        }

        foreach (World leaver in leavers)
            Leave(leaver, way);
        // After LosesLine the others get 13 seconds instead of 3 until the things must be free.
        Wait(way == Way.LosesLine ? 13 : 3);
        Asleep.UnionWith(leavers);

        // Faults are collected, so one run reports all the things that went wrong and not just the
        // first.
        var faults = new List<string>();
        foreach (World other in (World[])[stays, comes])
            for (int i = 0; i < deeds.Length; i++)
            {
                if (SeenBy(other, things[i]) is not { } thing)
                {
                    faults.Add($"{deeds[i].Name}: the thing is gone");
                    continue;
                }
                string now = Describe(thing);
                // The newcomer's turn is second, so his comparison also shows whether the thing
                // recovered from being used by the one who stayed.
                if (now != before[i])
                    faults.Add($"{deeds[i].Name} ({(other == comes ? "comes" : "stays")}):\n  {before[i]}\n  {now}");
                In(other, () => deeds[i].Begin(thing));
                Wait(0.5f);
                In(other, deeds[i].Then);
                Wait(0.5f);
                if (!In(other, () => deeds[i].IsBusy(thing)))
                    faults.Add($"{deeds[i].Name}: can't be used by who {(other == comes ? "comes" : "stays")}");
                // Lets go of everything before the next deed, which would otherwise begin with
                // busy hands, an open service or pulled triggers.
                In(other, () =>
                {
                    PlayerManager.Instance.GetLocalPlayer()!.OnStageIsBeingClearedLocal();
                    BeaconTrackerManager.Instance.SetToEditMode();
                    PullTriggers(0);
                });
                Wait(0.2f);
            }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>
    /// Null means that the thing is free, which is also what a deed without SeenAs expects.
    /// </summary>
    private static string? DeedIn(World world, NetworkObject thing) =>
        In(world, () => BeaconTrackerEdit.DeedOfAnother(SeenBy(world, thing)!.Get<Interactible>()!));

    /// <summary>All that would show that somebody is still busy with it.</summary>
    private static string Describe(NetworkObject thing) => In(thing.World, () =>
    {
        var interactible = thing.Get<Interactible>()!;
        // The first matching arm decides, and parts that give an empty text are dropped. A
        // kinematic body at speed 0.05 is "held", a faster one "held moves"; a looping sound
        // counts above volume 0.001. Equal parts are merged and sorted, so neither their number
        // nor their order matters.
        IEnumerable<string> parts = thing.SceneObject.GetAllBelow<Component>().Select(part => part switch
        {
            ParticleSystem { IsPlaying: true } => "sparks",
            AudioSource { IsPlaying: true, IsLooping: true, Volume: > 0.001f } => "sounds",
            Engine { IsRunning: true } => "runs",
            RigidBody body => $"{(body.IsKinematic ? "held" : "loose")}{(body.Velocity.Length() > 0.05f ? " moves" : "")}",
            // Lamps blink.
            Renderer { IsEnabled: true, SceneObject.Name: not "Lamps" and var name } when part.Get<ParticleSystem>() is null => name,
            Collider { IsEnabled: true } solid => $"{solid.GetType().Name}{solid.Material?.DynamicFriction:0.00}",
            _ => "",
        });
        string deed = BeaconTrackerEdit.DeedOfAnother(interactible) ?? "free", beacon = interactible.GetBeacon()!.IsLocked() ? "locked" : "open";
        return $"{deed}, {beacon}, {string.Join(' ', parts.Where(part => part.Length > 0).Distinct().Order())}";
    });

    private static Deed Drive(ToysItems toy) => Drive((int)toy, ItemType.Toys, $"{toy}");

    private static Deed Drive(int item, ItemType type, string name) => new($"drive {name}",
        place => ItemManager.Instance.Spawn(item, type, place, Quaternion.Identity, 0)!.Get<NetworkObject>()!,
        toy => PlayerManager.Instance.GetLocalPlayer()!.ConnectToBeacon(toy.Get<Interactible>()!.GetBeacon(), BPNode.RightHand),
        toy => toy.Get<InputSocket>()!.IsConnected(), "drives");

    /// <summary>
    /// Being busy is read from the service's object, which is active while the service edits.
    /// </summary>
    private static Deed Edit(SERVICE_IDS service, Func<Vector3, NetworkObject> make, string? seenAs) => new($"{service}", make,
        thing => ServiceManager.Instance.StartEditingItem(thing.SceneObject, isNewItem: false, (int)service),
        _ => ServiceManager.Instance.GetServiceById(service)!.GetSceneObject().IsActive, seenAs);

    /// <summary>Before the eyes, where nothing is in the way.</summary>
    private static void ReachWithBoth(NetworkObject thing)
    {
        // Only brings the thing within reach and aims both hands at it; the triggers follow in the
        // deed's Then. It is taken over before it is moved, and the Interactible is told the new
        // place as well.
        GameSettings.Instance.SetEnableSelectGrabToggle(false);
        thing.Get<NetView>()!.TryTakeOver();
        thing.Transform.Position = World.Current.Xr.Rig.Head.Position + 0.7f * Vector3.UnitZ;
        thing.Get<Interactible>()!.LocalTranslateTo(thing.Transform.LocalPosition);
        Aim(World.Current, thing.Transform.Position, isLeft: true);
        Aim(World.Current, thing.Transform.Position);
    }

    /// <summary>
    /// One strength for both hands: 1 grips, 0 lets go.
    /// </summary>
    private static void PullTriggers(float strength)
    {
        World.Current.Xr.Rig.Left.PullTrigger(strength);
        World.Current.Xr.Rig.Right.PullTrigger(strength);
    }

    /// <summary>As the menu of the thing does it.</summary>
    private static void Place(NetworkObject thing)
    {
        var interactible = thing.Get<Interactible>()!;
        interactible.LocalInteractionBegin(BPNode.RightHand, lockBeaconLocallyToo: true);
        // The interaction began with the right hand, but from here no hand handles the beacon: the
        // window does the moving, and others must still see that the thing is held.
        interactible.GetBeacon()!.SetHandledBy(BPNode.None);
        World.Current.Instantiate(TransformWindow.Template).Get<TransformWindow>()!.ConfigureWith(interactible.GetBeacon()!, interactible, BPNode.RightHand);
    }
}
