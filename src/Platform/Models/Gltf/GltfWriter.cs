/*
 * Builds a glTF model in memory from scene objects and animation clips, then writes it out as one
 * binary, as separate files or as a zip. Adding an object makes a node and goes down through its
 * children; meshes, materials and textures are written on the way, and dictionaries let later uses
 * share what is already there. Clips find their nodes in one of these dictionaries, so the objects
 * have to be added first. Everything is mirrored in x, which positions, normals, turns, the order
 * of corners and animation keys must all follow together.
 */
using System.Runtime.InteropServices;
using Platform.Animation;
using Platform.Storage;
using SharpGLTF.Memory;
using SharpGLTF.Schema2;
using GltfMaterial = SharpGLTF.Schema2.Material;
using GltfMesh = SharpGLTF.Schema2.Mesh;
using GltfTexture = SharpGLTF.Schema2.Texture;
using Material = Platform.Graphics.Material;
using Mesh = Platform.Graphics.Mesh;
using Texture = Platform.Graphics.Texture;

namespace Platform.Models.Gltf;

/// <summary>Writes things of a world as a glTF model.</summary>
public sealed class GltfWriter
{
    /// <summary>
    /// Lists are shared by all renderers of a mesh, with the palette that was chosen when the mesh
    /// was first met, because the palette's points are part of the lists.
    /// </summary>
    private readonly Dictionary<Mesh, (Accessor?[] Lists, Palette? Palette)> m_vertices = [];
    /// <summary>
    /// The palette's picture is part of the key, since one material without a texture needs a
    /// different picture for each mesh that has its own palette.
    /// </summary>
    private readonly Dictionary<(Material, Texture?), GltfMaterial> m_materials = [];
    private readonly Dictionary<Texture, GltfTexture> m_textures = [];
    private readonly Dictionary<SceneObject, Node> m_nodes = [];
    private readonly SharpGLTF.Schema2.Scene m_scene;

    public GltfWriter()
    {
        m_scene = Root.UseScene("Scene");
        // A newer version of the package makes no other model.
        Root.Asset.Generator = "Brelun XR";
    }

    /// <summary>The model as it has become so far, for what only a few want to add.</summary>
    public ModelRoot Root { get; } = ModelRoot.CreateModel();

    /// <summary>An object with all that is drawn at and below it, at its place in the world.</summary>
    public Node Add(SceneObject thing) => Add(thing, m_scene);

    /// <param name="nodes">What the clip's tracks count by. They must have been added.</param>
    public void Add(AnimationClip clip, IReadOnlyList<SceneObject> nodes)
    {
        SharpGLTF.Schema2.Animation animation = Root.CreateAnimation(clip.Name);
        // The lookup throws for an object that was never reached, such as an inactive child or
        // anything below it.
        foreach (AnimationTrack track in clip.Tracks)
            Add(animation, track, m_nodes[nodes[track.Node]]);
    }

    /// <summary>All in one file.</summary>
    public byte[] ToBytes() => [.. Root.WriteGLB(new WriteSettings { MergeBuffers = true })];

    /// <summary>Makes "scene.gltf" and the files that belong to it.</summary>
    public (string Name, byte[] Content)[] ToFiles()
    {
        // The context fills this dictionary instead of writing to disk, one entry for each file.
        // Each segment is copied into an array of its own, as it may be only part of a larger one.
        var files = new Dictionary<string, ArraySegment<byte>>();
        WriteContext.CreateFromDictionary(files).WithTextSettings().WriteTextSchema2("scene", Root);
        return [.. files.Select(static file => (file.Key, file.Value.ToArray()))];
    }

    /// <summary>Packs "scene.gltf" and its files into a zip.</summary>
    public byte[] ToArchive() => Archives.Pack(ToFiles());

    private Node Add(SceneObject thing, IVisualNodeContainer parent)
    {
        Node node = m_nodes[thing] = parent.CreateNode(thing.Name);
        Transform place = thing.Transform;
        Quaternion turn = place.LocalRotation;
        // Mirroring x keeps a turn about x and reverses those about y and z, hence the two signs:
        // a quarter turn to the left about y becomes one to the right. Scale works along the axes
        // and stays as it is.
        node.LocalTransform = new SharpGLTF.Transforms.AffineTransform(
            place.LocalScale, new Quaternion(turn.X, -turn.Y, -turn.Z, turn.W), Mirrored(place.LocalPosition));
        // Without a renderer that counts, the node is still made, as children and animation tracks
        // may need it.
        if (thing.Get<MeshRenderer>() is { IsEnabled: true, IsBacking: false, Mesh: { } mesh } renderer)
            node.Mesh = Write(mesh, renderer.Materials);
        // An inactive child is left out with all below it. The object given by the caller is not
        // asked whether it is active.
        foreach (SceneObject child in thing.Children)
            if (child.IsActive)
                Add(child, node);
        return node;
    }

    /// <summary>
    /// Makes a new glTF mesh on each call, because materials belong to its primitives and may
    /// differ between renderers. Only the vertex lists are reused.
    /// </summary>
    private GltfMesh Write(Mesh mesh, Material[] materials)
    {
        if (!m_vertices.TryGetValue(mesh, out (Accessor?[] Lists, Palette? Palette) vertices))
        {
            // A palette takes the place of the texture, so it is only tried where no material has
            // one. Palette.Of gives null for a mesh with no colours or too many; colours then go
            // out as a list of their own.
            Palette? palette = materials.All(material => material.Texture is null) ? Palette.Of(mesh) : null;
            m_vertices[mesh] = vertices = (WriteVertices(mesh, palette), palette);
        }
        GltfMesh written = Root.CreateMesh(mesh.Name);
        string[] names = ["POSITION", "NORMAL", "TEXCOORD_0", "COLOR_0"];
        for (int part = 0; part < mesh.SubMeshes.Length; part++)
        {
            // Three corners make a triangle, so the length must be a multiple of three. Below, [5,
            // 6, 7] becomes [5, 7, 6].
            int[] corners = mesh.SubMeshes[part];
            if (corners.Length == 0)
                continue;
            MeshPrimitive primitive = written.CreatePrimitive();
            // The names are matched to the lists by position, so their order must be that in
            // WriteVertices.
            for (int i = 0; i < names.Length; i++)
                if (vertices.Lists[i] is { } list)
                    primitive.SetVertexAccessor(names[i], list);
            // Mirrored, so they turn the other way.
            int[] turned = [.. corners.Select((_, i) => corners[i % 3 == 0 ? i : i % 3 == 1 ? i + 1 : i - 1])];
            primitive.SetIndexAccessor(Write(turned, DimensionType.SCALAR, EncodingType.UNSIGNED_INT, BufferMode.ELEMENT_ARRAY_BUFFER));
            // The last material serves all further parts: with two materials, parts 1 and 2 both
            // take the second.
            primitive.Material = Write(materials[Math.Min(part, materials.Length - 1)], vertices.Palette?.Picture);
        }
        return written;
    }

    /// <summary>Writes the numbers of a mesh's vertices, one list for each kind; null for what the mesh lacks.</summary>
    private Accessor?[] WriteVertices(Mesh mesh, Palette? palette)
    {
        Vector3[] normals = mesh.Normals.Length > 0 ? mesh.Normals : mesh.ComputeNormals();
        // Points of the palette replace the mesh's own, which no texture needs then. Colours are
        // left out below in that case, as a reader would multiply them with the picture.
        Vector2[] points = palette?.Points ?? mesh.TexturePoints;
        return
        [
            Write(Array.ConvertAll(mesh.Vertices, Mirrored), DimensionType.VEC3),
            Write(Array.ConvertAll(normals, Direction), DimensionType.VEC3),
            points.Length == 0 ? null : Write(points, DimensionType.VEC2),
            mesh.Colours.Length == 0 || palette is not null ? null : Write(Array.ConvertAll(mesh.Colours, Light), DimensionType.VEC3),
        ];
    }

    /// <summary>A normal of length 1, as others want it, also where a triangle has no area.</summary>
    private static Vector3 Direction(Vector3 normal) => normal.LengthSquared() > 0 ? Vector3.Normalize(Mirrored(normal)) : Vector3.UnitY;

    /// <summary>
    /// glTF wants colours of vertices as linear light, not as the numbers on the screen. Alpha is
    /// dropped.
    /// </summary>
    private static Vector3 Light(Colour32 colour) => Colour.FromBytes(colour.R, colour.G, colour.B).ToLight().AsVector3();

    /// <summary>
    /// The values' memory is taken as it is, tightly packed, so T must have just the layout that
    /// dimensions and encoding describe, as Vector3 has for VEC3 of floats.
    /// </summary>
    private Accessor Write<T>(T[] values, DimensionType dimensions, EncodingType encoding = EncodingType.FLOAT, BufferMode mode = BufferMode.ARRAY_BUFFER)
        where T : unmanaged
    {
        byte[] bytes = MemoryMarshal.AsBytes(values.AsSpan()).ToArray();
        Accessor accessor = Root.CreateAccessor();
        accessor.SetData(Root.UseBufferView(bytes, 0, null, 0, mode), 0, values.Length, new AttributeFormat(dimensions, encoding));
        return accessor;
    }

    private GltfMaterial Write(Material material, Texture? palette)
    {
        if (m_materials.TryGetValue((material, palette), out GltfMaterial? written))
            return written;
        m_materials[(material, palette)] = written = Root.CreateMaterial(null);
        if (material.Shading == Shading.Unlit)
            written.InitializeUnlit();
        else
            written.InitializePBRMetallicRoughness();
        written.DoubleSided = material.IsDoubleSided;
        written.Alpha = material.IsTransparent ? AlphaMode.BLEND : AlphaMode.OPAQUE;
        // Both ways of initializing above must leave these two channels in place, since reading
        // Value throws without them.
        MaterialChannel colour = written.FindChannel("BaseColor")!.Value, metal = written.FindChannel("MetallicRoughness")!.Value;
        colour.Color = material.Colour.ToLight();
        metal.SetFactor("MetallicFactor", material.Metallic);
        metal.SetFactor("RoughnessFactor", material.Roughness);
        if ((material.Texture ?? palette) is { } texture)
            colour.SetTexture(0, Write(texture));
        return written;
    }

    private GltfTexture Write(Texture texture)
    {
        if (m_textures.TryGetValue(texture, out GltfTexture? written))
            return written;
        Image image = Root.CreateImage();
        image.Content = new MemoryImage(PictureFile.ToPng(texture.Width, texture.Height, texture.Pixels));
        // Point filtering must survive for palettes: smoothing would mix colours that are
        // neighbours in the picture only by chance.
        TextureSampler? sampler = Root.UseTextureSampler(ModeOf(texture.EdgeX), ModeOf(texture.EdgeY), TextureMipMapFilter.DEFAULT,
            texture.Filter == TextureFilter.Point ? TextureInterpolationFilter.NEAREST : TextureInterpolationFilter.LINEAR);
        return m_textures[texture] = Root.UseTexture(image, sampler);
    }

    private static TextureWrapMode ModeOf(TextureEdge edge) => edge switch
    {
        TextureEdge.Repeated => TextureWrapMode.REPEAT,
        TextureEdge.Mirrored => TextureWrapMode.MIRRORED_REPEAT,
        _ => TextureWrapMode.CLAMP_TO_EDGE,
    };

    private static void Add(SharpGLTF.Schema2.Animation animation, AnimationTrack track, Node node)
    {
        // Steps stay steps; every other interpolation is written as straight lines between the
        // keys.
        bool isSmooth = track.Interpolation != Interpolation.Steps;
        switch (track.Target)
        {
            case TrackTarget.Position: animation.CreateTranslationChannel(node, Keys(values => Mirrored(new Vector3(values))), isSmooth); break;
            case TrackTarget.Rotation:
                // The same signs as for a node's own turn in Add, or the object would jump when
                // the clip starts.
                animation.CreateRotationChannel(node, Keys(values => new Quaternion(values[0], -values[1], -values[2], values[3])), isSmooth);
                break;
            case TrackTarget.Scale: animation.CreateScaleChannel(node, Keys(values => new Vector3(values)), isSmooth); break;
            default: throw new NotSupportedException("Only what moves whole objects can be written");
        }

        // Cuts the flat list into Width numbers for each time: with a width of 3, key 2 reads
        // numbers 6 to 8. Two equal times make ToDictionary throw.
        Dictionary<float, T> Keys<T>(Func<float[], T> read) =>
            track.Times.Select((time, i) => (time, i)).ToDictionary(key => key.time, key => read(track.Values[(key.i * track.Width)..((key.i + 1) * track.Width)]));
    }

    private static Vector3 Mirrored(Vector3 v) => new(-v.X, v.Y, v.Z);
}
