using Brelun.Manipulation;
using Brelun.Placing;
using Brelun.Startup;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.Manipulation;

/// <summary>A thing with the placement of another one stands beside that, at once and for good.</summary>
public sealed class PastedPlacementTests : HandTest
{
    private const int k_horse = 0, k_car = 2, k_house = 4, k_robot = 5, k_owl = 6;

    private readonly World m_world;

    public PastedPlacementTests()
    {
        m_world = StartWithThings();
        Drive(m_world, "clear");
        In(m_world, () => TableScene.Build(StageOf(m_world)).Count());
        Drive(m_world, "head 0 1.6 0 0 20\nwait 3");
    }

    private Interactible[] Things => [.. StageOf(m_world).GetChildren().Select(child => child.Get<Interactible>()).OfType<Interactible>()];

    /// <summary>Some have their origin in their middle, others at their feet.</summary>
    [Theory]
    [InlineData(k_horse, k_owl)]
    [InlineData(k_horse, k_house)]
    [InlineData(k_car, k_robot)]
    [InlineData(k_robot, k_house)]
    [InlineData(k_owl, k_horse)]
    public void It_comes_to_the_nearest_free_place_and_stays_there(int copied, int pasted)
    {
        Interactible[] things = Things;
        Interactible thing = things[pasted];
        Vector3[] before = Array.ConvertAll(things, static thing => thing.Transform.Position);
        Press("Copy", things[copied]);
        TransformWindow window = OpenPlacement(m_world, thing);
        Run(0.2f);
        Click(m_world, window, "Paste");
        Run(0.2f);
        Vector3 place = thing.Transform.Position, apart = BoxOf(thing).Center - BoxOf(things[copied]).Center;
        Assert.InRange(BoxOf(thing).Min.Y - HomeRoom.TableTop.Y, -0.001f, 0.01f);
        Assert.InRange((apart with { Y = 0 }).Length(), 0.1f, 0.3f);
        Assert.False(In(m_world, () => SightLine.TouchesOthers(thing.SceneObject)));
        In(m_world, window.StopTransforming);
        Run(3);
        before[pasted] = place;
        Assert.All(things.Zip(before), pair => Assert.True(Vector3.Distance(pair.First.Transform.Position, pair.Second) < 0.01f,
            $"{pair.First.SceneObject.Name} went from {pair.Second} to {pair.First.Transform.Position}"));
    }

    [Theory]
    [InlineData(k_robot, k_car)]
    [InlineData(k_horse, k_owl)]
    public void Pasted_twice_it_goes_back_at_once(int copied, int pasted)
    {
        Interactible[] things = Things;
        Vector3 before = things[pasted].Transform.Position;
        Press("Copy", things[copied]);
        Press("Paste", things[pasted]);
        Press("Paste", things[pasted]);
        In(m_world, m_world.Service<RemovedThings>().BringBackLatest);
        Run(3);
        Assert.Equal(0, Vector3.Distance(before, things[pasted].Transform.Position), 0.01f);
    }

    private void Press(string button, Interactible thing)
    {
        TransformWindow window = OpenPlacement(m_world, thing);
        Run(0.2f);
        Click(m_world, window, button);
        In(m_world, window.StopTransforming);
        Run(1.5f);
    }

    private Bounds BoxOf(Interactible thing) => In(m_world, () => thing.SceneObject.ColliderWorldBounds(static part => !part.IsTrigger)!.Value);
}
