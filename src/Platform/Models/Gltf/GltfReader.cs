/*
 * Makes a ModelPlan of a glTF file: its nodes, meshes, materials, animation clips and a list of
 * flaws. The static Read reserves memory, loads the file and sorts failures into damage and other
 * trouble; the private Read does the work. The order there matters: surfaces come first, because
 * reading a mesh looks them up, then nodes with their meshes, then copies of meshes that stand in
 * many places, and clips last. A node's number is its index in the list of GltfNodes, and parents,
 * bones and clips all refer to it.
 */
using System.Collections.Concurrent;
using Platform.Animation;
using Platform.Jobs;
using Platform.Storage;
using SharpGLTF.Schema2;
using GltfMesh = SharpGLTF.Schema2.Mesh;
using Material = Platform.Graphics.Material;
using Mesh = Platform.Graphics.Mesh;

namespace Platform.Models.Gltf;

/// <summary>Reads a whole model. For workers: it takes as long as it takes.</summary>
public sealed class GltfReader
{
    private const int k_bytesPerCopy = 1000;

    /// <summary>How much memory a model takes, in sizes of its file: the file, what is found in it, and what is made of that.</summary>
    private const int k_timesTheFile = 3;

    private readonly GltfFile m_file;
    private readonly ModelRoot m_root;
    private readonly Allowance m_allowance;
    private readonly GltfNodes m_nodes;
    private readonly GltfNumbers m_numbers;
    private readonly GltfPartReader m_parts;
    private readonly Lazy<GltfSurface> m_plain = new(GltfSurfaceReader.Plain);
    /// <summary>
    /// Keyed by the material's number in the file. Many threads fill it at once, and it must be
    /// complete before the first mesh is read.
    /// </summary>
    private readonly ConcurrentDictionary<int, GltfSurface> m_surfaces = [];
    /// <summary>
    /// Nodes, by their number in the file, whose shape weights are animated. Their meshes have to
    /// keep the other shapes.
    /// </summary>
    private readonly HashSet<int> m_morphing;
    /// <summary>
    /// A null value stands for a mesh with nothing to see, so that the next node with it doesn't
    /// read it again.
    /// </summary>
    private readonly Dictionary<string, (Mesh Mesh, Material[] Materials)?> m_meshes = [];

    private GltfReader(GltfFile file)
    {
        (m_file, m_root) = (file, file.Root);
        m_allowance = file.Allowance;
        m_nodes = new GltfNodes(m_root);
        m_numbers = new GltfNumbers(m_allowance);
        m_parts = new GltfPartReader(m_numbers, m_allowance, SurfaceOf);
        m_morphing = [.. m_root.LogicalAnimations
            .SelectMany(animation => animation.Channels)
            .Where(channel => channel.TargetNodePath == PropertyPath.weights && channel.TargetNode is not null)
            .Select(channel => channel.TargetNode.LogicalIndex)];
    }

    /// <exception cref="ModelException">It is damaged, or holds what can't be shown.</exception>
    /// <exception cref="IOException">Its files can't be read.</exception>
    /// <param name="pictureSize">What a picture of some size may measure; it then has that or a little more.</param>
    /// <param name="root">Below which all its files lie; by default its own folder.</param>
    public static ModelPlan Read(I_FileLayer files, string path, Func<int, int, (int Width, int Height)>? pictureSize = null, string? root = null)
    {
        string folder = Path.GetDirectoryName(Path.GetFullPath(path))!, name = Path.GetFileName(path);
        // An estimate made before anything is loaded: it counts each .bin file in the folder,
        // whether the model uses it or not. A model of 2 MB beside a .bin of 8 MB reserves 30 MB
        // until this method returns.
        long size = files.Files(folder).Where(file => file.Name == name || file.Name.EndsWith(".bin", StringComparison.OrdinalIgnoreCase)).Sum(static file => file.Size);
        using FileMemory.Share memory = FileMemory.Models.Take(k_timesTheFile * size);
        try
        {
            return new GltfReader(GltfFile.Read(files, path, root)).Read(pictureSize);
        }
        catch (AggregateException e) when (e.InnerException is { } why && !IsDamage(why))
        {
            // Parallel.ForEach wraps what its workers throw. Unwrapped, an IOException reaches the
            // caller under its own type; a wrapped sign of damage falls through to the next catch
            // instead.
            throw why;
        }
        catch (Exception e) when (IsDamage(e))
        {
            throw new ModelException("Its numbers don't fit together", e) { IsDamaged = true };
        }
    }

    /// <summary>
    /// EndOfStreamException is an IOException, so it has to be named first to count as damage. So
    /// does any type outside the four, such as an index out of range.
    /// </summary>
    private static bool IsDamage(Exception failure) =>
        failure is EndOfStreamException or not (ModelException or IOException or UnauthorizedAccessException or OutOfMemoryException);

    private ModelPlan Read(Func<int, int, (int Width, int Height)>? pictureSize)
    {
        using var pictures = new GltfPictures(m_root, pictureSize);
        Parallel.ForEach(m_root.LogicalMaterials, material => m_surfaces[material.LogicalIndex] = GltfSurfaceReader.Read(material, pictures));
        List<ModelNode> nodes = [.. m_nodes.List.Select(entry => ReadNode(entry.Node, entry.Parent))];
        // Scatter adds to the end of nodes, so this counts the file's nodes only, and the numbers
        // given out before stay valid.
        for (int i = 0; i < m_nodes.List.Count; i++)
            if (m_nodes.List[i].Node.GetGpuInstancing() is { Count: > 0 } places)
                Scatter(nodes, i, places);
        if (nodes.All(node => node.Mesh is null))
            throw new ModelException("There is nothing to see in the model");
        // For a null entry the right side isn't evaluated either, so made.Value is read only where
        // there is a mesh.
        Parallel.ForEach(m_meshes.Values, made => made?.Mesh.Coarser = MeshCoarsener.Coarsen(made.Value.Mesh));
        (AnimationClip[] clips, bool areWhole) = GltfAnimationReader.Read(m_root, m_nodes.NumberOf, m_allowance);
        ModelMiddle.Settle(nodes, clips);
        return new ModelPlan
        {
            Nodes = [.. nodes],
            Clips = clips,
            Flaws = [.. FindFlaws(pictures.AreIncomplete, !areWhole)],
        };
    }

    private IEnumerable<string> FindFlaws(bool lacksPictures, bool lacksMoves)
    {
        // A missing file is told in place of unreadable pictures, not along with them.
        if (m_file.Missing is { } name)
            yield return PackedModel.TellMissing(name);
        else if (lacksPictures)
            yield return "Some of its pictures can't be read:<br>PNG, JPEG and WebP can be shown";
        if (lacksMoves)
            yield return "Some of its animation can't be read";
        foreach (string flaw in m_file.Flaws)
            yield return flaw;
    }

    private GltfSurface SurfaceOf(MeshPrimitive part) => part.Material is { } material ? m_surfaces[material.LogicalIndex] : m_plain.Value;

    /// <summary>Puts one mesh in many places, as the leaves of a tree.</summary>
    private void Scatter(List<ModelNode> nodes, int number, MeshGpuInstancing places)
    {
        m_allowance.Take(places.Count, k_bytesPerCopy);
        ModelNode original = nodes[number];
        // The node stays without its mesh, as parent of the copies, so its own children keep their
        // place. In a list of 10, node 4 with 3 places gets copies 10, 11 and 12.
        nodes[number] = original with { Mesh = null, Materials = [], MorphWeights = [], Bones = [] };
        for (int i = 0; i < places.Count; i++)
        {
            (Vector3 position, Quaternion rotation, Vector3 scale) = Placement(places.GetLocalTransform(i));
            nodes.Add(original with { Name = $"{original.Name} {i}", Parent = number, Position = position, Rotation = rotation, Scale = scale });
        }
    }

    private ModelNode ReadNode(Node node, int parent)
    {
        (Vector3 position, Quaternion rotation, Vector3 scale) = Placement(node.LocalTransform);
        (Mesh? mesh, Material[] materials) = node.Mesh is null ? default : MeshOf(node) ?? default;
        return new ModelNode
        {
            Name = string.IsNullOrEmpty(node.Name) ? node.Mesh?.Name ?? $"Node {node.LogicalIndex}" : node.Name,
            Parent = parent,
            Position = position,
            Rotation = rotation,
            Scale = scale,
            Mesh = mesh,
            Materials = materials ?? [],
            MorphWeights = mesh?.MorphTargets.Length > 0 ? WeightsOf(node) : [],
            Bones = mesh?.IsSkinned == true ? [.. node.Skin.Joints.Select(m_nodes.NumberOf)] : [],
        };
    }

    private static (Vector3 Position, Quaternion Rotation, Vector3 Scale) Placement(SharpGLTF.Transforms.AffineTransform local)
    {
        (Vector3 position, Quaternion turn, Vector3 scale) = local.IsMatrix ? Split(local.Matrix) : (local.Translation, local.Rotation, local.Scale);
        // One bad number drops the whole placement. The squared length tests all four parts of the
        // turn at once.
        if (!position.IsFinite() || !scale.IsFinite() || !float.IsFinite(turn.LengthSquared()))
            return (Vector3.Zero, Quaternion.Identity, Vector3.One);
        // Mirrors x as GltfNumbers does for vertices. A mirrored turn keeps its x and w and
        // changes the sign of y and z; scale stays as it is.
        return (new Vector3(-position.X, position.Y, position.Z), new Quaternion(turn.X, -turn.Y, -turn.Z, turn.W).Sane(), scale);
    }

    /// <summary>Place, turn and scale that a matrix stands for. What is askew becomes upright: places here can't be.</summary>
    private static (Vector3 Position, Quaternion Turn, Vector3 Scale) Split(Matrix4x4 m)
    {
        Vector3 x = m.X.AsVector3(), y = m.Y.AsVector3(), z = m.Z.AsVector3();
        Vector3 right = x.NormalisedOrZero(), up = y.ProjectOnPlane(right).NormalisedOrZero(), forward = Vector3.Cross(right, up);
        // Negative when the matrix mirrors, which no turn can express; the sign then goes into the
        // x scale. Rows (-1,0,0), (0,1,0), (0,0,1) give forward (0,0,-1), so side is -1, the turn
        // is none and the scale (-1,1,1).
        float side = Vector3.Dot(forward, z) < 0 ? -1 : 1;
        // The x row is zero, or y is zero or parallel to it: no turn can be found, but the lengths
        // still hold.
        if (forward == Vector3.Zero)
            return (m.Translation, Quaternion.Identity, new Vector3(x.Length(), y.Length(), z.Length()));
        Matrix4x4 turn = Matrix4x4.Identity;
        (turn.X, turn.Y, turn.Z) = (new Vector4(right * side, 0), new Vector4(up, 0), new Vector4(forward * side, 0));
        return (m.Translation, Quaternion.CreateFromRotationMatrix(turn), new Vector3(x.Length() * side, y.Length(), z.Length()));
    }

    private static float[] WeightsOf(Node node) => [.. node.MorphWeights.Count > 0 ? node.MorphWeights : node.Mesh.MorphWeights];

    /// <summary>The mesh of a node, shared by all nodes that show the same.</summary>
    private (Mesh Mesh, Material[] Materials)? MeshOf(Node node)
    {
        bool isMorphing = m_morphing.Contains(node.LogicalIndex);
        // If a single joint is not among the shown nodes, the skin is dropped and the mesh stands
        // still.
        Matrix4x4[] bindPoses = node.Skin is { } skin && skin.Joints.All(joint => m_nodes.NumberOf(joint) >= 0) ? BindPosesOf(skin) : [];
        float[] weights = isMorphing ? [] : WeightsOf(node);
        // Holds all that makes the result differ. Mesh 2 without skin or animation, with weights 0
        // and 1, gives "2 -1 False 0 1".
        string key = $"{node.Mesh.LogicalIndex} {(bindPoses.Length > 0 ? node.Skin!.LogicalIndex : -1)} {isMorphing} {string.Join(' ', weights)}";
        if (!m_meshes.TryGetValue(key, out (Mesh, Material[])? known))
            m_meshes[key] = known = MakeMesh(node.Mesh, bindPoses, isMorphing, weights);
        return known;
    }

    private (Mesh Mesh, Material[] Materials)? MakeMesh(GltfMesh source, Matrix4x4[] bindPoses, bool isMorphing, float[] weights)
    {
        GltfPart[] parts = [.. source.Primitives.Select(m_parts.Read).OfType<GltfPart>()];
        if (parts.Length == 0)
            return null;
        // Weights that never move are worked into the vertices, and the other shapes dropped. That
        // is why they are part of the key in MeshOf.
        if (!isMorphing)
            foreach (GltfPart part in parts)
                part.Settle(weights);
        if (parts.All(part => part.Bones.Length == 0))
            bindPoses = [];
        // Materials stand in the order of the parts, so both lists must come from the same array.
        return (GltfMeshBuilder.Join(source.Name ?? "", parts, bindPoses), Array.ConvertAll(parts, part => part.Material));
    }

    private Matrix4x4[] BindPosesOf(Skin skin)
    {
        Matrix4x4[] poses = skin.GetInverseBindMatricesAccessor() is { } accessor ? m_numbers.Matrices(accessor) : [];
        // One pose for each joint, whatever the file holds: with 3 joints and 2 matrices, the
        // third gets the identity.
        return [.. Enumerable.Range(0, skin.JointsCount).Select(i => i < poses.Length ? poses[i] : Matrix4x4.Identity)];
    }
}
