/*
 * Checks that GltfReader unpacks meshes stored with meshopt or Draco compression, refuses damaged
 * ones with a ModelException, and places one mesh several times by instancing. Each test puts a
 * scene.gltf and its a.bin into files held in memory and reads them by k_path. Write and
 * WriteDraco make the JSON around given packed bytes and replace what an earlier call left, so
 * each Read sees only the latest pair. The Draco tests are skipped on machines without the decoder
 * program.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using System.Text;
using Platform.Graphics;
using Platform.Maths;
using Platform.Models;
using Platform.Models.Gltf;
using Platform.Storage;

namespace Platform.Tests.Models;

/// <summary>Models as programs write them that make files small for the web.</summary>
public sealed class PackedModelTests
{
    /// <summary>
    /// Its folder matters too: the JSON names its data only as "a.bin", which is looked up beside
    /// this file.
    /// </summary>
    private const string k_path = "/all/model/scene.gltf";

    /// <summary>Three corners at 0, 0, 0, at 2, 0, 0 and at 0, 5, 0.</summary>
    private static readonly byte[] s_triangle = Convert.FromHexString(
        "A0000000013C000000807F0000010C000000BF010C00000080000000000000000000000000000000000000000000000000000000000000000000000000");

    /// <summary>
    /// xUnit makes a new instance of the class for each test, so no test sees the files of another.
    /// </summary>
    private readonly MemoryFiles m_files = new();

    [Fact]
    public void Packed_shapes_are_unpacked_and_damaged_ones_refused()
    {
        Write(s_triangle, count: 3);
        // Only the size is compared, which stays the same if the reader mirrors an axis: 2 along
        // x, 5 along y and flat in z.
        Assert.Equal(new Vector3(2, 5, 0), GltfReader.Read(m_files, k_path).Nodes[0].Mesh!.Bounds.Size);

        // The JSON takes its byteLength from the shortened array, so the file agrees with itself
        // and only the packed stream ends too early.
        Write(s_triangle[..^20], count: 3);
        Assert.Throws<ModelException>(() => GltfReader.Read(m_files, k_path));
        // 3000 corners of 12 bytes need 36000 bytes, but the view they are unpacked into has 36.
        Write(s_triangle, count: 3000);
        Assert.Throws<ModelException>(() => GltfReader.Read(m_files, k_path));
        // The packed bytes are whole here. Only the buffer that they would fill claims two billion
        // bytes, and the file must be refused for that.
        Write(s_triangle, count: 3, room: 2_000_000_000);
        Assert.Throws<ModelException>(() => GltfReader.Read(m_files, k_path));
    }

    /// <summary>Two triangles at 0, 0, 0 - 1, 0, 0 - 1, 1, 0 - 0, 1, 0.5, whose texture points are x and y.</summary>
    private const string k_draco =
        "RFJBQ08CAgEBAAAABAICAgAAAR//ARH/ARH/ARED/wAAAAAAAQAAAQAJAwAAAgEDCQIAAQIBAQkDAAIDAQEBAAwDATAjARADACiCmAAA8H8AAAAAAP8HAAAAAA"
        + "AAAAAAAAAAAAAAAIA/CwUBAQACAwFAAQAMAgAAAIACgHAAAAAA/wMAAAAAAAAAAAAAAACAPwoGAwEACQMBEBcBMAMAKILVFdUVwR8A/wAAAH8AAAD/AkRACA==";

    [Fact]
    public void Shapes_that_are_packed_as_a_whole_are_unpacked_as_well()
    {
        // The decoder is a separate program, so without it the test counts as skipped and not as
        // failed.
        Assert.SkipUnless(File.Exists("/usr/bin/draco_decoder"), "What unpacks them is missing here");
        byte[] packed = Convert.FromBase64String(k_draco);
        WriteDraco(packed, "TEXCOORD_0");
        Mesh mesh = GltfReader.Read(m_files, k_path).Nodes[0].Mesh!;
        Assert.Equal(2, mesh.TriangleCount);
        // Compared with a tolerance, since Draco may store corners rounded.
        Assert.True(Vector3.Distance(new Vector3(1, 1, 0.5f), mesh.Bounds.Size) < 0.01f);
        // The reader mirrors x, while the texture points keep the x of the file. A corner written
        // at 1, 1 is read at -1, 1 and must still have the point 1, 1, hence the minus.
        Assert.All(mesh.Vertices.Zip(mesh.TexturePoints), static pair =>
            Assert.True(Vector2.Distance(new(-pair.First.X, pair.First.Y), pair.Second) < 0.01f));

        // Cuts the end off the same bytes, so what fails is the unpacking and not the JSON around
        // it.
        WriteDraco(packed[..^20], "TEXCOORD_0");
        Assert.Throws<ModelException>(() => GltfReader.Read(m_files, k_path));
    }

    /// <summary>The same corners in whole numbers, of which 32767 is 1, and white ones for the colours.</summary>
    private const string k_wholeNumbers =
        "RFJBQ08CAgEBAAAABAIDAgAAAR//ARH/ARH/ARH/AREE/wAAAAAAAQAAAgAAAQADAwAAAQEBAQMAAQEBAwQCAAIBAQIEBAADAQEBAQADAwEwAR"
        + "ADACSCSgQAAAAA/38AAAABAQACAwFAAQAEAAAAAAB/AAAAAQEBAAMDATABEAMAJIKmAAAAAAD//wAAAQEBAQEBAUABAP//AAD//wAA";

    /// <summary>
    /// The second packed list is given a different name in each case, and kind is the glTF number
    /// type of the positions: 5126 for floats, 5122 for signed 16-bit numbers. The packed shapes
    /// are constants because attributes take nothing else. The shape must arrive in each case; flaw
    /// is the message that the plan has to carry, or null for none.
    /// </summary>
    [Theory]
    [InlineData(k_draco, "COLOR_0", 5126, 0.5f, null)]
    [InlineData(k_draco, "JOINTS_0", 5126, 0.5f, "It stands still:<br>Draco hides how it moves")]
    [InlineData(k_wholeNumbers, "TEXCOORD_0", 5122, 0f, null)]
    [InlineData(k_wholeNumbers, "COLOR_0", 5122, 0f, "Its own colours can't be read")]
    public void What_their_decoder_does_not_give_is_left_out(string packed, string list, int kind, float depth, string? flaw)
    {
        Assert.SkipUnless(File.Exists("/usr/bin/draco_decoder"), "What unpacks them is missing here");
        WriteDraco(Convert.FromBase64String(packed), list, kind);
        ModelPlan plan = GltfReader.Read(m_files, k_path);
        Mesh mesh = plan.Nodes[0].Mesh!;
        Assert.Equal(2, mesh.TriangleCount);
        Assert.True(Vector3.Distance(new Vector3(1, 1, depth), mesh.Bounds.Size) < 0.01f, $"{mesh.Bounds.Size}");
        // Passes for an empty list as well, so a mesh without colours does as well here as one
        // whose colours are white.
        Assert.All(mesh.Colours, static colour => Assert.Equal(Colour32.White, colour));
        Assert.Equal(flaw is null ? [] : [flaw], plan.Flaws);
    }

    [Fact]
    public void A_mesh_stands_in_all_its_places()
    {
        // The first three are the corners of a triangle and the last two the places where it
        // stands. At 12 bytes each that makes 60 bytes, and the places start at byte 36.
        Vector3[] numbers = [new(0, 0, 0), new(1, 0, 0), new(0, 1, 0), new(0, 0, 0), new(0, 7, 0)];
        m_files.CreateFolder("/all/model");
        m_files.Write("/all/model/a.bin", MemoryMarshal.AsBytes(numbers.AsSpan()).ToArray(), false);
        m_files.Write(k_path, """
            {"asset":{"version":"2.0"},"extensionsRequired":["EXT_mesh_gpu_instancing"],
            "buffers":[{"uri":"a.bin","byteLength":60}],"bufferViews":[{"buffer":0,"byteLength":60}],
            "accessors":[{"bufferView":0,"componentType":5126,"count":3,"type":"VEC3"},{"bufferView":0,"byteOffset":36,"componentType":5126,"count":2,"type":"VEC3"}],
            "meshes":[{"primitives":[{"attributes":{"POSITION":0}}]}],
            "nodes":[{"mesh":0,"extensions":{"EXT_mesh_gpu_instancing":{"attributes":{"TRANSLATION":1}}}}]}
            """u8.ToArray(), false);

        // One node in the file must become one with the mesh for each place, in the order of the
        // list. Nodes without a mesh are passed over.
        Assert.Equal([0, 7], GltfReader.Read(m_files, k_path).Nodes.Where(node => node.Mesh is not null).Select(node => node.Position.Y));
    }

    /// <summary>
    /// Buffer 0 holds the packed bytes. Buffer 1 has no file and only states how much room the
    /// unpacked ones take, by default 36 bytes for three corners of 12. Closing braces in the JSON
    /// are kept apart by a space, because two together would end an inserted value in a string with
    /// two dollar signs.
    /// </summary>
    private void Write(byte[] packed, int count, int room = 36)
    {
        m_files.CreateFolder("/all/model");
        m_files.Write("/all/model/a.bin", packed, false);
        m_files.Write(k_path, Encoding.UTF8.GetBytes($$"""
            {"asset":{"version":"2.0"},"extensionsRequired":["EXT_meshopt_compression"],
            "buffers":[{"uri":"a.bin","byteLength":{{packed.Length}}},{"byteLength":{{room}},"extensions":{"EXT_meshopt_compression":{"fallback":true} } }],
            "bufferViews":[{"buffer":1,"byteLength":36,"extensions":{"EXT_meshopt_compression":
                {"buffer":0,"byteLength":{{packed.Length}},"byteStride":12,"count":{{count}},"mode":"ATTRIBUTES"} } }],
            "accessors":[{"bufferView":0,"componentType":5126,"count":3,"type":"VEC3"}],
            "meshes":[{"primitives":[{"attributes":{"POSITION":0} }]}],"nodes":[{"mesh":0}]}
            """), false);
    }

    /// <summary>
    /// The accessors have no view of their own and only describe what unpacking gives: four corners
    /// and six indices, so two triangles. Inside the extension the numbers are Draco's own list
    /// ids, not accessors, so NORMAL is accessor 1 but id 2, and the named list is accessor 2 but
    /// id 1. Positions that aren't floats are marked as normalised, which makes 32767 stand for 1.
    /// </summary>
    private void WriteDraco(byte[] packed, string list, int kind = 5126)
    {
        m_files.CreateFolder("/all/model");
        m_files.Write("/all/model/a.bin", packed, false);
        m_files.Write(k_path, Encoding.UTF8.GetBytes($$"""
            {"asset":{"version":"2.0"},"extensionsRequired":["KHR_draco_mesh_compression"],
            "buffers":[{"uri":"a.bin","byteLength":{{packed.Length}}}],"bufferViews":[{"buffer":0,"byteLength":{{packed.Length}}}],
            "accessors":[{"componentType":{{kind}},"normalized":{{(kind == 5126 ? "false" : "true")}},"count":4,"type":"VEC3"},
                {"componentType":5126,"count":4,"type":"VEC3"},
                {"componentType":5126,"count":4,"type":"VEC2"},{"componentType":5123,"count":6,"type":"SCALAR"}],
            "meshes":[{"primitives":[{"attributes":{"POSITION":0,"NORMAL":1,"{{list}}":2},"indices":3,
                "extensions":{"KHR_draco_mesh_compression":{"bufferView":0,"attributes":{"POSITION":0,"NORMAL":2,"{{list}}":1} } } }]}],
            "nodes":[{"mesh":0}]}
            """), false);
    }
}
