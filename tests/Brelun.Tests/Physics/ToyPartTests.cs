using Brelun.Manipulation;
using Brelun.Physics;
using Platform.Graphics;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.Physics;

public sealed class ToyPartTests : RoomTest
{
    [Fact]
    public void One_part_follows_softly_and_another_takes_only_the_height()
    {
        World world = Start();
        SceneObject root = world.CreateObject("Root"), toy = world.CreateObject("Toy", root), part = world.CreateObject("Part", toy);
        toy.Transform.Position = new Vector3(3, 2, 5);
        part.Add<OnlyY>();
        SceneObject follower = world.CreateObject("Follower");
        follower.Add<FollowTransform>(follow => follow.m_target = toy);
        Step(2);
        Assert.Equal(new Vector3(0, 2, 0), part.Transform.LocalPosition);
        Assert.InRange(follower.Transform.Position.X, 0.1f, 1);
        Run(3);
        Assert.Equal(3, follower.Transform.Position.X, 0.01f);
    }

    [Fact]
    public void A_soft_shadow_goes_along_without_turning_and_ends_with_its_thing()
    {
        World world = Start();
        SceneObject thing = world.CreateObject("Thing");
        thing.Add<ShadowBlob>(blob => (blob.m_shadowPrefab, blob.offset) = (new Template("Soft shadow", _ => { }), new Vector3(0, -1, 0)));
        thing.Transform.SetPose(new Vector3(1, 2, 3), Rotation.FromEuler(90, 0, 0));
        Step(2);
        SceneObject shadow = Assert.Single(world.Roots, root => root.Name == "Soft shadow");
        Assert.Equal((new Vector3(1, 1, 3), Quaternion.Identity), (shadow.Transform.Position, shadow.Transform.Rotation));
        thing.Destroy();
        Step(2);
        Assert.False(shadow.IsAlive());
    }

    [Fact]
    public void A_lamp_blinks_in_its_own_time()
    {
        World world = Start();
        SceneObject thing = world.CreateObject("Lamp");
        MeshRenderer lamp = thing.Add<MeshRenderer>();
        thing.Add<RendererBlinker>(blinker => (blinker.m_renderers, blinker.m_timeOff) = ([lamp], -0.5f));
        foreach (bool isOn in (bool[])[true, true, true, false, true, true])
        {
            Run(0.4f);
            Assert.Equal(isOn, lamp.IsEnabled);
        }
    }

    private sealed class Levers : Component
    {
        public float Throttle = 0.5f;
        public Vector2 Stick = new(0.1f, 0.2f);
        public Vector3 Ball = new(0.3f, 0.4f, 0.6f);
        public string Word = "1";
    }

    [Theory]
    [InlineData(nameof(Levers.Throttle), 0.5f)]
    [InlineData(nameof(Levers.Stick), 0.2f)]
    [InlineData(nameof(Levers.Ball), 0.6f)]
    [InlineData(nameof(Levers.Word), 0)]
    [InlineData("Nothing", 0)]
    public void A_part_takes_its_input_from_a_field_of_another(string field, float input)
    {
        World world = Start();
        var controller = new InputController
        {
            ReflectedComponent = world.CreateObject("Cockpit").Add<Levers>(),
            ReflectedFieldName = field,
            ReflectedFieldVector2Axis = 1,
            ReflectedFieldVector3Axis = 2,
        };
        Assert.Equal(0, controller.GetAxisInput());
        controller.SetInputSource(InputController.InputSource.Reflected);
        Assert.Equal(input, controller.GetAxisInput());
    }

    [Fact]
    public void An_unsteady_body_turns_a_tenth_farther_than_it_spins()
    {
        World world = Start();
        Assert.Equal(1.1f, Spin(isUnsteady: true) / Spin(isUnsteady: false), 0.02f);

        float Spin(bool isUnsteady)
        {
            SceneObject top = world.CreateObject("Top");
            top.Add<BoxCollider>(box => box.Size = new Vector3(0.1f, 0.2f, 0.3f));
            RigidBody body = top.Add<RigidBody>();
            if (isUnsteady)
                top.Add<UnstableRotation>();
            body.AngularVelocity = Vector3.UnitY;
            Run(1);
            return Quaternion.Identity.AngleTo(top.Transform.Rotation);
        }
    }

    [Fact]
    public void Spinning_fast_about_its_middle_axis_it_turns_over_long_before_a_steady_one()
    {
        World world = Start();
        SceneObject[] tops = [Spin(default), Spin(Vector3.UnitX)];
        tops[0].Add<UnstableRotation>();
        float[] lowest = [1, 1];
        for (int i = 0; i < 600; i++)
        {
            Step();
            for (int top = 0; top < 2; top++)
                lowest[top] = MathF.Min(lowest[top], tops[top].Transform.Up.Y);
        }
        Assert.True(lowest[0] < -0.5f && lowest[1] > 0, $"{lowest[0]} {lowest[1]}");

        SceneObject Spin(Vector3 place)
        {
            SceneObject top = world.CreateObject("Top");
            top.Layer = Layers.DynamicObj;
            top.Transform.SetPose(place + Vector3.UnitY * 5, Rotation.FromEuler(3, 0, 0));
            top.Add<BoxCollider>(box => box.Size = new Vector3(0.1f, 0.2f, 0.3f));
            RigidBody body = top.Add<RigidBody>();
            (body.UsesGravity, body.MaxAngularVelocity) = (false, 30);
            body.AngularVelocity = Vector3.UnitY * 20;
            return top;
        }
    }

    [Fact]
    public void A_paddle_falls_more_slowly()
    {
        World world = Start();
        RigidBody plain = Drop(default), paddle = Drop(Vector3.UnitX);
        paddle.SceneObject.Add<PaddleCollider>();
        Run(0.5f);
        Assert.Equal(0.4f / 0.1f * 0.5f, paddle.Velocity.Y - plain.Velocity.Y, 0.1f);

        RigidBody Drop(Vector3 place)
        {
            SceneObject thing = world.CreateObject("Thing");
            thing.Transform.Position = place + Vector3.UnitY * 20;
            thing.Add<SphereCollider>();
            RigidBody body = thing.Add<RigidBody>();
            body.Mass = 0.1f;
            return body;
        }
    }

    /// <summary>The user looks down to the right: a sign that may only turn about one axis follows in that alone.</summary>
    [Theory]
    [InlineData(BillboardLerped.Pivot.Free, 30, 40)]
    [InlineData(BillboardLerped.Pivot.Y, 0, 40)]
    [InlineData(BillboardLerped.Pivot.X, 37, 0)]
    public void A_sign_turns_softly_to_where_the_user_looks(BillboardLerped.Pivot pivot, float pitch, float yaw)
    {
        World world = Start();
        world.Xr.Rig.Head = new Pose(world.Xr.Rig.Head.Position, Rotation.FromEuler(30, 40, 0));
        SceneObject sign = world.CreateObject("Sign");
        sign.Add<BillboardLerped>(billboard => billboard.PivotAxis = pivot);
        Run(0.1f);
        Assert.InRange(sign.Transform.Rotation.AngleTo(Quaternion.Identity), 5, 30);
        Run(3);
        Assert.Equal(0, sign.Transform.Rotation.AngleTo(Rotation.FromEuler(pitch, yaw, 0)), 1.5f);
    }
}
