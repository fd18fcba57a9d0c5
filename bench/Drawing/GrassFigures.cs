using Bench.Busy;
using Brelun.House;

namespace Bench.Drawing;

/// <summary>Grass and pebbles around a toy that drives round the table: what each frame costs in which it comes 10 cm farther.</summary>
internal static class GrassFigures
{
    internal static void Measure()
    {
        var field = new DetailField();
        var figures = new Figures();
        long bytes = GC.GetAllocatedBytesForCurrentThread();
        const int steps = 400;
        for (int i = 0; i < steps; i++)
        {
            (float sine, float cosine) = MathF.SinCos(i * 0.1f / 3);
            Vector3 place = HomeRoom.TableTop with { Y = 0.05f } + new Vector3(sine, 0, cosine) * 3;
            figures.Add(() => field.Show(place, 2.6f));
        }
        Console.WriteLine($"| grass around a toy that came 10 cm farther | {figures}; {(GC.GetAllocatedBytesForCurrentThread() - bytes) / steps / 1024} KB allocated |");
    }
}
