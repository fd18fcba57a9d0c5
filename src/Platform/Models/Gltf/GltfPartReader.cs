/*
 * Turns one primitive of a glTF mesh into a GltfPart, or into null when it draws nothing. Read
 * fetches places and indices first and hands points and lines to GltfStrokes; only triangles go on
 * from there. A Selection made from the corners then says which vertices of the file the part
 * keeps. Each further list is checked against the file's vertex count and cut down by that same
 * Selection, so that all stay in step. The arrays from GltfNumbers are kept there for later parts,
 * so nothing here writes into them.
 */
using SharpGLTF.Schema2;

namespace Platform.Models.Gltf;

internal sealed class GltfPartReader(GltfNumbers numbers, Allowance allowance, Func<MeshPrimitive, GltfSurface> surfaceOf)
{
    /// <summary>About what a vertex takes, all lists together.</summary>
    private const int k_bytesPerVertex = 48;

    /// <summary>Reads a part of a mesh. Null when there is nothing to see.</summary>
    internal GltfPart? Read(MeshPrimitive source)
    {
        if (source.GetVertexAccessor("POSITION") is not { } accessor)
            return null;
        Vector3[] vertices = numbers.Vectors(accessor);
        uint[]? indices = source.IndexAccessor is { } list ? numbers.Indices(list) : null;
        if (GltfStrokes.Are(source.DrawPrimitiveType))
            return GltfStrokes.Read(source.DrawPrimitiveType, indices, vertices, Find(source, "COLOR_0", numbers.Colours, vertices.Length), surfaceOf(source).Material);
        int[] corners = GltfCorners.Triangles(source.DrawPrimitiveType, indices, vertices.Length);
        // Selection.Around needs at least one corner: with none, its first vertex would lie behind
        // its last.
        if (corners.Length == 0)
            return null;
        Vector3[] normals = Find(source, "NORMAL", numbers.Vectors, vertices.Length);
        // Without normals in the file, triangles are shown flat and can't share vertices: six
        // corners on four vertices then come to six vertices.
        Selection used = normals.Length > 0 ? Selection.Around(corners, vertices.Length) : Selection.EachCorner(corners);
        allowance.Take(used.Count, k_bytesPerVertex);

        GltfSurface surface = surfaceOf(source);
        // From here on this holds the selected vertices only. The lists below still have the
        // file's numbering, which is why they are measured against accessor.Count.
        vertices = used.Of(vertices);
        return new GltfPart
        {
            Material = surface.Material,
            Vertices = vertices,
            Corners = used.Corners,
            Normals = normals.Length > 0 ? used.Of(normals) : FlatNormals(vertices),
            TexturePoints = Placed(used.Of(Find(source, $"TEXCOORD_{surface.FirstPoints}", numbers.Points, accessor.Count)), surface.Placement),
            SecondPoints = surface.SecondPoints < 0 ? [] : used.Of(Find(source, $"TEXCOORD_{surface.SecondPoints}", numbers.Points, accessor.Count)),
            Colours = Array.ConvertAll(used.Of(Find(source, "COLOR_0", numbers.Colours, accessor.Count)), colour => Colour.FromLight(colour).ToBytes()),
            Bones = used.Of(ReadBones(source, accessor.Count)),
            Morphs = [.. Enumerable.Range(0, source.MorphTargetsCount).Select(i => ReadMorph(source.GetMorphTargetAccessors(i), used, accessor.Count))],
        };
    }

    /// <summary>A list of numbers by its name; empty when it is missing or has fewer than there are vertices.</summary>
    private static T[] Find<T>(MeshPrimitive source, string name, Func<Accessor, T[]> read, int count) =>
        source.GetVertexAccessor(name) is { } accessor && read(accessor) is { } values && values.Length >= count ? values : [];

    private MorphTarget ReadMorph(IReadOnlyDictionary<string, Accessor> source, Selection used, int count)
    {
        allowance.Take(used.Count, k_bytesPerVertex / 2);
        Vector3[] vertices = Read("POSITION"), normals = Read("NORMAL");
        // A shape that changes normals alone still gets a zero for each vertex. Missing normals
        // stay empty, and GltfPart.Mix then leaves the old ones as they are.
        return new MorphTarget(vertices.Length > 0 ? vertices : new Vector3[used.Count], normals);

        Vector3[] Read(string name) =>
            source.TryGetValue(name, out Accessor? accessor) && numbers.Vectors(accessor) is { } values && values.Length >= count ? used.Of(values) : [];
    }

    /// <summary>
    /// The result follows the file's numbering, so the caller still has to select from it. It is
    /// empty unless both bones and shares are there.
    /// </summary>
    private BoneWeights[] ReadBones(MeshPrimitive source, int count)
    {
        Vector4[] bones = Find(source, "JOINTS_0", numbers.Quads, count), shares = Find(source, "WEIGHTS_0", numbers.Quads, count);
        if (bones.Length == 0 || shares.Length == 0)
            return [];
        Vector4[] moreBones = Find(source, "JOINTS_1", numbers.Quads, count), moreShares = Find(source, "WEIGHTS_1", numbers.Quads, count);
        bool hasMore = moreBones.Length > 0 && moreShares.Length > 0;
        var result = new BoneWeights[count];
        Span<(float Share, float Bone)> all = stackalloc (float, float)[8];
        for (int i = 0; i < count; i++)
        {
            for (int j = 0; j < 4; j++)
            {
                all[j] = (shares[i][j], bones[i][j]);
                // Strongest sorts this span in place, so the upper half must be cleared for each
                // vertex, or shares of the one before would remain.
                all[j + 4] = hasMore ? (moreShares[i][j], moreBones[i][j]) : default;
            }
            result[i] = Strongest(all);
        }
        return result;
    }

    /// <summary>The four bones with the largest shares: they are enough for any eye.</summary>
    private static BoneWeights Strongest(Span<(float Share, float Bone)> all)
    {
        all.Sort(static (a, b) => b.Share.CompareTo(a.Share));
        float sum = all[0].Share + all[1].Share + all[2].Share + all[3].Share;
        // Written this way round so that a sum that is not a number ends here too.
        if (!(sum > 0))
            return BoneWeights.Single((ushort)all[0].Bone);
        // The first bone gets what rounding leaves of 255: shares of 2, 1, 1 and 0 give 64, 64 and
        // 0 here, and 127 for the first.
        byte second = Part(all[1].Share / sum), third = Part(all[2].Share / sum), fourth = Part(all[3].Share / sum);
        return new BoneWeights(
            (ushort)all[0].Bone, (ushort)all[1].Bone, (ushort)all[2].Bone, (ushort)all[3].Bone,
            (byte)(255 - second - third - fourth), second, third, fourth);

        static byte Part(float share) => (byte)(Scalar.Clamp01(share) * 255 + 0.5f);
    }

    private static Vector2[] Placed(Vector2[] points, Matrix3x2 placement) =>
        placement.IsIdentity ? points : Array.ConvertAll(points, point => Vector2.Transform(point, placement));

    /// <summary>
    /// Needs three vertices in a row for each triangle, as Selection.EachCorner lays them out. A
    /// triangle without area gets normals of zero.
    /// </summary>
    private static Vector3[] FlatNormals(Vector3[] corners)
    {
        var normals = new Vector3[corners.Length];
        for (int i = 0; i + 2 < corners.Length; i += 3)
            normals.AsSpan(i, 3).Fill(Vector3.Cross(corners[i + 1] - corners[i], corners[i + 2] - corners[i]).NormalisedOrZero());
        return normals;
    }

    /// <summary>The vertices of a file that a part takes. Many files keep all their meshes in one long list.</summary>
    private readonly struct Selection
    {
        private readonly int m_first;
        /// <summary>
        /// Null when the selection is one unbroken run from m_first; otherwise the file's vertex
        /// for each selected one.
        /// </summary>
        private readonly int[]? m_picked;

        private Selection(int first, int count, int[] corners, int[]? picked) => (m_first, Count, Corners, m_picked) = (first, count, corners, picked);

        internal int Count { get; }

        /// <summary>Triangle corners, by their number within the selection.</summary>
        internal int[] Corners { get; }

        /// <summary>Takes all from the first to the last vertex that is used.</summary>
        internal static Selection Around(int[] corners, int vertexCount)
        {
            (int first, int last) = (vertexCount, 0);
            foreach (int corner in corners)
                (first, last) = (Math.Min(first, corner), Math.Max(last, corner));
            // Corners 7, 5 and 9 give a first of 5 and a count of 5, and become 2, 0 and 4.
            // Vertices 6 and 8 come along unused.
            return new Selection(first, last - first + 1, first == 0 ? corners : Array.ConvertAll(corners, corner => corner - first), null);
        }

        /// <summary>A vertex for each corner, so that each triangle may have its own normal.</summary>
        internal static Selection EachCorner(int[] corners) => new(0, corners.Length, [.. Enumerable.Range(0, corners.Length)], corners);

        internal T[] Of<T>(T[] values)
        {
            // A missing list stays empty. One that is taken whole is handed on without a copy, so
            // it may be the very array that GltfNumbers keeps.
            if (values.Length == 0 || m_picked is null && m_first == 0 && Count == values.Length)
                return values;
            return m_picked is null ? values[m_first..(m_first + Count)] : Array.ConvertAll(m_picked, i => values[i]);
        }
    }
}
