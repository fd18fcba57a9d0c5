using Platform.Physics;

namespace Brelun.House;

/// <summary>Flowers hide what is small, and nothing else does on the grass.</summary>
internal static partial class Meadow
{
    private static readonly Lazy<TriangleTree[]> s_blossoms = new(() => [.. Flowers.Select(static patch => new TriangleTree(patch))]);

    /// <summary>The nearest place to one side at which no flowers stand before a thing.</summary>
    /// <param name="box">Around it, seen from its foot.</param>
    internal static Vector3 BesideFlowers(Vector3 foot, Bounds box, Vector3 eye)
    {
        const float step = 0.04f;
        const int farthest = 20;
        Vector3 aside = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, foot - eye)) * step;
        return Enumerable.Range(0, 2 * farthest).Select(i => foot + aside * (i % 2 == 0 ? i / 2 : -(i + 1) / 2))
            .FirstOrDefault(place => !Enumerable.Range(0, 8).Any(i => AreFlowersBefore(place + box.Corner(i), eye)), foot);
    }

    private static bool AreFlowersBefore(Vector3 point, Vector3 eye) =>
        s_blossoms.Value.Any(patch => patch.Raycast(eye, point - eye, 1, out _) || patch.Raycast(point, eye - point, 1, out _));
}
