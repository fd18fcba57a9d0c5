using Platform.Physics;

namespace Brelun.House;

/// <summary>Flowers hide what is small, and nothing else does on the grass.</summary>
internal static partial class Meadow
{
    /// <summary>The nearest place to one side at which no flowers stand before a thing.</summary>
    /// <param name="box">Around it, seen from its foot.</param>
    internal static Vector3 BesideFlowers(Vector3 foot, Bounds box, Vector3 eye, BakedMeshes baked)
    {
        const float step = 0.04f, inner = 0.4f;
        const int farthest = 20;
        Vector3 aside = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, foot - eye)) * step;
        Bounds body = box with { Extents = box.Extents * inner };
        return Enumerable.Range(0, 2 * farthest).Select(i => foot + aside * (i % 2 == 0 ? i / 2 : -(i + 1) / 2))
            .FirstOrDefault(place => !Enumerable.Range(0, 8).Any(i => AreBefore(place + box.Corner(i)) || AreBefore(place + body.Corner(i))), foot);

        // Only those patches are baked that somebody looks through.
        bool AreBefore(Vector3 point) => Flowers.Any(patch => patch.Bounds.Raycast(new Ray(eye, point - eye), out float way) && way < 1
            && baked.Triangles(patch).IsMet(eye, point - eye));
    }
}
