using Brelun.Core;
using Brelun.Sharing;

namespace Bench.Busy;

/// <summary>What the figures of busy scenes have in common.</summary>
internal static class BusyScene
{
    private const float k_cell = 0.35f;

    internal static void Run(this World world, int frames, float frame = 1 / 72f)
    {
        for (int i = 0; i < frames; i++)
            world.Step(frame);
    }

    /// <summary>Side by side on a wide floor. The stage has no walls then, which would push them.</summary>
    internal static void SpreadToys(World world, int toys)
    {
        GameManager.Instance.GetStage()!.SetBoundarySize(Vector3.Zero);
        HeapFigures.AddWall(world, new Vector3(0, -0.5f, 0), new Vector3(100, 1, 100));
        int side = (int)MathF.Ceiling(MathF.Sqrt(toys));
        for (int i = 0; i < toys; i++)
            ItemManager.Instance.Spawn((int)HeapFigures.Kinds[i % HeapFigures.Kinds.Length], ItemType.Toys,
                new Vector3(i % side + 5, 0.01f, i / side) * k_cell, Quaternion.Identity, 0);
    }

    internal static string Show(List<double> times) => $"best {times.Min():0.0} ms, median {times.Order().ElementAt(times.Count / 2):0.0}";
}
