namespace Brelun.Xr;

/// <summary>A part of the built-in room that a device finds in one go: the faces of solid boxes that the room shows.</summary>
/// <param name="boxes">In the frame of their object, as <paramref name="within"/>, which cuts off what lies outside.</param>
internal sealed class ScannedPiece(Transform place, Bounds[] boxes, Bounds within)
{
    /// <summary>Metres that the mesh lies below the surfaces that things touch, so that nothing rests on what was scanned.</summary>
    private const float k_depth = 0.005f;

    private const float k_before = 0.01f;

    private readonly Bounds m_box = boxes.Aggregate((all, box) => all.With(box));

    internal Matrix4x4 Place => place.ToWorld;

    internal bool IsNear(Bounds volume) =>
        volume.Intersects(Bounds.FromMinMax(Vector3.Max(m_box.Min, within.Min), Vector3.Min(m_box.Max, within.Max)).Transformed(Place));

    /// <summary>Gives a mesh the piece's surfaces, in squares.</summary>
    /// <param name="cell">The length of its squares, in metres.</param>
    [AnyThread]
    internal void Fill(Mesh target, float cell, in Matrix4x4 toWorld)
    {
        var builder = new MeshBuilder();
        foreach (Bounds box in boxes)
            for (int axis = 0; axis < 3; axis++)
            {
                AddFace(builder, box, axis, 1, cell);
                AddFace(builder, box, axis, -1, cell);
            }
        builder.Transform(toWorld);
        Mesh mesh = builder.ToMesh();
        (target.Normals, target.TexturePoints, target.SubMeshes, target.Vertices) = (mesh.Normals, mesh.TexturePoints, mesh.SubMeshes, mesh.Vertices);
    }

    private void AddFace(MeshBuilder builder, Bounds box, int axis, int side, float cell)
    {
        Vector3 min = Vector3.Max(box.Min, within.Min), max = Vector3.Min(box.Max, within.Max), normal = Axes.Along(axis, side);
        float face = side > 0 ? box.Max[axis] : box.Min[axis];
        (min, max) = (min.With(axis, face), max.With(axis, face));
        // It faces the cross product of its sides.
        (int up, int way) = side > 0 ? ((axis + 1) % 3, (axis + 2) % 3) : ((axis + 2) % 3, (axis + 1) % 3);
        Vector3 size = max - min;
        if (size[up] <= 0 || size[way] <= 0)
            return;
        int rows = Math.Max(1, (int)MathF.Round(size[up] / cell)), columns = Math.Max(1, (int)MathF.Round(size[way] / cell)), first = builder.VertexCount;
        for (int row = 0; row <= rows; row++)
            for (int column = 0; column <= columns; column++)
                builder.AddVertex(At(row, column) - normal * k_depth, normal, new Vector2(column, row));
        for (int row = 0; row < rows; row++)
            for (int column = 0; column < columns; column++)
            {
                int at = first + row * (columns + 1) + column, above = at + columns + 1;
                if (IsOpen(At(row + 0.5f, column + 0.5f) + normal * k_before))
                    builder.AddQuad(at, above, above + 1, at + 1);
            }

        Vector3 At(float row, float column) => min + Axes.Along(up, size[up] * row / rows) + Axes.Along(way, size[way] * column / columns);
    }

    private bool IsOpen(Vector3 point) => within.Contains(point) && !Array.Exists(boxes, box => box.Contains(point));
}
