namespace Brelun.VoxelEditor;

/// <summary>Lays a brush along a model's axes when it is turned nearly so.</summary>
internal static class BrushSnap
{
    /// <summary>Cosine of 22 degrees.</summary>
    private const float k_limit = 0.92718387f;

    private static readonly (Vector3 Align, Vector3 Perpendicular)[] s_axes =
        [(Vector3.UnitY, Vector3.UnitX), (Vector3.UnitZ, Vector3.UnitY), (Vector3.UnitX, Vector3.UnitZ)];

    internal static Quaternion ToModel(Quaternion model, Quaternion brush)
    {
        foreach ((Vector3 align, Vector3 perpendicular) in s_axes)
            if (Snap(model, brush, align, perpendicular, out Quaternion snapped))
                return snapped;
        return brush;
    }

    /// <summary>The nearest rotation by quarters.</summary>
    internal static Quaternion ToQuarters(Quaternion rotation)
    {
        Vector3 forward = MainAxis(rotation.Rotate(Vector3.UnitZ)), up = rotation.Rotate(Vector3.UnitY);
        return Rotation.LookRotation(forward, MainAxis(up - forward * Vector3.Dot(up, forward)));
    }

    /// <summary>The axis that is nearest to a direction.</summary>
    internal static Vector3 MainAxis(Vector3 direction)
    {
        int axis = direction.LongestAxis();
        return Axes.Along(axis, direction[axis] < 0 ? -1 : 1);
    }

    /// <summary>Aligns the brush's up with one axis of the model if it is near it, and then its forward with another.</summary>
    internal static bool Snap(Quaternion model, Quaternion brush, Vector3 align, Vector3 perpendicular, out Quaternion rotation)
    {
        rotation = Quaternion.Identity;
        Vector3 up = brush.Rotate(Vector3.UnitY), forward = brush.Rotate(Vector3.UnitZ), axis = model.Rotate(align);
        float dot = Vector3.Dot(axis, up);
        if (MathF.Abs(dot) <= k_limit)
            return false;
        up = axis * MathF.Sign(dot);
        foreach (Vector3 side in (ReadOnlySpan<Vector3>)[model.Rotate(perpendicular), model.Rotate(Vector3.Cross(perpendicular, align))])
            if (Vector3.Dot(side, forward) is var along && MathF.Abs(along) > k_limit)
            {
                forward = side * MathF.Sign(along);
                break;
            }
        rotation = Rotation.LookRotation(forward, up);
        return true;
    }
}
