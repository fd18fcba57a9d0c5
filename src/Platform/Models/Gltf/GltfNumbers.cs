using SharpGLTF.Schema2;

namespace Platform.Models.Gltf;

/// <summary>Reads the number lists of a model, each once however often it is used.</summary>
internal sealed class GltfNumbers(Allowance allowance)
{
    /// <summary>Farthest place of a model: beyond it nothing can be measured any more.</summary>
    private const float k_farthestPlace = 1e12f;

    private readonly Dictionary<(int Accessor, Type Type), Array> m_read = [];

    /// <summary>Places and directions, with x turned round: glTF's x points to the left. What is nowhere comes to 0.</summary>
    internal Vector3[] Vectors(Accessor accessor) =>
        Read<Vector3>(accessor, () => accessor.AsVector3Array(), 12, static v => IsPlace(v) ? new Vector3(-v.X, v.Y, v.Z) : default);

    internal Vector2[] Points(Accessor accessor) => Read<Vector2>(accessor, () => accessor.AsVector2Array(), 8);

    internal Vector4[] Quads(Accessor accessor) => Read<Vector4>(accessor, () => accessor.AsVector4Array(), 16);

    internal Vector4[] Colours(Accessor accessor) => Read<Vector4>(accessor, () => accessor.AsColorArray(1), 16);

    internal Matrix4x4[] Matrices(Accessor accessor) => Read<Matrix4x4>(accessor, () => accessor.AsMatrix4x4Array(), 64, Mirrored);

    internal uint[] Indices(Accessor accessor) => Read<uint>(accessor, () => accessor.AsIndicesArray(), 4);

    private static bool IsPlace(Vector3 v) => MathF.Abs(v.X) < k_farthestPlace && MathF.Abs(v.Y) < k_farthestPlace && MathF.Abs(v.Z) < k_farthestPlace;

    private static Matrix4x4 Mirrored(Matrix4x4 m)
    {
        (m.M12, m.M13, m.M14, m.M21, m.M31, m.M41) = (-m.M12, -m.M13, -m.M14, -m.M21, -m.M31, -m.M41);
        return m;
    }

    private T[] Read<T>(Accessor accessor, Func<IReadOnlyList<T>> open, int size, Func<T, T>? convert = null)
    {
        if (m_read.TryGetValue((accessor.LogicalIndex, typeof(T)), out Array? known))
            return (T[])known;
        IReadOnlyList<T> source = open();
        // It may hold fewer than it promises, and never more.
        int count = Math.Min(source.Count, accessor.Count);
        allowance.Take(count, size);
        var result = new T[count];
        for (int i = 0; i < count; i++)
            result[i] = convert is null ? source[i] : convert(source[i]);
        m_read[(accessor.LogicalIndex, typeof(T))] = result;
        return result;
    }
}
