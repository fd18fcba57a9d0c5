using System.Globalization;
using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.VoxelEngine;
using Brelun.Xr;
using Platform.Maths;

namespace Brelun.Tests.Physics;

/// <summary>Figures thrown at each other come apart, and to rest. More of them: <c>THROWS=5000 ./test --filter-class '*FigureThrowTests'</c></summary>
public sealed class FigureThrowTests(ITestOutputHelper log) : RoomTest
{
    private const int k_together = 8;
    private const float k_time = 20;

    [Fact]
    public void Thrown_figures_part_and_come_to_rest()
    {
        int rounds = int.Parse(Environment.GetEnvironmentVariable("THROWS") ?? "40", CultureInfo.InvariantCulture) / k_together;
        World world = Start();
        var restless = new List<string>();
        for (int seed = 0; seed < rounds; seed++)
        {
            var random = new Random(seed);
            PhysicsComponent[] figures = In(world, () => Enumerable.Range(0, k_together).Select(_ => Make(random)).ToArray());
            Run(0.5f);
            In(world, () => Array.ForEach(figures, figure => Throw(figure, random)));
            for (int second = 0; second < k_time && !Array.TrueForAll(figures, figure => figure.IsSleeping()); second++)
                Run(1);
            foreach (PhysicsComponent figure in figures.Where(figure => !figure.IsSleeping()))
                restless.Add($"{seed} {figure.Transform.Position} {figure.GetVelocity().Length():0.000} {figure.GetAngularVelocity().Length():0.00}");
            In(world, () => Array.ForEach(figures, figure => figure.SceneObject.Destroy()));
            Run(0.1f);
        }
        foreach (string line in restless)
            log.WriteLine(line);
        Assert.Empty(restless);
    }

    private static PhysicsComponent Make(Random random)
    {
        VoxelFigure[] kinds = [Figures.Owl, Figures.Robot, Figures.Snail, Figures.Dog, Figures.Whale];
        VoxelVolumeController figure = kinds[random.Next(kinds.Length)].Spawn(new Vector3(Any(random, 0.5f), 2, Any(random, 0.5f)), 0);
        figure.Get<Interactible>()!.LocalScaleTo(0.5f + random.NextSingle() * 1.5f);
        return figure.Get<PhysicsComponent>()!;
    }

    private static void Throw(PhysicsComponent figure, Random random)
    {
        Vector3 place = HomeRoom.TableTop + new Vector3(Any(random, 0.5f), 0.15f + random.NextSingle() * 0.4f, Any(random, 0.25f));
        figure.Transform.SetPose(place, Rotation.FromEuler(0, random.NextSingle() * 360, 0));
        figure.GetRigidBody().Velocity = new Vector3(Any(random, 3), Any(random, 1), Any(random, 3));
    }

    private static float Any(Random random, float most) => (random.NextSingle() * 2 - 1) * most;
}
