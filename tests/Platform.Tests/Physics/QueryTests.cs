/*
 * Checks rays, casts, overlaps, closest points and bounds against values known from simple
 * geometry. Nearly all tests change objects and ask at once without a step, so the queries
 * themselves have to notice what moved, grew, changed layer or went away. Kinds runs one set of
 * questions over boxes, hulls and triangle meshes of equal outer size, and a brute-force
 * comparison covers a thousand random shapes. The last two tests go below the colliders and ask a
 * TriangleTree directly.
 */
using System.Numerics;
using Platform.Graphics;
using Platform.Maths;
using Platform.Physics;

namespace Platform.Tests.Physics;

public class QueryTests : WorldTest
{
    private static readonly Vector3 s_down = -Vector3.UnitY;

    /// <summary>A collider of every kind, 2 wide, 1 high and 2 deep about its object, whatever its scale.</summary>
    public static TheoryData<string, Action<SceneObject>> Kinds => new()
    {
        { "box", o => o.Add<BoxCollider>(c => c.Size = new Vector3(2, 1, 2)) },
        { "box, scaled and mirrored", o => { o.Transform.LocalScale = new Vector3(-2, 0.5f, 4); o.Add<BoxCollider>(c => c.Size = new Vector3(1, 2, 0.5f)); } },
        { "hull", o => o.Add<MeshCollider>(c => { c.IsConvex = true; c.Mesh = Crate(new Vector3(2, 1, 2)); }) },
        {
            "hull, scaled and mirrored", o =>
            {
                o.Transform.LocalScale = new Vector3(-2, 0.5f, 4);
                o.Add<MeshCollider>(c => (c.IsConvex, c.Mesh) = (true, Crate(new Vector3(1, 2, 0.5f))));
            }
        },
        { "triangles", o => o.Add<MeshCollider>(c => c.Mesh = Crate(new Vector3(2, 1, 2))) },
        {
            "triangles, scaled and mirrored", o =>
            {
                o.Transform.LocalScale = new Vector3(-2, 0.5f, 4);
                o.Add<MeshCollider>(c => c.Mesh = Crate(new Vector3(1, 2, 0.5f)));
            }
        },
        {
            "tiny box under a large parent", o =>
            {
                o.SetParent(Big(o.World));
                o.Add<BoxCollider>(c => c.Size = new Vector3(0.02f, 0.01f, 0.02f));
                // Set after joining the parent, so that the parent's 100 alone scales the box:
                // 0.02 becomes 2 and 0.01 becomes 1.
                o.Transform.LocalScale = Vector3.One;
            }
        },
    };

    [Theory]
    [MemberData(nameof(Kinds))]
    public void Every_kind_answers_every_question(string kind, Action<SceneObject> make)
    {
        SceneObject thing = World.Place(new Vector3(5, 0, 0));
        make(thing);
        // Moved and turned after the collider was made, so an answer from the first pose fails. A
        // quarter turn leaves a base of 2 by 2 as it was: x from 4 to 6, y from 2.5 to 3.5, z from
        // -1 to 1.
        thing.Transform.SetPose(new Vector3(5, 3, 0), Rotation.FromEuler(0, 90, 0));
        Collider collider = thing.Get<Collider>()!;
        PhysicsSpace space = World.Physics;

        Assert.True(space.Raycast(new Ray(new Vector3(5.2f, 9, 0.3f), s_down), 10, out RayHit hit), kind);
        Near(new Vector3(5.2f, 3.5f, 0.3f), hit.Point);
        Near(Vector3.UnitY, hit.Normal);
        // From 9 down to the top at 3.5. The next ray, 0.1 shorter than that, must miss.
        Assert.Equal(5.5f, hit.Distance, 1e-3f);
        Assert.False(space.Raycast(new Ray(new Vector3(5.2f, 9, 0.3f), s_down), 5.4f, out _), "too short");
        Assert.False(space.Raycast(new Ray(new Vector3(6.2f, 9, 0.3f), s_down), 10, out _), "beside");

        Assert.True(space.SphereCast(new Ray(new Vector3(5.2f, 9, 0.3f), s_down), 0.5f, 10, out hit));
        // The ball touches when its centre is its radius above the top, so it travels 5.5 - 0.5.
        // The point is still the one on the surface.
        Assert.Equal(5, hit.Distance, 2e-3f);
        Near(new Vector3(5.2f, 3.5f, 0.3f), hit.Point, 0.01f);
        Near(Vector3.UnitY, hit.Normal, 0.01f);

        Near(new Vector3(5.4f, 3.5f, 0.2f), collider.ClosestPoint(new Vector3(5.4f, 8, 0.2f)));
        Near(new Vector3(5, 3, 0), collider.WorldBounds.Center);
        Near(new Vector3(2, 1, 2), collider.WorldBounds.Size);

        var found = new Collider?[4];
        // The centre is 0.5 above the top, and the two radii lie just on either side of that. The
        // capsule's lower end repeats this.
        Assert.Equal(1, space.OverlapSphere(new Vector3(5, 4, 0), 0.51f, found));
        Assert.Equal(0, space.OverlapSphere(new Vector3(5, 4, 0), 0.49f, found));
        Assert.Equal(1, space.OverlapCapsule(new Vector3(5, 8, 0), new Vector3(5, 4, 0), 0.51f, found));
        Assert.Equal(0, space.OverlapCapsule(new Vector3(5, 8, 0), new Vector3(5, 4, 0), 0.49f, found));
        // The size given is half the box's edges: turned by 45 degrees, its lowest edge is 0.9 *
        // 1.414 = 1.273 below the centre. From 4.7 that reaches 3.427, under the top at 3.5, and
        // from 4.8 only 3.527.
        Assert.Equal(1, space.OverlapBox(new Vector3(5, 4.7f, 0), new Vector3(0.9f), Rotation.FromEuler(45, 0, 0), found));
        Assert.Equal(0, space.OverlapBox(new Vector3(5, 4.8f, 0), new Vector3(0.9f), Rotation.FromEuler(45, 0, 0), found));
    }

    [Fact]
    public void Round_shapes_are_round()
    {
        SphereCollider ball = World.Ball(new Vector3(0, 1, 0), 0.5f);
        // A ball stays a ball under uneven scale and takes the largest factor without its sign, so
        // the radius is 0.5 * 2 = 1 in all directions.
        ball.Transform.LocalScale = new Vector3(1, 2, -1);
        CapsuleCollider pill = World.Place(new Vector3(9, 1, 0)).Add<CapsuleCollider>(c => (c.Radius, c.Height) = (0.2f, 1));
        foreach (Ray ray in (Ray[])[new(new Vector3(-9, 1, 0), Vector3.UnitX), new(new Vector3(0, 9, 0), s_down)])
        {
            Assert.True(World.Physics.Raycast(ray, 20, out RayHit hit));
            Assert.Equal(1, Vector3.Distance(hit.Point, ball.Transform.Position), 1e-4f);
            Near(-ray.Direction, hit.Normal);
        }
        Near(new Vector3(0, 2, 0), ball.ClosestPoint(new Vector3(0, 5, 0)));
        // A point inside is its own closest point and isn't moved to the surface.
        Near(new Vector3(0, 1.5f, 0), ball.ClosestPoint(new Vector3(0, 1.5f, 0)));
        Near(new Vector3(2), ball.WorldBounds.Size);
        Near(new Vector3(9, 1.5f, 0), pill.ClosestPoint(new Vector3(9, 5, 0)));
        // The height includes the round ends: 1 in all, not 1 plus two radii.
        Near(new Vector3(0.4f, 1, 0.4f), pill.WorldBounds.Size);
        Assert.True(World.Physics.Raycast(new Ray(new Vector3(9, 9, 0), s_down), 20, out RayHit top));
        Assert.Equal(1.5f, top.Point.Y, 1e-3f);
    }

    [Fact]
    public void Queries_see_what_changed_a_moment_ago()
    {
        SceneObject hand = World.Place(default);
        BoxCollider button = World.Box(new Vector3(0, 0, 1), new Vector3(0.01f, 0.01f, 0.001f), layer: 5, parent: hand);
        Ray Ahead(float x) => new(new Vector3(x, 0, 0), Vector3.UnitZ);
        // The layer becomes a mask of one bit, so a find also proves which layer the collider is
        // on at that moment.
        bool Finds(float x, int layer = 5) => World.Physics.Raycast(Ahead(x), 2, out _, 1 << layer);

        Assert.True(Finds(0));
        // Moves the parent, not the button, so the change has to reach the colliders below it.
        hand.Transform.Position = new Vector3(1, 0, 0);
        Assert.False(Finds(0));
        Assert.True(Finds(1));
        button.Size = new Vector3(0.5f, 0.01f, 0.001f);
        // Half of 0.5 reaches from 1 to 1.25, so 1.2 hits only with the new size.
        Assert.True(Finds(1.2f));
        button.SceneObject.Layer = 17;
        Assert.False(Finds(1));
        Assert.True(Finds(1, 17));
        button.IsTrigger = true;
        Assert.True(World.Physics.Raycast(Ahead(1), 2, out _));
        // Triggers are found unless the caller leaves them out.
        Assert.False(World.Physics.Raycast(Ahead(1), 2, out _, triggers: false));
        hand.SetActive(false);
        Assert.False(Finds(1, 17));
        hand.SetActive(true);
        Assert.True(Finds(1, 17));
        button.Destroy();
        // A destroyed collider is gone for queries at once, without a step in between.
        Assert.False(Finds(1, 17));
    }

    [Fact]
    public void What_creeps_turns_and_grows_is_found_at_its_very_corners()
    {
        BoxCollider plank = World.Box(Vector3.Zero, new Vector3(4, 0.02f, 0.1f));
        var found = new Collider?[1];
        for (int i = 0; i < 2000; i++)
        {
            // Moves of less than 1 mm at a time, which add up: a bounding box that is kept because
            // one move was small would soon be out of date.
            plank.Transform.SetPose(new Vector3(i * 0.0007f, i * -0.0003f, 0), Rotation.FromEuler(i * 0.05f, i * 0.02f, i * 0.03f));
            plank.Transform.LocalScale = new Vector3(1 + i * 0.0005f);
            // Two opposite corners, given in the plank's own measures so that pose and scale carry
            // them along. A ball of 1 mm there leaves no room for bounds that are too tight.
            foreach (int end in (int[])[-1, 1])
                Assert.True(World.Physics.OverlapSphere(plank.Transform.ToWorldPoint(new Vector3(2 * end, 0.01f, 0.05f)), 0.001f, found) == 1, $"after {i} steps");
        }
    }

    [Fact]
    public void A_ray_takes_the_nearest_that_is_asked_for_and_passes_what_it_starts_in()
    {
        BoxCollider near = World.Box(new Vector3(0, 0, 2), Vector3.One), far = World.Box(new Vector3(0, 0, 4), Vector3.One);
        var ray = new Ray(default, Vector3.UnitZ);
        Assert.True(World.Physics.Raycast(ray, 9, out RayHit hit));
        Assert.Same(near, hit.Collider);
        Assert.True(World.Physics.Raycast(ray, 9, out hit, filter: c => c != near));
        Assert.Same(far, hit.Collider);
        // Starts at the middle of the nearer box, which is then passed over.
        Assert.True(World.Physics.Raycast(new Ray(new Vector3(0, 0, 2), Vector3.UnitZ), 9, out hit));
        Assert.Same(far, hit.Collider);
        // No length, a place that is not a number and no direction all count as finding nothing,
        // without an exception.
        Assert.False(World.Physics.Raycast(ray, 0, out _));
        Assert.False(World.Physics.Raycast(new Ray(new Vector3(float.NaN), Vector3.UnitZ), 9, out _));
        Assert.False(World.Physics.Raycast(new Ray(default, default), 9, out _));
        Assert.True(near.Raycast(ray, 9, out hit));
        Assert.Equal(1.5f, hit.Distance, 1e-4f);
    }

    [Fact]
    public void Overlaps_agree_with_the_closest_points_of_a_thousand_shapes()
    {
        // A fixed seed gives the same shapes and places in each run, so a failure can be repeated.
        var random = new Random(7);
        Vector3 Somewhere(float reach) => new Vector3(random.NextSingle(), random.NextSingle(), random.NextSingle()) * reach;
        Mesh crate = Crate(Vector3.One);
        var all = new List<Collider>();
        for (int i = 0; i < 1000; i++)
        {
            SceneObject thing = World.Place(Somewhere(2));
            thing.Transform.Rotation = Rotation.FromEuler(Somewhere(360));
            // At least 0.01 along each axis, so no shape is flat.
            thing.Transform.LocalScale = new Vector3(0.01f) + Somewhere(0.2f);
            all.Add((i % 4) switch
            {
                0 => thing.Add<BoxCollider>(),
                1 => thing.Add<SphereCollider>(),
                2 => thing.Add<MeshCollider>(c => (c.Mesh, c.IsConvex) = (crate, true)),
                _ => thing.Add<MeshCollider>(c => c.Mesh = crate),
            });
        }
        // Has room for all of them, so a full buffer can't hide a difference.
        var found = new Collider?[1000];
        for (int i = 0; i < 100; i++)
        {
            Vector3 center = Somewhere(2);
            int count = World.Physics.OverlapSphere(center, 0.15f, found);
            Collider[] expected = all.FindAll(c => Vector3.Distance(c.ClosestPoint(center), center) < 0.15f).ToArray();
            // The order is compared too: overlaps have to come in the order in which the colliders
            // were added, not as a search happens to meet them.
            Assert.Equal(expected, found.Take(count));
        }
    }

    [Fact]
    public void Bounds_can_be_taken_as_if_the_object_were_not_turned()
    {
        SceneObject root = World.Place(new Vector3(3, 0, 0));
        BoxCollider beacon = root.Add<BoxCollider>(c => c.Size = new Vector3(9));
        World.Box(new Vector3(4, 0, 0), new Vector3(0.2f, 0.4f, 0.6f), parent: root);
        // Turned after the child was placed, so the bounds expected below are those from before
        // the turn.
        root.Transform.Rotation = Rotation.FromEuler(20, 130, 50);
        // The filter leaves out the large box of the root itself, which would otherwise cover
        // everything.
        Bounds bounds = root.UnturnedColliderBounds(c => c != beacon)!.Value;
        Near(new Vector3(4, 0, 0), bounds.Center);
        Near(new Vector3(0.2f, 0.4f, 0.6f), bounds.Size);
        // With no collider there are no bounds, which is told by null and not by an empty box at
        // the origin.
        Assert.Null(World.Place(default).UnturnedColliderBounds());
    }

    [Fact]
    public void A_thousand_colliders_cost_no_memory_while_they_move()
    {
        var movers = new List<SceneObject>();
        for (int i = 0; i < 1000; i++)
            movers.Add(World.Box(new Vector3(i % 10, i / 10 % 10, i / 100), new Vector3(0.1f)).SceneObject);
        var found = new Collider?[64];
        void Frame(int number)
        {
            for (int i = 0; i < 300; i++)
                movers[i].Transform.LocalPosition += new Vector3(0.01f * (number % 2 * 2 - 1));
            for (int i = 0; i < 50; i++)
            {
                World.Physics.Raycast(new Ray(new Vector3(i % 10, 5, -1), Vector3.UnitZ), 20, out _);
                World.Physics.OverlapSphere(new Vector3(i % 10, 5, 5), 0.5f, found);
            }
        }
        // Lets lists grow and code be compiled first, so that only the memory of steady running is
        // measured.
        for (int i = 0; i < 50; i++)
            Frame(i);
        Assert.Equal(0, Garbage.Of(() =>
        {
            for (int i = 0; i < 50; i++)
                Frame(i);
        }));
    }

    private static SceneObject Big(World world)
    {
        SceneObject parent = world.CreateObject("big");
        parent.Transform.LocalScale = new Vector3(100);
        return parent;
    }

    private static Mesh Crate(Vector3 size)
    {
        var vertices = new Vector3[8];
        for (int i = 0; i < 8; i++)
            vertices[i] = new Vector3((i & 1) - 0.5f, (i >> 1 & 1) - 0.5f, (i >> 2) - 0.5f) * size;
        // Two triangles a side, wound so that the cross product of the edges (b - a) and (c - a)
        // points outwards. Rays hit fronts only, so a triangle turned round would be a hole from
        // outside.
        int[] corners = [0, 2, 1, 1, 2, 3, 4, 5, 6, 5, 7, 6, 0, 1, 4, 1, 5, 4, 2, 6, 3, 3, 6, 7, 0, 4, 2, 2, 4, 6, 1, 3, 5, 3, 7, 5];
        return new Mesh("crate") { Vertices = vertices, SubMeshes = [corners] };
    }

    [Fact]
    public void A_ray_finds_the_front_of_every_triangle_of_a_mesh_and_says_where()
    {
        Mesh ground = Shapes.Ground(2, 40, (x, z) => 0.2f * MathF.Sin(x * 9) * MathF.Cos(z * 7));
        var tree = new TriangleTree(ground);
        int[] corners = ground.SubMeshes[0];
        for (int i = 0; i < ground.TriangleCount; i++)
        {
            (Vector3 a, Vector3 b, Vector3 c) = (ground.Vertices[corners[i * 3]], ground.Vertices[corners[i * 3 + 1]], ground.Vertices[corners[i * 3 + 2]]);
            // The weights add up to 1, so the point lies inside the triangle, and the hit must
            // give back those of b and c as V and W.
            Vector3 point = a * 0.5f + b * 0.2f + c * 0.3f;
            Assert.True(tree.Raycast(point + new Vector3(0, 3, 0), s_down, 9, out TriangleHit hit));
            Assert.Equal(i, hit.Triangle);
            Near(new Vector3(0.2f, 0.3f, 3), new Vector3(hit.V, hit.W, hit.Distance));
            Assert.False(tree.Raycast(point - new Vector3(0, 3, 0), Vector3.UnitY, 9, out _), "from behind");
            // The middle of an edge belongs to two triangles inside the mesh, so which one is hit
            // is left open, but one must be.
            Assert.True(tree.Raycast((a + b) / 2 + new Vector3(0, 3, 0), s_down, 9, out _), "through a shared edge");
        }
    }

    /// <summary>The buttons of a round menu, a metre from the eyes: the middle of each is an edge.</summary>
    [Fact]
    public void No_ray_slips_between_small_triangles()
    {
        var random = new Random(5);
        int missed = 0;
        for (int i = 0; i < 20_000; i++)
        {
            Vector3 Somewhere(float reach) => new Vector3(random.NextSingle(), random.NextSingle(), random.NextSingle()) * reach - new Vector3(reach / 2);
            Vector3 a = new Vector3(0, 1.4f, 0.4f) + Somewhere(0.01f), b = a + Somewhere(0.01f), c = a + Somewhere(0.01f);
            // Completes a parallelogram whose diagonal from a to b is the edge that the two
            // triangles share.
            Vector3 d = a + b - c;
            // Front and back of a flat quad: one of the two is seen.
            var tree = new TriangleTree([a, b, c, d], [0, 1, 2, 1, 0, 3, 0, 2, 1, 1, 3, 0]);
            // Aims between 10 and 90 percent along that diagonal, away from its ends, where
            // missing both triangles by rounding is most likely.
            Vector3 eye = a + Somewhere(1), way = Vector3.Normalize(Vector3.Lerp(a, b, 0.1f + 0.8f * random.NextSingle()) - eye);
            // A ray almost within the plane is left out, since there is hardly any surface to hit.
            // Below 1e-3 is an angle of about 0.06 degrees.
            bool isEdgeOn = MathF.Abs(Vector3.Dot(way, Vector3.Normalize(Vector3.Cross(b - a, c - a)))) < 1e-3f;
            if (!isEdgeOn && !tree.Raycast(eye, way, 9, out _))
                missed++;
        }
        Assert.Equal(0, missed);
    }

    /// <summary>
    /// The tolerance is a distance, not one for each axis. A result that is not a number fails,
    /// because the comparison is then false.
    /// </summary>
    private static void Near(Vector3 expected, Vector3 actual, float tolerance = 1e-3f) =>
        Assert.True(Vector3.Distance(expected, actual) <= tolerance, $"{actual} instead of {expected}");
}
