namespace Brelun.Manipulation;

/// <summary>One face of a box, and how the box is turned when that face lies on a surface.</summary>
/// <param name="Outward">From the middle to the face.</param>
/// <param name="Up">Stays up, as far as the surface lets it.</param>
/// <param name="Offset">From looking out of the surface to lying on it.</param>
internal readonly record struct SnappingDirection(Vector3 Outward, Vector3 Up, Quaternion Offset)
{
    /// <summary>All directions, in the order in which they are tried.</summary>
    internal static readonly SnappingDirection[] s_all =
    [
        new(-Vector3.UnitY, -Vector3.UnitZ, Rotation.AngleAxis(90, Vector3.UnitX)),
        new(-Vector3.UnitX, Vector3.UnitY, Rotation.AngleAxis(90, -Vector3.UnitY)),
        new(-Vector3.UnitZ, Vector3.UnitY, Quaternion.Identity),
        new(Vector3.UnitX, Vector3.UnitY, Rotation.AngleAxis(90, Vector3.UnitY)),
        new(Vector3.UnitZ, Vector3.UnitY, Rotation.AngleAxis(180, Vector3.UnitY)),
        new(Vector3.UnitY, Vector3.UnitZ, Rotation.AngleAxis(90, -Vector3.UnitX)),
    ];

    /// <summary>The way from the middle of the face to the object's place, in its own frame.</summary>
    internal Vector3 FromFace(Bounds box) => -box.Center - Outward * box.Extents;

    internal float Depth(Bounds box) => (Vector3.Abs(Outward) * box.Extents).Length();
}
