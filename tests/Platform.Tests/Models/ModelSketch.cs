/*
 * Builds a glTF file in memory from a few simple parts: number lists, pictures, paints and meshes
 * shown by nodes. Everything made by one sketch goes into its one Root, and ToBytes turns that
 * into a GLB at the end. Square is the usual way in: it makes a part, fills its lists, lets the
 * caller change them and shows the mesh in Scene. For other shapes the caller uses Part, sets the
 * lists itself and then calls Show.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Platform.Graphics;
using SharpGLTF.Memory;
using SharpGLTF.Schema2;
using Material = SharpGLTF.Schema2.Material;
using Mesh = SharpGLTF.Schema2.Mesh;

namespace Tests.Models;

/// <summary>Draws small glTF models by hand, with all the ways of writing the same that other programs know.</summary>
internal sealed class ModelSketch
{
    /// <summary>
    /// Run counter-clockwise from the lower left, seen from positive z, which glTF takes as the
    /// front. s_points pairs with them by index; its y is 1 at the bottom because glTF counts
    /// texture points from the top of the picture.
    /// </summary>
    internal static readonly Vector3[] s_corners = [new(-0.4f, -0.4f, 0), new(0.4f, -0.4f, 0), new(0.4f, 0.4f, 0), new(-0.4f, 0.4f, 0)];
    internal static readonly Vector2[] s_points = [new(0, 1), new(1, 1), new(1, 0), new(0, 0)];
    private static readonly ushort[] s_indices = [0, 1, 2, 0, 2, 3];

    /// <summary>
    /// Root is set by its initialiser, which runs before this body, so the scene can be made from
    /// it here.
    /// </summary>
    internal ModelSketch() => Scene = Root.UseScene("Scene");

    internal ModelRoot Root { get; } = ModelRoot.CreateModel();
    internal Scene Scene { get; }

    /// <summary>
    /// Each number list brings a buffer of its own, while a GLB has room for one binary chunk, so
    /// they are merged. The library's own check of the model is skipped.
    /// </summary>
    internal byte[] ToBytes() => [.. Root.WriteGLB(new WriteSettings { MergeBuffers = true, Validation = SharpGLTF.Validation.ValidationMode.Skip })];

    /// <summary>
    /// The element count is the length of the array: four Vector3 with VEC3 make four elements.
    /// With normalised, whole numbers stand for fractions, such as 255 in a byte for 1.
    /// </summary>
    internal Accessor Numbers<T>(T[] values, DimensionType dimensions, EncodingType encoding = EncodingType.FLOAT, bool normalised = false) where T : unmanaged
    {
        Accessor accessor = Root.CreateAccessor();
        accessor.SetData(Bytes(values), 0, values.Length, new AttributeFormat(dimensions, encoding, normalised));
        return accessor;
    }

    /// <summary>
    /// Copies the values as they lie in memory. A stride of 0 means that elements follow each other
    /// directly; otherwise it is the distance in bytes from one element to the next.
    /// </summary>
    internal BufferView Bytes<T>(T[] values, int stride = 0) where T : unmanaged =>
        Root.UseBufferView(MemoryMarshal.AsBytes(values.AsSpan()).ToArray(), 0, null, stride);

    internal Accessor Indices(params ushort[] indices) => Numbers(indices, DimensionType.SCALAR, EncodingType.UNSIGNED_SHORT);

    /// <summary>A square that faces the viewer.</summary>
    internal Node Square(Material? material, Action<MeshPrimitive>? change = null, Vector2[]? points = null)
    {
        MeshPrimitive part = Part(out Mesh mesh, material);
        part.SetVertexAccessor("POSITION", Numbers(s_corners, DimensionType.VEC3));
        part.SetVertexAccessor("NORMAL", Numbers([Vector3.UnitZ, Vector3.UnitZ, Vector3.UnitZ, Vector3.UnitZ], DimensionType.VEC3));
        part.SetVertexAccessor("TEXCOORD_0", Numbers(points ?? s_points, DimensionType.VEC2));
        part.SetIndexAccessor(Indices(s_indices));
        // Runs after the usual lists are set, so it can replace one by setting the same name
        // again, or add others such as colours or joints.
        change?.Invoke(part);
        return Show(mesh);
    }

    /// <summary>
    /// Hands out the mesh as well, so that a caller can add more parts to it before it is shown.
    /// </summary>
    internal MeshPrimitive Part(out Mesh mesh, Material? material)
    {
        mesh = Root.CreateMesh("Mesh");
        MeshPrimitive part = mesh.CreatePrimitive();
        part.Material = material;
        return part;
    }

    internal Node Show(Mesh mesh)
    {
        Node node = Scene.CreateNode("Node");
        node.Mesh = mesh;
        return node;
    }

    internal Material Paint(string? picture = null, Vector4? colour = null, float metal = 0, float roughness = 0.6f)
    {
        Material material = Root.CreateMaterial("Paint");
        material.InitializePBRMetallicRoughness();
        // Both channels write through to the material, so setting them here is enough. The colour
        // is multiplied with the picture, and white therefore leaves the picture as it is.
        MaterialChannel main = material.FindChannel("BaseColor")!.Value, second = material.FindChannel("MetallicRoughness")!.Value;
        main.Color = colour ?? Vector4.One;
        second.SetFactor("MetallicFactor", metal);
        second.SetFactor("RoughnessFactor", roughness);
        if (picture is not null)
            main.SetTexture(0, Picture(picture));
        return material;
    }

    /// <summary>Rows of letters, each a point of the palette.</summary>
    internal SharpGLTF.Schema2.Texture Picture(string rows, TextureWrapMode edge = TextureWrapMode.REPEAT)
    {
        // One space parts two rows, and the first row sets the width, so the others must be at
        // least as long. "mn nm" gives 16 by 16 pixels.
        string[] lines = rows.Split(' ');
        const int size = 8;
        (int width, int height) = (lines[0].Length * size, lines.Length * size);
        byte[] pixels = new byte[width * height * 4];
        for (int i = 0; i < width * height; i++)
            MemoryMarshal.Write(pixels.AsSpan(i * 4), PaletteOf(lines[i / width / size][i % width / size]));
        Image image = Root.CreateImage();
        image.Content = new MemoryImage(PictureFile.ToPng(width, height, pixels));
        return Root.UseTexture(image, Root.UseTextureSampler(edge, edge, TextureMipMapFilter.DEFAULT, TextureInterpolationFilter.LINEAR));
    }

    /// <summary>
    /// The point '.' is the green of 'g' with alpha 0, so green appears wherever alpha is ignored.
    /// Directions are packed from -1 to 1 into 0 to 255: 218 is about 0.7 and 128 about 0, so
    /// '&gt;' leans halfway to the right. 'm' has a roughness of 50 / 255, about 0.2, and full
    /// metal; 'n' has about 0.9 and none. 'w' has no line of its own and, like unknown letters,
    /// gives white.
    /// </summary>
    private static Platform.Maths.Colour32 PaletteOf(char letter) => letter switch
    {
        'r' => new(220, 40, 40),
        'g' => new(40, 180, 60),
        'b' => new(40, 80, 220),
        'y' => new(240, 200, 40),
        'k' => new(0, 0, 0),
        'h' => new(128, 128, 128),
        '.' => new(40, 180, 60, 0),
        // Directions, as bump maps hold them: out, to the right, up.
        'o' => new(128, 128, 255),
        '>' => new(218, 128, 218),
        '^' => new(128, 218, 218),
        '<' => new(38, 128, 218),
        'v' => new(128, 38, 218),
        // Roughness in green and metal in blue.
        'm' => new(255, 50, 255),
        'n' => new(255, 230, 0),
        _ => new(255, 255, 255),
    };
}
