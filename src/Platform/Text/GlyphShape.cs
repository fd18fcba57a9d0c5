namespace Platform.Text;

internal enum GlyphDetail
{
    /// <summary>Few triangles: clean at the size of interface text.</summary>
    Coarse,
    Fine,

    /// <summary>The filled outline grown a little, to lie behind a letter.</summary>
    Plate,
}

/// <summary>One letter ready to be copied into a mesh: its flat face and its walls. Lengths in em, y up.</summary>
internal sealed class GlyphShape
{
    internal static readonly GlyphShape s_empty = new();

    internal Vector2[] FacePoints { get; init; } = [];

    /// <summary>Triangle corners, clockwise seen from the front.</summary>
    internal int[] FaceIndices { get; init; } = [];

    internal Vector2[] WallPoints { get; init; } = [];
    internal Vector2[] WallNormals { get; init; } = [];

    /// <summary>Pairs of wall points; the outside lies at the right of the way from the first to the second.</summary>
    internal int[] WallEdges { get; init; } = [];

    internal Vector2 Min { get; init; }
    internal Vector2 Max { get; init; }
    internal bool IsEmpty => FacePoints.Length == 0;
}
