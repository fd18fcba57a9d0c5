using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.Xr;
using Platform.Graphics;
using Platform.Maths;

namespace Brelun.Tests.Manipulation;

/// <summary>The corners around what is pointed at: a glance at them tells which thing that is, and how large.</summary>
public sealed class SelectionBoxTests : RoomTest
{
    private readonly World m_world;

    public SelectionBoxTests() => m_world = Start();

    [Theory]
    [InlineData(ToysItems.Horse, 1, 1.2f)]
    [InlineData(ToysItems.Biplane, 1, 1.2f)]
    [InlineData(ToysItems.Glider, 0.5f, 3)]
    [InlineData(ToysItems.SoccerBall, 1, 0.8f)]
    public void They_stand_right_around_what_is_seen_however_it_is_turned(ToysItems toy, float scale, float distance)
    {
        // Nearly twice the gap beside the thing, and what a turned thing may stand out between two known points.
        const float mostGap = 0.015f, mostCut = 0.002f;
        Interactible thing = Show(toy, new Vector3(0.3f, 0.9f, distance));
        In(m_world, () => thing.Transform.LocalScale *= scale);
        for (int turn = 0; turn < 360; turn += 40)
        {
            In(m_world, () => thing.Transform.Rotation = Rotation.FromEuler(turn / 2, turn, 0));
            Step();
            (Vector2 least, Vector2 most) = SeenBounds(PartsOf(thing));
            (Vector2 frameLeast, Vector2 frameMost) = SeenBounds([Frame]);
            foreach (float gap in (float[])[least.X - frameLeast.X, least.Y - frameLeast.Y, frameMost.X - most.X, frameMost.Y - most.Y])
                Assert.InRange(gap, -mostCut, mostGap);
        }
    }

    [Fact]
    public void While_nothing_moves_they_cost_next_to_nothing()
    {
        _ = new Desk(m_world);
        In(m_world, () =>
        {
            SceneObject thing = m_world.CreateObject("Thing");
            thing.Transform.Position = new Vector3(0.3f, 1, 1.2f);
            thing.Add<MeshRenderer>(renderer => renderer.Mesh = Primitives.Sphere);
            Beacon.GetOrCreateBeacon(thing, nameof(Layers.Interactible)).Highlight();
        });
        Run(3);
        int version = Frame.Mesh!.Version;
        Assert.Equal(0, Garbage.Of(() => Step(30)));
        Assert.Equal(version, Frame.Mesh.Version);
    }

    private MeshRenderer Frame => m_world.FindAll<MeshRenderer>().Single(renderer => renderer.SceneObject.Name == "Selection box");

    private Interactible Show(ToysItems toy, Vector3 place)
    {
        Interactible thing = SpawnToy<Interactible>(m_world, toy, place);
        Step(2);
        In(m_world, () =>
        {
            thing.Get<PhysicsComponent>()!.SetIsFrozen(true);
            thing.GetBeacon()!.Highlight();
        });
        return thing;
    }

    private static IEnumerable<MeshRenderer> PartsOf(Interactible thing) =>
        thing.SceneObject.GetAllBelow<MeshRenderer>().Where(part => part is { IsEnabled: true, IsBacking: false, Mesh: not null });

    /// <summary>Where the eye sees them, a metre before it.</summary>
    private (Vector2 Least, Vector2 Most) SeenBounds(IEnumerable<MeshRenderer> parts)
    {
        Pose eye = In(m_world, () => GameCamera.Head);
        Vector2[] places = [.. from part in parts
                               from vertex in part.Mesh!.Vertices
                               let seen = eye.Rotation.Inverse().Rotate(part.Transform.ToWorldPoint(vertex) - eye.Position)
                               select new Vector2(seen.X, seen.Y) / seen.Z];
        return (places.Aggregate(Vector2.Min), places.Aggregate(Vector2.Max));
    }
}
