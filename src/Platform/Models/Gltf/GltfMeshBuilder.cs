/*
 * Puts the vertices of all parts one behind the other in a single mesh and keeps the triangles of
 * each part as a submesh. Every list goes through the generic Join in the same order of parts, so
 * one index means the same vertex in all of them. Corners are then moved up by the number of
 * vertices that lie before their part.
 */
namespace Platform.Models.Gltf;

/// <summary>Joins the parts of a mesh, which then share one list of vertices.</summary>
internal static class GltfMeshBuilder
{
    /// <summary>
    /// Needs at least one part, since Max throws on an empty list.
    /// </summary>
    internal static Mesh Join(string name, GltfPart[] parts, Matrix4x4[] bindPoses)
    {
        // The last argument of each Join is for parts that lack a list which another part has.
        var mesh = new Mesh(name)
        {
            Vertices = Join(parts, part => part.Vertices, default),
            Normals = Join(parts, part => part.Normals, Vector3.UnitY),
            TexturePoints = Join(parts, part => part.TexturePoints, new Vector2(0.5f)),
            SecondTexturePoints = Join(parts, part => part.SecondPoints, default),
            Colours = Join(parts, part => part.Colours, Colour32.White),
            Bones = bindPoses.Length > 0 ? Join(parts, part => WithBonesUpTo(part.Bones, bindPoses.Length), BoneWeights.Single(0)) : [],
            BindPoses = bindPoses,
            SubMeshes = new int[parts.Length][],
            MorphTargets = [.. Enumerable.Range(0, parts.Max(part => part.Morphs.Length)).Select(i => JoinMorphs(parts, i))],
        };
        int first = 0;
        for (int i = 0; i < parts.Length; first += parts[i++].Vertices.Length)
        {
            // If the first part has 100 vertices, corner 7 of the second becomes 107. At offset 0
            // the part's own array is used without a copy.
            int offset = first;
            mesh.SubMeshes[i] = offset == 0 ? parts[i].Corners : Array.ConvertAll(parts[i].Corners, corner => corner + offset);
        }
        // Measured here and not in the frame that shows it.
        _ = mesh.Bounds;
        _ = mesh.BoneBounds;
        return mesh;
    }

    /// <summary>
    /// Parts with fewer morphs give an empty list here, which Join fills with zeros.
    /// </summary>
    private static MorphTarget JoinMorphs(GltfPart[] parts, int index) => new(
        Join(parts, part => index < part.Morphs.Length ? part.Morphs[index].Vertices : [], default),
        Join(parts, part => index < part.Morphs.Length ? part.Morphs[index].Normals : [], default));

    /// <summary>Joins one list of all parts. It is empty when all of them are; otherwise parts without any get the given value.</summary>
    private static T[] Join<T>(GltfPart[] parts, Func<GltfPart, T[]> listOf, T missing)
    {
        // A single part hands over its own array, even an empty one.
        if (parts.Length == 1)
            return listOf(parts[0]);
        T[][] lists = Array.ConvertAll(parts, part => listOf(part));
        if (lists.All(list => list.Length == 0))
            return [];
        // Sized by vertices, so a list that isn't empty must hold one entry for each vertex of its
        // part.
        var result = new T[parts.Sum(part => part.Vertices.Length)];
        int at = 0;
        for (int i = 0; i < parts.Length; at += parts[i++].Vertices.Length)
            if (lists[i].Length > 0)
                lists[i].CopyTo(result, at);
            else
                result.AsSpan(at, parts[i].Vertices.Length).Fill(missing);
        return result;
    }

    /// <summary>
    /// One bone number outside the bind poses moves the whole vertex to bone 0. This changes the
    /// part's own array.
    /// </summary>
    private static BoneWeights[] WithBonesUpTo(BoneWeights[] bones, int count)
    {
        foreach (ref BoneWeights b in bones.AsSpan())
            if (Math.Max(Math.Max(b.Bone0, b.Bone1), Math.Max(b.Bone2, b.Bone3)) >= count)
                b = BoneWeights.Single(0);
        return bones;
    }
}
