/*
 * Tests whether a flat rectangle covers a box completely as seen from one eye point. The
 * constructor builds five planes, four through the eye and the rectangle's edges and one in the
 * rectangle itself, and Hides needs the box wholly inside them all.
 */
namespace Desktop.Graphics;

/// <summary>All that an <see cref="Occluder"/> hides from the eye: its sides point inwards.</summary>
internal readonly struct HiddenSpace
{
    private readonly Sides m_sides;

    internal HiddenSpace(Occluder occluder, Vector3 eye)
    {
        Matrix4x4 toWorld = occluder.Transform.ToWorld;
        Vector3 middle = toWorld.Translation;
        Vector3 x = Vector3.TransformNormal(new Vector3(occluder.Size.X / 2, 0, 0), toWorld);
        Vector3 z = Vector3.TransformNormal(new Vector3(0, 0, occluder.Size.Y / 2), toWorld);
        ReadOnlySpan<Vector3> corners = [middle - x - z, middle + x - z, middle + x + z, middle - x + z];
        for (int i = 0; i < 4; i++)
            m_sides[i] = Through(eye, Vector3.Cross(corners[i] - eye, corners[(i + 1) % 4] - eye), middle);
        // Negated, so that the positive side lies behind the rectangle, away from the eye.
        m_sides[4] = -Through(middle, Vector3.Cross(x, z), eye);
    }

    internal bool Hides(Bounds box)
    {
        foreach (Vector4 side in m_sides)
        {
            var normal = new Vector3(side.X, side.Y, side.Z);
            // The box's nearest corner decides: centre distance less the extents' reach along the
            // normal. Normals needn't have unit length, since only the sign counts.
            if (Vector3.Dot(normal, box.Center) - Vector3.Dot(Vector3.Abs(normal), box.Extents) + side.W <= 0)
                return false;
        }
        return true;
    }

    /// <summary>A plane through a point, its positive side where another point lies.</summary>
    private static Vector4 Through(Vector3 point, Vector3 normal, Vector3 inside)
    {
        // An eye in the rectangle's plane gives 0, hence an all-zero plane, and Hides returns
        // false.
        float sign = MathF.Sign(Vector3.Dot(normal, inside - point));
        return new Vector4(normal, -Vector3.Dot(normal, point)) * sign;
    }

    [System.Runtime.CompilerServices.InlineArray(5)]
    private struct Sides
    {
        private Vector4 m_first;
    }
}
