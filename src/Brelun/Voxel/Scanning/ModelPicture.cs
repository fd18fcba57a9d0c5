using System.Runtime.InteropServices;
using Platform.Models;
using Platform.Models.Gltf;
using Platform.Storage;

namespace Brelun.VoxelEngine;

/// <summary>A small picture of a model, made from its file without a graphics device.</summary>
[AnyThread]
internal static class ModelPicture
{
    /// <summary>Points for each one of the picture, along a side.</summary>
    private const int k_finer = 2;

    /// <summary>Part of the picture that the model fills.</summary>
    private const float k_share = 0.86f;

    private const float k_shade = 0.65f, k_leastAlpha = 0.4f;

    /// <summary>Its front is seen, and a little of its side and top.</summary>
    private static readonly Quaternion s_toEye = Rotation.LookRotation(new Vector3(0.45f, -0.4f, -1)).Inverse();

    /// <summary>Direction of the light: it comes from above, the left and the eye.</summary>
    private static readonly Vector3 s_toLight = Vector3.Normalize(new Vector3(-0.4f, 0.8f, -0.7f));

    /// <param name="root">See <see cref="GltfReader.Read"/>.</param>
    /// <param name="side">Of the square picture.</param>
    /// <exception cref="ModelException">It can't be shown.</exception>
    /// <exception cref="IOException">It can't be read.</exception>
    internal static Texture Draw(I_FileLayer files, string path, string root, int side, Colour ground)
    {
        MeshSurface[] surfaces = [.. FindSurfaces(GltfReader.Read(files, path, (width, height) => (Math.Min(width, side), Math.Min(height, side)), root))];
        Bounds box = surfaces.Select(static surface => surface.Box).Aggregate(static (all, next) => all.With(next));
        int fine = side * k_finer;
        float point = MathF.Max(MathF.Max(box.Size.X, box.Size.Y) / (fine * k_share), 1e-20f);
        var corner = new Vector3(box.Center.X - fine * point / 2, box.Center.Y + fine * point / 2, box.Min.Z - point);
        var colours = new Colour32[fine * fine];
        var depths = new float[colours.Length];
        Array.Fill(colours, ground.ToBytes());
        float farthest = box.Size.Z + 2 * point;
        Array.Fill(depths, farthest);
        foreach (MeshSurface surface in surfaces)
            Draw(surface, k_leastAlpha);
        // Of what is nothing but glass, the glass is seen.
        if (!depths.AsSpan().ContainsAnyExcept(farthest))
            foreach (MeshSurface surface in surfaces)
                Draw(surface, leastAlpha: 0);
        return TextureResampler.Resample(new Texture(fine, fine, MemoryMarshal.AsBytes(colours.AsSpan()).ToArray()), side, side);

        void Draw(MeshSurface surface, float leastAlpha)
        {
            TriangleTree outside = surface.MakeOutside();
            Vector3 least = (surface.Box.Min - corner) / point, most = (surface.Box.Max - corner) / point;
            for (int y = Math.Max((int)-most.Y, 0); y < Math.Min(1 - least.Y, fine); y++)
                for (int x = Math.Max((int)least.X, 0); x < Math.Min(most.X + 1, fine); x++)
                {
                    Vector3 start = corner + new Vector3(x + 0.5f, -y - 0.5f, 0) * point;
                    if (!outside.Raycast(start, Vector3.UnitZ, depths[y * fine + x], out TriangleHit hit))
                        continue;
                    Vector4 seen = surface.ColourAt(hit, isInside: false);
                    if (seen.W <= leastAlpha)
                        continue;
                    depths[y * fine + x] = hit.Distance;
                    seen *= k_shade + (1 - k_shade) * MathF.Max(Vector3.Dot(hit.Normal, s_toLight), 0);
                    colours[y * fine + x] = new Colour(seen.X, seen.Y, seen.Z).ToBytes();
                }
        }
    }

    /// <summary>The meshes of a model as the eye sees them: right, up and away.</summary>
    private static IEnumerable<MeshSurface> FindSurfaces(ModelPlan plan)
    {
        var places = new Matrix4x4[plan.Nodes.Length];
        for (int i = 0; i < places.Length; i++)
        {
            ModelNode node = plan.Nodes[i];
            places[i] = Matrix4x4.CreateScale(node.Scale) * Matrix4x4.CreateFromQuaternion(node.Rotation) * Matrix4x4.CreateTranslation(node.Position)
                * (node.Parent < 0 ? Matrix4x4.CreateFromQuaternion(s_toEye) : places[node.Parent]);
        }
        for (int i = 0; i < places.Length; i++)
            if (plan.Nodes[i] is { Mesh: { TriangleCount: > 0 } mesh, Materials.Length: > 0 } node)
                yield return mesh.IsSkinned
                    ? new MeshSurface(Bend(mesh, [.. node.Bones.Select(bone => places[bone])]), node.Materials, Matrix4x4.Identity)
                    : new MeshSurface(mesh, node.Materials, places[i]);
    }

    private static Mesh Bend(Mesh mesh, Matrix4x4[] bones) =>
        new() { Vertices = mesh.Bend(bones), TexturePoints = mesh.TexturePoints, Colours = mesh.Colours, SubMeshes = mesh.SubMeshes };
}
