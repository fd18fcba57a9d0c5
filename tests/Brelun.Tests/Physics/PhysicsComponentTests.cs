using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.UI;
using Brelun.VoxelEngine;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.Physics;

public class PhysicsComponentTests : RoomTest
{
    private World StartWithBricks(bool online = false)
    {
        World world = online ? StartOnline() : Start();
        In(world, Brick.AddToCatalogue);
        return world;
    }

    private static PhysicsComponent? SeenBy(World world, PhysicsComponent original) =>
        SeenBy(world, original.Get<NetworkObject>()!)?.Get<PhysicsComponent>();

    [Fact]
    public void It_falls_alike_on_all_peers()
    {
        World a = StartWithBricks(online: true), b = StartWithBricks(online: true);
        PhysicsComponent brick = In(a, () => Brick.Spawn(new Vector3(0, 50, 0)));
        Run(1);
        PhysicsComponent copy = SeenBy(b, brick)!;
        Assert.Equal(Layers.DynamicObj, brick.SceneObject.Layer);
        Assert.False(copy.GetRigidBody().IsKinematic);
        float height = brick.GetPhysicsWorldPosition().Y;
        Assert.InRange(height, 40, 48);
        Assert.Equal(height, copy.GetPhysicsWorldPosition().Y, 0.3f);
        Assert.Equal(brick.GetVelocity().Y, copy.GetVelocity().Y, 0.3f);

        In(a, () => brick.SetScaleGravity(false));
        In(a, () => brick.SetGravityIntensity(0));
        In(a, () => brick.SetIsFrozen(true));
        Run(0.5f);
        Assert.All((PhysicsComponent[])[brick, copy], each => Assert.True(each.GetRigidBody().IsKinematic));
        Assert.All((PhysicsComponent[])[brick, copy], each => Assert.Equal(0, each.GetGravity().Length(), 1e-5f));
        Assert.True(Vector3.Distance(brick.GetPhysicsWorldPosition(), copy.GetPhysicsWorldPosition()) < 0.02f);
    }

    [Fact]
    public void A_copy_runs_ahead_by_the_time_that_messages_take()
    {
        World a = StartWithBricks(online: true), b = StartWithBricks(online: true);
        PhysicsComponent brick = In(a, () => Brick.Spawn(new Vector3(0, 50, 0)));
        In(a, () => brick.SetScaleGravity(false));
        Run(0.2f);
        In(a, () => brick.SetGravityIntensity(0));
        In(a, () => brick.SetUnscaledDrag(0));
        Relay.Delay = 0.1;
        Run(0.5f);
        In(a, () => brick.SetVelocity_FixedUpdate(new Vector3(2, 0, 0)));
        Run(1);
        PhysicsComponent copy = SeenBy(b, brick)!;
        Assert.True(brick.GetPhysicsWorldPosition().X > 1.9f);
        Assert.Equal(brick.GetPhysicsWorldPosition().X, copy.GetPhysicsWorldPosition().X, 0.08f);
    }

    [Fact]
    public void A_newcomer_on_a_slow_line_sees_things_where_they_rest()
    {
        World a = StartOnline();
        PhysicsComponent[] balls = [.. Enumerable.Range(-3, 7).Select(z => In(a, () =>
            ItemManager.Instance.Spawn((int)ToysItems.SoccerBall, ItemType.Toys, new Vector3(-3, 1.5f, z), Quaternion.Identity, 0)!.Get<PhysicsComponent>()!))];
        Run(10);
        Relay.Delay = 0.05;
        World b = StartOnline();
        // Whoever returns is told nothing new by the owner, only what the relay has kept.
        for (int i = 0; i < 2; i++)
        {
            GoHome(b);
            Run(3);
            In(b, () => NetManager.Instance.ConnectToOnlineRoom(new RoomDetails("Den", "The den", "", "")));
            Run(3);
        }
        Assert.All(balls, ball => Assert.True(Vector3.Distance(ball.GetPhysicsWorldPosition(), SeenBy(b, ball)!.GetPhysicsWorldPosition()) < 0.01f));
    }

    [Fact]
    public void Figures_that_lean_on_an_ear_lean_for_everybody()
    {
        World a = StartOnline(), b = StartOnline();
        ClearFloor(a);
        ClearFloor(b);
        Relay.Delay = 0.05;
        for (int x = -3; x <= 3; x++)
            for (int z = -3; z <= 3; z++)
                In(a, () => Figures.Owl.Spawn(new Vector3(x, 1, z), 0));
        Run(10);
        World newcomer = StartOnline();
        ClearFloor(newcomer);
        Run(6);
        foreach (VoxelVolumeController owl in a.FindAll<VoxelVolumeController>())
            Assert.All([b, newcomer], world => Assert.True(owl.Transform.Rotation.AngleTo(SeenBy(world, owl)!.Transform.Rotation) < 3));
    }

    [Fact]
    public void What_a_leaver_drops_comes_to_rest_at_one_place_for_all()
    {
        World a = StartOnline(), b = StartOnline(), c = StartOnline();
        Relay.Delay = 0.05;
        int[] balls = [.. Enumerable.Range(0, 8).Select(i => In(b, () =>
            ItemManager.Instance.Spawn((int)ToysItems.SoccerBall, ItemType.Toys, new Vector3(0.01f * i, 1 + 0.2f * i, -1), Quaternion.Identity, 0)!
                .Get<NetView>()!.ViewId))];
        Run(0.5f);
        GoHome(b);
        Run(12);
        Assert.All(balls, ball => Assert.True(Vector3.Distance(PlaceOf(a, ball), PlaceOf(c, ball)) < 0.01f));

        static Vector3 PlaceOf(World world, int viewId) => In(world, () => NetManager.Instance.FindNetviewById(viewId)!.Transform.LocalPosition);
    }

    [Fact]
    public void Physics_attached_to_a_scaled_thing_works_alike_on_all_peers()
    {
        World a = StartWithBricks(online: true), b = StartWithBricks(online: true);
        NetworkObject cube = In(a, Brick.SpawnPlain);
        Run(0.2f);
        foreach (NetworkObject each in (NetworkObject[])[cube, SeenBy(b, cube)!])
            each.Get<Interactible>()!.m_currentScale = 2;
        In(a, () =>
        {
            var physics = (PhysicsComponent)cube.AttachComponent(NETWORK_COMPONENT_ID.PHYSICS_COMPONENT)!;
            physics.SetMassAtCurrentScale(1);
            physics.SetScaleGravity(false);
            physics.SetGravityIntensity(1);
        });
        PhysicsComponent own = cube.Get<PhysicsComponent>()!;
        float start = own.GetPhysicsWorldPosition().Y;
        Run(0.45f);
        PhysicsComponent copy = SeenBy(b, cube)!.Get<PhysicsComponent>()!;
        foreach (PhysicsComponent each in (PhysicsComponent[])[own, copy])
        {
            Assert.Equal(0.5f, each.GetMassAtFullScale());
            Assert.Equal(1, each.GetGravityIntensity());
            // Within a step of the formula: the copy hears of the latest one before its own.
            Assert.Equal(start - 1, each.GetPhysicsWorldPosition().Y, 0.15f);
        }
        Run(3);
        Assert.True(Vector3.Distance(own.GetPhysicsWorldPosition(), copy.GetPhysicsWorldPosition()) < 0.01f);
        Assert.True(own.IsSleeping());
        Assert.True(copy.IsSleeping());

        In(a, () => cube.DetachComponent(NETWORK_COMPONENT_ID.PHYSICS_COMPONENT));
        Run(0.2f);
        Assert.All((World[])[a, b], world => Assert.Null(SeenBy(world, cube)!.Get<RigidBody>()));
        Assert.Equal(Layers.StaticObj, cube.SceneObject.Layer);
    }

    [Fact]
    public void A_falling_thing_that_loses_its_physics_keeps_no_body()
    {
        World world = StartWithBricks(online: true);
        StartWithBricks(online: true);
        // Also in the frames that tell others of its motion.
        for (int frames = 0; frames < 4; frames++)
        {
            NetworkObject cube = In(world, Brick.SpawnPlain);
            In(world, () => cube.AttachComponent(NETWORK_COMPONENT_ID.PHYSICS_COMPONENT));
            Run(0.2f);
            Step(frames);
            In(world, () => cube.DetachComponent(NETWORK_COMPONENT_ID.PHYSICS_COMPONENT));
            Step(2);
            Assert.Null(cube.Get<RigidBody>());
        }
    }

    [Theory]
    [InlineData(30)]
    [InlineData(60)]
    [InlineData(240)]
    public void A_held_object_is_thrown_with_the_speed_of_the_hand(int framesPerSecond)
    {
        World world = StartWithBricks();
        PhysicsComponent brick = In(world, () => Brick.Spawn(new Vector3(0, 50, 0)));
        In(world, () => brick.SetScaleGravity(false));
        In(world, () => brick.SetUnscaledDrag(0));
        Run(0.1f);
        In(world, () => brick.SetGravityIntensity(0));
        var extension = (I_InteractibleExtension)brick;
        var hand = (I_InteractiblePlacementOverride)brick;
        extension.OnBeforeInteractionBeginLocal();
        extension.OnInteractionBegin();
        Vector3 place = brick.Transform.LocalPosition;
        for (int i = 0; i < framesPerSecond / 2; i++)
        {
            place += new Vector3(2f / framesPerSecond, 0, 0);
            hand.SetPosition(place);
            world.Step(1f / framesPerSecond);
        }
        Assert.Equal(place.X, brick.Transform.LocalPosition.X, 0.1f);
        extension.OnBeforeInteractionEndLocal();
        Assert.InRange(brick.GetVelocity().Length(), 1.8f, 2.2f);
        world.Step(1f / framesPerSecond);
        extension.OnInteractionEnd();
        world.Step(0.1f);
        Assert.InRange(brick.GetVelocity().Length(), 1.8f, 2.2f);
    }

    [Fact]
    public void After_an_edit_it_waits_and_then_falls_and_rests()
    {
        World world = StartWithBricks();
        PhysicsComponent brick = In(world, () => Brick.Spawn(new Vector3(0, 50, 0)));
        Run(0.2f);
        In(world, () => brick.PerformTempSleepLocal(1));
        Vector3 place = brick.GetPhysicsWorldPosition();
        Run(0.9f);
        Assert.True(brick.IsSleeping());
        Assert.Equal(place, brick.GetPhysicsWorldPosition());
        Run(0.5f);
        Assert.True(brick.GetPhysicsWorldPosition().Y < place.Y - 0.2f);
    }

    [Fact]
    public void Settings_follow_the_scale()
    {
        World world = StartWithBricks();
        PhysicsComponent brick = In(world, () => Brick.Spawn(new Vector3(0, 50, 0)));
        Run(0.1f);
        var extension = (I_InteractibleExtension)brick;
        In(world, () => brick.SetMassAtFullScale(3));
        In(world, () => brick.SetInertiaTensorOverride(new Vector3(1, 2, 3)));
        In(world, () => extension.ScaleTo(2, 2));
        Assert.Equal(6, brick.GetRigidBody().Mass);
        Assert.True(Vector3.Distance(new Vector3(8, 16, 24), brick.GetInertiaTensor()) < 1e-3f);
        Assert.Equal(1.9779451f, brick.GetGravityIntensity(), 1e-6f);
        In(world, () => extension.ScaleTo(0.1f, 0.05f));
        Assert.Equal(0.1198496f, brick.GetGravityIntensity(), 1e-6f);

        In(world, () => brick.SetPinConstraints(true, false, true, false));
        Run(0.1f);
        Assert.Equal(46, (int)brick.GetRigidBody().Constraints);
        In(world, () => brick.SetPinConstraints(false, true, true, true));
        Run(0.1f);
        Assert.Equal(112, (int)brick.GetRigidBody().Constraints);
    }

    /// <summary>Everything that can be set, and what body and field make of it.</summary>
    private static string Describe(PhysicsComponent brick)
    {
        RigidBody body = brick.GetRigidBody();
        ForceField? field = brick.Get<ForceField>();
        return $"""
            mass {brick.GetMassAtFullScale()} {body.Mass}, gravity {brick.GetGravityIntensity()}, {body.Constraints}
            drag {brick.GetUnscaledDrag()} {body.Drag}, {brick.GetUnscaledAngularDrag()} {body.AngularDrag}, {brick.GetCollisionDetectionMode()} {body.CollisionQuality}
            field {brick.GetGravitationalFieldType()} {field?.GetFieldType()}
            force {brick.GetGravitationalFieldForceType()} {field?.GetForceType()}, {brick.GetGravitationalOrientation()} {field?.GetOrientation()}
            reach {brick.GetGravitationReach()} {field?.GetRange()}, strength {brick.GetGravitationStrength()} {field?.GetStrength()}
            repels {brick.GetIsAntigravityField()} {field?.GetAntigravity()}
            drag {brick.GetGravitationDrag()} {field?.GetDrag()}, {brick.GetGravitationAngularDrag()} {field?.GetAngularDrag()}
            """;
    }

    [Fact]
    public void Every_setting_reaches_others_newcomers_and_saved_things()
    {
        World a = StartWithBricks(online: true), b = StartWithBricks(online: true);
        PhysicsComponent brick = In(a, () => Brick.Spawn(new Vector3(0, 50, 0)));
        In(a, () => brick.SetGravitationalFieldType(ForceField_Type.FLAT));
        Run(0.2f);
        In(a, () =>
        {
            brick.SetMassAtFullScale(3);
            brick.SetScaleGravity(false);
            brick.SetGravityIntensity(0.5f);
            brick.SetUnscaledDrag(0.25f);
            brick.SetUnscaledAngularDrag(0.75f);
            brick.SetCollisionDetectionMode(CollisionQuality.Discrete);
            brick.SetPinConstraints(true, true, false, true);
            brick.SetGravitationReach(2);
            brick.SetGravitationStrength(4);
            brick.SetGravitationDrag(0.5f);
            brick.SetGravitationAngularDrag(1.5f);
            brick.SetIsAntigravityField(true);
            brick.SetGravitationalFieldForceType(ForceField_Force_Type.CONSTANT);
            brick.SetGravitationalOrientation(ForceField_Orientation.LEFT);
        });
        Run(0.3f);
        const string settings = """
            mass 3 3, gravity 0.5, Position, RotationX, RotationZ
            drag 0.25 0.25, 0.75 0.75, Discrete Discrete
            field FLAT FLAT
            force CONSTANT CONSTANT, LEFT LEFT
            reach 2 2, strength 4 4
            repels True True
            drag 0.5 0.5, 1.5 1.5
            """;
        Assert.Equal(settings, Describe(brick));

        World c = StartWithBricks(online: true);
        Run(0.2f);
        Assert.Equal(settings, Describe(SeenBy(b, brick)!));
        Assert.Equal(settings, Describe(SeenBy(c, brick)!));
        PhysicsComponent loaded = In(a, () => LoadCopy(brick, new Vector3(9, 50, 0)));
        Run(0.2f);
        Assert.Equal(settings, Describe(loaded));
    }

    private static PhysicsComponent LoadCopy(PhysicsComponent original, Vector3 place)
    {
        var record = new PersistentData();
        var blobs = new BinarySaveDataRepository();
        Assert.True(original.Get<Persistence>()!.Save(record, blobs));
        Assert.All((string[])["PHC_S", "PHC_V", "PHC_AV"], key => Assert.Contains(key, record.data!.Keys));
        PhysicsComponent copy = Brick.Spawn(place);
        copy.Get<Persistence>()!.Load(record, blobs);
        return copy;
    }

    [Fact]
    public void Motion_is_saved_and_goes_on_where_it_was()
    {
        World world = StartWithBricks();
        PhysicsComponent flying = In(world, () => Brick.Spawn(new Vector3(0, 50, 0))), resting = In(world, () => Brick.Spawn(new Vector3(5, 50, 0)));
        Run(0.2f);
        In(world, () => flying.SetVelocity_FixedUpdate(new Vector3(3, 0, 0)));
        In(world, () => flying.SetAngularVelocity_FixedUpdate(new Vector3(0, 1, 0)));
        In(world, resting.Sleep);
        In(world, () =>
        {
            SceneObject shelf = world.CreateObject("shelf");
            (shelf.Layer, shelf.Transform.Position) = (Layers.StaticObj, new Vector3(9, 49, 9));
            shelf.Add<BoxCollider>(box => box.Size = new Vector3(1, 2 - Brick.k_size + 0.001f, 1));
        });
        PhysicsComponent Load(PhysicsComponent original, float z) => In(world, () => LoadCopy(original, new Vector3(9, 50, z)));
        (PhysicsComponent flies, PhysicsComponent rests, PhysicsComponent hangs) = (Load(flying, 0), Load(resting, 9), Load(resting, 5));
        Run(0.1f);
        Assert.Equal(3, flies.GetVelocity().X, 0.1f);
        Assert.Equal(1, flies.GetAngularVelocity().Y, 0.1f);
        Assert.True(rests.IsSleeping());
        Assert.Equal(50, rests.GetPhysicsWorldPosition().Y, 0.01f);
        Run(0.5f);
        Assert.True(hangs.GetPhysicsWorldPosition().Y < 49, "What it lay on isn't there: it hangs in the air");
    }

    /// <summary>Put down in create mode, or while others are where it is. Loaded, it would hang in the air for ever.</summary>
    [Fact]
    public void What_is_still_only_for_a_while_is_not_saved_as_sleeping()
    {
        World world = StartWithBricks();
        PhysicsComponent kept = In(world, () => Brick.Spawn(new Vector3(0, 50, 0)));
        Run(0.1f);
        In(world, () => kept.PerformTempSleepLocal(10));
        PhysicsComponent[] crowd = [.. Enumerable.Range(0, 60).Select(_ => In(world, () => Brick.Spawn(new Vector3(5, 0.1f, 0))))];
        Run(0.1f);
        foreach (PhysicsComponent still in (PhysicsComponent[])[kept, crowd.First(brick => brick.GetRigidBody().IsWaiting)])
        {
            var record = new PersistentData();
            Assert.True(still.IsSleeping() && In(world, () => still.Get<Persistence>()!.Save(record, new BinarySaveDataRepository())));
            Assert.Equal(0, record.data!["PHC_S"]);
        }
    }

    /// <summary>Saved tables of all older versions, with what each must become.</summary>
    public static TheoryData<int, PropertyTable, PropertyTable?> OldTables => new()
    {
        { 6, new() { ["FRO"] = true, ["GF"] = (byte)2 }, new() { ["FRO"] = true, ["GF"] = (byte)2, ["GVD"] = 0f, ["GAD"] = 0f } },
        { 5, new() { ["GF"] = 1, ["GFT"] = 1, ["CD"] = 2 },
            new() { ["GF"] = (byte)1, ["GFT"] = (byte)1, ["CD"] = (byte)2, ["GD"] = (byte)0, ["GVD"] = 0f, ["GAD"] = 0f } },
        { 4, new() { ["GF"] = true }, new() { ["GF"] = (byte)1, ["GFT"] = (byte)0, ["GD"] = (byte)0, ["GVD"] = 0f, ["GAD"] = 0f } },
        { 3, new() { ["GF"] = false },
            new() { ["CPP"] = false, ["CPR"] = Vector3.Zero, ["GF"] = (byte)0, ["GFT"] = (byte)0, ["GD"] = (byte)0, ["GVD"] = 0f, ["GAD"] = 0f } },
        { 0, new() { ["UM"] = 2f }, new()
            {
                ["UM"] = 2f, ["CD"] = (byte)1, ["D"] = 0.05f, ["AD"] = 0f, ["GF"] = (byte)0, ["GR"] = 1f, ["GS"] = 1f, ["GA"] = false,
                ["CPP"] = false, ["CPR"] = Vector3.Zero, ["GFT"] = (byte)0, ["GD"] = (byte)0, ["GVD"] = 0f, ["GAD"] = 0f,
            } },
        { 3, new() { ["GF"] = "yes" }, null },
        { 4, new() { ["GF"] = null }, null },
        { 2, new() { ["GR"] = 1f }, null },
    };

    [Theory]
    [MemberData(nameof(OldTables))]
    public void Old_settings_are_brought_up_to_date(int version, PropertyTable old, PropertyTable? expected)
    {
        if (expected is null)
            Log.Expect("are damaged");
        using World.Visit visit = World.Enter();
        PropertyTable? converted = PhysicsDataModel.Convert(version, old, null);
        Assert.Equal(expected?.OrderBy(pair => pair.Key), converted?.OrderBy(pair => pair.Key));
    }
}
