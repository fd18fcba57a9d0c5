namespace Platform.Models.Gltf;

/// <summary>Where the numbers of an unpacked shape go. Lists that its model doesn't have are empty.</summary>
internal readonly ref struct ShapeRoom(Span<Vector3> places, Span<Vector3> normals, Span<Vector2> points, Span<Vector4> colours, Span<int> corners)
{
    internal Span<Vector3> Places { get; } = places;
    internal Span<Vector3> Normals { get; } = normals;
    internal Span<Vector2> Points { get; } = points;
    internal Span<Vector4> Colours { get; } = colours;
    internal Span<int> Corners { get; } = corners;
}
