/*
 * Tests boxes against the six planes taken from a matrix to clip space; a box near an edge may
 * pass though it lies outside.
 */
namespace Desktop.Graphics;

/// <summary>The six sides of what a camera or the sun sees, pointing inwards.</summary>
internal readonly struct Frustum(in Matrix4x4 m)
{
    private readonly Vector4 m_left = Side(m, 1, 0);
    private readonly Vector4 m_right = Side(m, -1, 0);
    private readonly Vector4 m_bottom = Side(m, 1, 1);
    private readonly Vector4 m_top = Side(m, -1, 1);
    private readonly Vector4 m_near = Side(m, 1, 2);
    private readonly Vector4 m_far = Side(m, -1, 2);

    internal bool Sees(Bounds box) =>
        IsInside(m_left, box) && IsInside(m_right, box) && IsInside(m_bottom, box) && IsInside(m_top, box) && IsInside(m_near, box) && IsInside(m_far, box);

    private static bool IsInside(Vector4 side, Bounds box)
    {
        var normal = new Vector3(side.X, side.Y, side.Z);
        // Measures the corner farthest inwards. For the side (1, 0, 0, 1), a box at x = -1.5
        // reaching 0.6 gives -1.5 + 0.6 + 1 = 0.1 and passes. Only the sign counts, so sides
        // needn't be normalised.
        return Vector3.Dot(normal, box.Center) + Vector3.Dot(Vector3.Abs(normal), box.Extents) + side.W >= 0;
    }

    /// <summary>
    /// Vectors are rows here, so clip coordinates come from columns: sign 1 with axis 0 gives w + x
    /// &gt;= 0, the left side.
    /// </summary>
    private static Vector4 Side(in Matrix4x4 m, float sign, int axis) => new(
        m.M14 + sign * m[0, axis],
        m.M24 + sign * m[1, axis],
        m.M34 + sign * m[2, axis],
        m.M44 + sign * m[3, axis]);
}
