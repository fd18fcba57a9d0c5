using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.Startup;
using Brelun.Tests.Manipulation;
using Brelun.VoxelEngine;
using Brelun.Xr;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.Physics;

/// <summary>Whatever is done to one thing on a table, the others stay where they are, or make room for it and rest again.</summary>
public sealed class FullTableTests : HandTest
{
    private const float k_timeToRest = 5;

    /// <summary>Things to which each deed is done, those in the middle of the table first.</summary>
    private const int k_tried = 5;

    private static readonly (string Name, Action<FullTableTests> Do)[] s_deeds =
    [
        ("put", test => In(test.m_world, () => ItemManager.Instance.Spawn((int)ToysItems.Horse, ItemType.Toys, test.Neighbour.Transform.LocalPosition,
            Quaternion.Identity, 0))),
        ("grown", test => test.Hold(thing => thing.LocalScaleTo(thing.m_currentScale * 1.8f))),
        ("shrunk", test => test.Hold(thing => thing.LocalScaleTo(thing.m_currentScale * 0.4f))),
        ("grown little by little", test => test.ChangeInHand(thing => thing.LocalScaleTo(thing.m_currentScale * 1.01f))),
        ("turned round in the hand", test => test.ChangeInHand(Turn)),
        ("turned", test => test.PutAt(test.m_thing.Transform.LocalPosition, Rotation.FromEuler(0, 90, 0) * test.m_thing.Transform.LocalRotation)),
        ("pasted onto another", test => test.PutAt(test.Neighbour.Transform.LocalPosition, test.Neighbour.Transform.LocalRotation)),
        ("grouped", test => test.Group()),
        ("grouped and freed", test =>
        {
            GroupController group = test.Group();
            In(test.m_world, () => Array.ForEach(group.GetChildren(), member => HangBelow(StageOf(test.m_world), member)));
        }),
        ("brought back", test =>
        {
            In(test.m_world, () =>
            {
                test.m_world.Service<RemovedThings>().Add(RemovedThings.Describe(test.m_thing.SceneObject)!);
                NetManager.Instance.DestroyNetworkObject(test.m_thing.SceneObject);
            });
            test.Run(1);
            In(test.m_world, test.m_world.Service<RemovedThings>().BringBackLatest);
        }),
        ("brought back where another one is now", test =>
        {
            Vector3 place = test.m_thing.Transform.LocalPosition;
            In(test.m_world, () =>
            {
                test.m_world.Service<RemovedThings>().Add(RemovedThings.Describe(test.m_thing.SceneObject)!);
                NetManager.Instance.DestroyNetworkObject(test.m_thing.SceneObject);
                ItemManager.Instance.Spawn((int)ToysItems.Horse, ItemType.Toys, place, Quaternion.Identity, 0);
            });
            test.Run(1);
            In(test.m_world, test.m_world.Service<RemovedThings>().BringBackLatest);
        }),
        ("scaled with all others, and back", test =>
        {
            test.ChangeScene(test.m_world, "Factor", "2", "Scale");
            test.ChangeScene(test.m_world, "Factor", "0.5", "Scale");
        }),
        ("turned with all others, and back", test =>
        {
            test.ChangeScene(test.m_world, "Degrees", "90", "Turn");
            test.ChangeScene(test.m_world, "Degrees", "-90", "Turn");
        }),
    ];

    private readonly record struct Standing(string Name, Vector3 Place, float Size);

    private World m_world = null!;
    private Interactible m_thing = null!;

    private Interactible[] Things => [.. StageOf(m_world).GetChildren().Select(child => child.Get<Interactible>()).OfType<Interactible>()];

    private Interactible Neighbour => Things.Where(thing => thing != m_thing).MinBy(thing => Vector3.Distance(thing.Transform.Position, m_thing.Transform.Position))!;

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Whatever_is_done_to_one_thing_the_others_stay(bool isFull)
    {
        m_world = StartWithThings();
        Drive(m_world, "clear");
        In(m_world, () =>
        {
            if (isFull)
                Fill();
            else
                TableScene.Build(StageOf(m_world)).Count();
        });
        Run(k_timeToRest);
        Drive(m_world, "save table");
        Standing[] saved = Array.ConvertAll(Things, Describe);
        Assert.True(saved.Length >= 7);
        var faults = new List<string>();
        foreach ((string deed, Action<FullTableTests> apply) in s_deeds)
            for (int i = 0; i < k_tried; i++)
            {
                Drive(m_world, "load table");
                Run(2);
                Interactible[] things = Things;
                Note("loaded", things, saved);
                m_thing = things.Where(static thing => thing.Get<PhysicsComponent>() is not null).OrderBy(static thing =>
                    Vector3.Distance(thing.Transform.LocalPosition, HomeRoom.TableTop)).ElementAt(i);
                Interactible[] others = [.. things.Where(thing => thing != m_thing)];
                Standing[] before = Array.ConvertAll(others, Describe);
                string done = $"{m_thing.SceneObject.Name} {deed}";
                apply(this);
                Run(k_timeToRest);
                Note(done, others, before);
            }
        Assert.True(faults.Count == 0, string.Join('\n', faults));

        void Note(string deed, Interactible[] things, Standing[] before)
        {
            foreach ((Interactible thing, (string name, Vector3 place, float size)) in things.Zip(before))
                if (Vector3.Distance(thing.Transform.Position, place) > size)
                    faults.Add($"{deed}: {name} has moved from {place} to {thing.Transform.Position}");
                else if (thing.Get<RigidBody>() is { IsSleeping: false, IsKinematic: false })
                    faults.Add($"{deed}: {name} is awake");
        }
    }

    /// <summary>As pictures and models. They are lent a body for as long as they are held.</summary>
    [Fact]
    public void What_has_no_physics_pushes_nobody_when_it_is_grown_or_turned_in_a_hand()
    {
        m_world = StartWithThings();
        Drive(m_world, "clear");
        In(m_world, Fill);
        Run(k_timeToRest);
        Interactible[] toys = Things;
        m_thing = In(m_world, Brick.SpawnPlain).Get<Interactible>()!;
        // Between four of them.
        m_thing.Transform.Position = HomeRoom.TableTop + new Vector3(0, 0.06f, 0.175f);
        m_thing.Transform.LocalScale = new Vector3(0.4f);
        Run(2);
        Vector3[] places = Array.ConvertAll(toys, toy => toy.Transform.Position);
        In(m_world, () => m_thing.LocalInteractionBegin(BPNode.RightHand, lockBeaconLocallyToo: true));
        Action<Interactible>[] changes = [thing => thing.LocalScaleTo(thing.m_currentScale * 1.03f), Turn, thing => thing.LocalScaleTo(thing.m_currentScale / 1.03f)];
        foreach (Action<Interactible> change in changes)
            for (int i = 0; i < 72; i++)
            {
                In(m_world, () => change(m_thing));
                Step();
            }
        Run(1);
        In(m_world, () => m_thing.LocalInteractionEnd(BPNode.RightHand));
        Run(1);
        Assert.All(toys.Zip(places), pair => Assert.True(Vector3.Distance(pair.First.Transform.Position, pair.Second) < 0.005f,
            $"{pair.First.SceneObject.Name} {pair.Second} {pair.First.Transform.Position}"));
    }

    private static void Turn(Interactible thing) => thing.LocalRotateTo(Rotation.FromEuler(0, 5, 0) * thing.Transform.LocalRotation);

    /// <summary>A little in each frame.</summary>
    private void ChangeInHand(Action<Interactible> change) => Hold(thing =>
    {
        for (int i = 0; i < 60; i++)
        {
            change(thing);
            Step();
        }
    });

    private static Standing Describe(Interactible thing) =>
        new(thing.SceneObject.Name, thing.Transform.Position, thing.SceneObject.UnturnedColliderBounds()!.Value.Size.LargestComponent());

    /// <summary>Toys of all kinds close together, and figures between them.</summary>
    private static void Fill()
    {
        ToysItems[] kinds = [.. EveryToyTests.All];
        VoxelFigure[] figures = [Figures.Snail, Figures.Robot, Figures.Owl];
        int next = 0;
        for (float z = -0.2f; z < 0.35f; z += 0.25f)
            for (float x = -0.6f; x < 0.65f; x += 0.24f)
            {
                Vector3 place = HomeRoom.TableTop + new Vector3(x, 0, z);
                if (next % 4 == 3)
                    figures[next / 4 % figures.Length].Spawn(place, 0);
                else
                {
                    SceneObject toy = ItemManager.Instance.Spawn((int)kinds[next % kinds.Length], ItemType.Toys, default, Quaternion.Identity, 0)!;
                    toy.Transform.LocalPosition = place + Vector3.UnitY * (toy.Transform.Position.Y - toy.UnturnedColliderBounds()!.Value.Min.Y);
                }
                next++;
            }
    }

    /// <summary>By numbers: it is there at once, and falls a little after the window has closed.</summary>
    private void PutAt(Vector3 place, Quaternion turn)
    {
        Hold(thing =>
        {
            thing.LocalTranslateTo(place);
            thing.LocalRotateTo(turn);
            thing.Transform.SetLocalPose(place, turn);
        });
        In(m_world, () => m_thing.Get<PhysicsComponent>()!.PerformTempSleepLocal(1));
    }

    private void Hold(Action<Interactible> change)
    {
        In(m_world, () => m_thing.LocalInteractionBegin(BPNode.RightHand, lockBeaconLocallyToo: true));
        Run(0.2f);
        In(m_world, () => change(m_thing));
        Run(0.2f);
        In(m_world, () => m_thing.LocalInteractionEnd(BPNode.RightHand));
    }

    private GroupController Group()
    {
        Interactible neighbour = Neighbour;
        var group = SpawnItem<GroupController>(m_world, InternalItems.EmptyGroup, m_thing.Transform.LocalPosition);
        Run(0.1f);
        In(m_world, group.EditingStarted);
        In(m_world, () => Array.ForEach([m_thing, neighbour], member => HangBelow(group, member.Get<NetworkObject>()!)));
        Run(1);
        In(m_world, group.EditingFinished);
        Run(1);
        return group;
    }

    private static void HangBelow(NetworkObject parent, NetworkObject member) => parent.AdoptChild(member,
        parent.Transform.ToLocalPoint(member.Transform.Position), parent.Transform.Rotation.Inverse() * member.Transform.Rotation, Vector3.Zero);
}
