using Brelun.Content;
using Brelun.Xr;
using Platform.Animation;
using Platform.Graphics;
using Platform.Maths;
using Platform.Physics;
using Mode = Brelun.Content.BrelunModel.CollisionMode;

namespace Brelun.Tests.Content;

public sealed class ModelCollidersTests : WorldTest
{
    /// <summary>Half a metre wide: a bottom at the height of 0 and four walls that lean outwards.</summary>
    /// <param name="hasBones">One, by which the mesh would else stand a metre lower.</param>
    private BrelunModel MakeBowl(bool hasBones = false)
    {
        Layers.SetUpCollisions(World.Physics);
        World.Physics.Gravity = new Vector3(0, -9.8f, 0);
        SceneObject place = World.CreateObject("place");
        place.Transform.SetPose(new Vector3(2, 1, 3), Rotation.FromEuler(0, 30, 0));
        place.Transform.LocalScale = new Vector3(0.5f);
        BrelunModel model = World.CreateObject("bowl", place).Add<Brelun3DModel>();
        Vector3[] bottom = Corners(0.3f, 0), rim = Corners(0.5f, 0.4f);
        var mesh = new Mesh("bowl") { Vertices = [.. bottom, .. rim] };
        List<int> corners = [0, 1, 2, 0, 2, 3];
        for (int i = 0; i < 4; i++)
        {
            int next = (i + 1) % 4;
            corners.AddRange([i, i + 4, next + 4, i, next + 4, next]);
        }
        mesh.SubMeshes = [[.. corners, .. Enumerable.Reverse(corners)]];
        SceneObject shape = World.CreateObject("shape", model.SceneObject);
        if (hasBones)
        {
            SceneObject bone = World.CreateObject("bone", shape);
            bone.Transform.LocalPosition = Vector3.UnitY;
            mesh.Vertices = Array.ConvertAll(mesh.Vertices, static vertex => vertex - Vector3.UnitY);
            (mesh.BindPoses, mesh.Bones) = ([Matrix4x4.Identity], [.. mesh.Vertices.Select(static _ => BoneWeights.Single(0))]);
            shape.Add<SkinnedMeshRenderer>(renderer => (renderer.Mesh, renderer.Bones) = (mesh, [bone]));
        }
        else
            shape.Add<MeshRenderer>().Mesh = mesh;
        model.SetCollisionLayer(Layers.StaticObj);
        return model;

        static Vector3[] Corners(float half, float height) =>
            [new(-half, height, -half), new(-half, height, half), new(half, height, half), new(half, height, -half)];
    }

    /// <summary>Heights are in metres above the bowl's bottom: it is 0.2 high, and the ball's radius is 0.02.</summary>
    [Theory]
    [InlineData(Mode.None, float.NegativeInfinity, false)]
    [InlineData(Mode.BasicBox, 0.22f, true)]
    [InlineData(Mode.BasicSphere, 0.22f, true)]
    [InlineData(Mode.MeshColliderConvex, 0.22f, true)]
    [InlineData(Mode.MeshColliderConcave, 0.02f, false)]
    [InlineData(Mode.MeshColliderConvex, 0.22f, true, true)]
    [InlineData(Mode.MeshColliderConcave, 0.02f, false, true)]
    public void A_ball_falls_on_what_the_mode_makes_of_a_bowl(Mode mode, float restsAt, bool canHavePhysics, bool hasBones = false)
    {
        using IDisposable _ = World.Enter();
        BrelunModel bowl = MakeBowl(hasBones);
        bowl.SetCollisionMode(Mode.MeshColliderConvex);
        bowl.SetCollisionMode(mode);
        Assert.Equal(canHavePhysics, bowl.ModelCanHavePhysics());

        SceneObject ball = World.CreateObject("ball");
        ball.Layer = Layers.DynamicObj;
        ball.Transform.Position = bowl.Transform.Position + new Vector3(0, 0.4f, 0);
        ball.Add<SphereCollider>().Radius = 0.02f;
        ball.Add<RigidBody>().Constraints = BodyConstraints.PositionX | BodyConstraints.PositionZ;
        Step(72);
        float height = ball.Transform.Position.Y - bowl.Transform.Position.Y;
        if (float.IsFinite(restsAt))
            Assert.Equal(restsAt, height, 0.01f);
        else
            Assert.True(height < -1);
    }

    [Fact]
    public void Past_the_parts_of_a_model_one_points_at_what_is_behind()
    {
        using IDisposable _ = World.Enter();
        BrelunModel bowl = MakeBowl();
        bowl.SetCollisionMode(Mode.BasicBox);
        // Its walls lean outwards: in a lower corner of its box there is nothing.
        Vector3 wall = new(0, 0.05f, 1), gap = new(0.47f, 0.05f, 1);
        Assert.Same(bowl.SceneObject, PointedFrom(gap));
        SceneObject ball = World.CreateObject("ball");
        ball.Layer = Layers.DynamicObj;
        ball.Transform.Position = bowl.Transform.ToWorldPoint(gap with { Z = -1 });
        ball.Add<SphereCollider>().Radius = 0.05f;
        Step(1);
        Assert.Same(ball, PointedFrom(gap));
        Assert.Same(bowl.SceneObject, PointedFrom(wall));

        SceneObject? PointedFrom(Vector3 eye) =>
            Sight.Raycast(World, new Ray(bowl.Transform.ToWorldPoint(eye), -bowl.Transform.Forward), 3, out RayHit hit, Layers.k_pointable) ? hit.SceneObject : null;
    }

    /// <summary>It is held by what is seen of it, and by a little more, but not by an empty corner of its box.</summary>
    [Theory]
    [InlineData(0.3f, true)]
    [InlineData(0.335f, true)]
    [InlineData(0.47f, false)]
    public void Where_nothing_else_is_behind_one_points_at_a_model_right_beside_its_parts(float side, bool isMeant)
    {
        using IDisposable _ = World.Enter();
        var bowl = (Brelun3DModel)MakeBowl();
        bowl.SetCollisionMode(Mode.BasicBox);
        bool isFound = false;
        bowl.FindBoxes(() => isFound = true);
        while (!isFound)
            Step(1);
        var ray = new Ray(bowl.Transform.ToWorldPoint(new Vector3(side, 0.05f, 1)), -bowl.Transform.Forward);
        Assert.Equal(isMeant, Sight.Raycast(World, ray, 3, out RayHit _, Layers.k_pointable));
    }

    [Fact]
    public void A_heavy_model_has_a_box_until_its_shape_is_found()
    {
        using IDisposable _ = World.Enter();
        BrelunModel bowl = MakeBowl();
        Mesh mesh = bowl.SceneObject.GetBelow<MeshRenderer>()!.Mesh!;
        mesh.SubMeshes = [[.. Enumerable.Repeat(mesh.SubMeshes[0], 3000).SelectMany(static corners => corners)]];
        bowl.SetCollisionModeInTime(Mode.MeshColliderConcave);
        Assert.IsType<BoxCollider>(bowl.Get<Collider>());
        Assert.False(bowl.ModelCanHavePhysics());

        Step(2);
        Assert.IsType<MeshCollider>(Assert.Single(bowl.SceneObject.GetAllBelow<Collider>()));
    }

    [Fact]
    public void One_set_of_colliders_is_left_whatever_came_before_also_in_copies()
    {
        using IDisposable _ = World.Enter();
        BrelunModel model = MakeBowl();
        model.SceneObject.Add<MeshRenderer>().Mesh = Primitives.Box;
        foreach (Mode mode in (Mode[])[Mode.MeshColliderConvex, Mode.BasicBox, Mode.MeshColliderConcave, Mode.MeshColliderConvex])
            model.SetCollisionMode(mode);
        Assert.Equal(2, model.SceneObject.GetAllBelow<Collider>().Count);

        BrelunModel copy = World.Clone(model.SceneObject).Get<BrelunModel>()!;
        copy.SetCollisionMode(Mode.BasicSphere);
        Assert.IsType<SphereCollider>(Assert.Single(copy.SceneObject.GetAllBelow<Collider>()));
        Assert.Equal(2, model.SceneObject.GetAllBelow<Collider>().Count);
    }

    /// <summary>An arm that turns sixteen times within its clip stands alike at sixteen even steps.</summary>
    [Fact]
    public void The_box_of_a_moving_model_has_room_for_all_its_moves()
    {
        using IDisposable _ = World.Enter();
        SceneObject whole = World.CreateObject("whole"), arm = World.CreateObject("arm", whole), hand = World.CreateObject("hand", arm);
        hand.Transform.LocalPosition = Vector3.UnitX;
        hand.Add<MeshRenderer>().Mesh = Primitives.Box;
        whole.Add<AnimationPlayer>().Nodes = [arm];
        Quaternion[] turns = [.. Enumerable.Range(0, 16 * 4 + 1).Select(i => Rotation.FromEuler(0, 0, i * 90))];
        var track = new AnimationTrack(0, TrackTarget.Rotation, Interpolation.Lines, [.. turns.Select((_, i) => i / 8f)],
            [.. turns.SelectMany(static turn => new[] { turn.X, turn.Y, turn.Z, turn.W })], 4);
        Brelun3DModel model = whole.Add<Brelun3DModel>();
        model.InitializeWith(12, [new AnimationClip("Turn", [track])]);
        model.PlayAnimation();
        Assert.InRange(model.Measure(whole.Transform).Size.Y, 2.8f, 3.5f);
    }

    /// <summary>The blade is two metres long, and level at first.</summary>
    [Theory]
    [InlineData(0, false)]
    [InlineData(0.7f, false)]
    [InlineData(1.3f, true)]
    public void One_points_past_a_model_that_plays_but_not_between_the_blades_that_turn(float height, bool isInGap)
    {
        using IDisposable _ = World.Enter();
        SceneObject whole = World.CreateObject("whole"), blade = World.CreateObject("blade", whole);
        blade.Transform.LocalScale = new Vector3(2, 0.1f, 0.1f);
        blade.Add<MeshRenderer>().Mesh = Primitives.Box;
        whole.Add<AnimationPlayer>().Nodes = [blade];
        var track = new AnimationTrack(0, TrackTarget.Rotation, Interpolation.Lines, [0, 1], [0, 0, 0, 1, 0, 0, 1, 0], 4);
        Brelun3DModel model = whole.Add<Brelun3DModel>();
        model.InitializeWith(12, [new AnimationClip("Turn", [track])]);
        model.PlayAnimation();
        Assert.Equal(isInGap, ((I_HasGaps)model).IsInGap(new Ray(new Vector3(0, height, -5), Vector3.UnitZ), 10));
        // Right before them is room.
        Assert.True(((I_HasGaps)model).IsInGap(new Ray(new Vector3(0, 5, -0.1f), -Vector3.UnitY), 10));
    }

    /// <summary>Two walls of a metre with a metre between them.</summary>
    [Fact]
    public void Others_touch_the_parts_of_a_model_and_not_the_box_around_them()
    {
        using IDisposable _ = World.Enter();
        SceneObject whole = World.CreateObject("whole");
        foreach (float side in (float[])[-1, 1])
        {
            SceneObject wall = World.CreateObject("wall", whole);
            wall.Transform.LocalPosition = new Vector3(side, 0, 0);
            wall.Add<MeshRenderer>().Mesh = Primitives.Box;
        }
        Brelun3DModel model = whole.Add<Brelun3DModel>();
        model.InitializeWith(24, []);
        model.StopAnimation();
        model.SetCollisionMode(Mode.BasicBox);
        BoxCollider box = whole.Get<BoxCollider>()!;
        Assert.True(SpinWait.SpinUntil(() =>
        {
            Step();
            return box.Solids.Count > 0;
        }, 10_000));
        Assert.Equal(new Vector3(3, 1, 1), box.Size);
        Assert.Equal([new Bounds(new Vector3(-1, 0, 0), new Vector3(0.5f)), new Bounds(new Vector3(1, 0, 0), new Vector3(0.5f))],
            box.Solids.OrderBy(static part => part.Center.X));
    }

    [Fact]
    public void Boxes_of_flat_and_empty_models_keep_a_thickness()
    {
        using IDisposable _ = World.Enter();
        BrelunModel model = World.CreateObject("empty").Add<BrelunModel>();
        model.Transform.LocalScale = new Vector3(0.5f);
        model.SetCollisionMode(Mode.BasicBox);
        Assert.Equal(new Vector3(0.01f), model.Get<BoxCollider>()!.Size);
        model.MeshChangedAdjustCollider(new Bounds(Vector3.Zero, new Vector3(1, 1, 0)));
        Assert.Equal(new Vector3(2, 2, 0.01f), model.Get<BoxCollider>()!.Size);
    }
}
