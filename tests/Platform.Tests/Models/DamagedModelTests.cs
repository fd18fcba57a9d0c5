/*
 * Feeds GltfReader.Read with broken, forbidden and merely careless files and checks its answer: a
 * ModelException that says what is wrong, or a plan of what can be shown. The files lie in
 * m_files, where the constructor makes the model's folder. Texts are put together from k_start,
 * which opens the object, then k_buffer and the test's own part, and are closed by k_shown or the
 * test. One test damages whole samples by chance instead, and there any exception will do.
 */
using System.Buffers.Binary;
using System.Diagnostics;
using System.Text;
using Platform.Models;
using Platform.Models.Gltf;
using Platform.Storage;
using Tests.Models;

namespace Platform.Tests.Models;

/// <summary>Models come from strangers: a bad one ends in an exception, never in a crash, a wait or a full memory.</summary>
public sealed class DamagedModelTests
{
    private const string k_path = "/all/model/scene.gltf";
    private const string k_start = """{"asset":{"version":"2.0"},""";
    /// <summary>
    /// 36 bytes hold one triangle: three places of three floats. Tests that use it write an a.bin
    /// of at least that size.
    /// </summary>
    private const string k_buffer = """ "buffers":[{"uri":"a.bin","byteLength":36}],"bufferViews":[{"buffer":0,"byteLength":36}],""";
    private const string k_shown = """ "meshes":[{"primitives":[{"attributes":{"POSITION":0}}]}],"nodes":[{"mesh":0}]}""";

    private readonly MemoryFiles m_files = new();

    public DamagedModelTests() => m_files.CreateFolder("/all/model");

    /// <summary>
    /// The seed is fixed, so the short run tests the first 300 files of the long one.
    /// </summary>
    private static int Files => Environment.GetEnvironmentVariable("BRELUN_LONG_TESTS") == "1" ? 10_000 : 300;

    [Fact]
    public void Damaged_files_end_quickly_and_take_little_memory()
    {
        const long most = 400 * 1024 * 1024;
        var random = new Random(7);
        // Written once. Damage works on copies, so each round starts from a sound sample.
        byte[][] whole = [.. SampleModels.s_all.Keys.Select(SampleModels.Write)];
        const string path = "/all/model/scene.glb";
        for (int i = 0; i < Files; i++)
        {
            m_files.Write(path, Damage(whole[random.Next(whole.Length)], random), false);
            // Counts all that this thread allocates, even what is collected again, so the limit is
            // on the sum and not on the peak. It starts after the file is written, which leaves
            // out the cost of damaging it.
            long before = GC.GetAllocatedBytesForCurrentThread(), start = Stopwatch.GetTimestamp();
            // A file may also be read without an exception, as some damage does no harm. What
            // fails the test is too much memory, too much time, or a crash that can't be caught.
            try
            {
                GltfReader.Read(m_files, path);
            }
            catch (Exception)
            {
                // As it should be.
            }
            Assert.True(GC.GetAllocatedBytesForCurrentThread() - before < most, $"File {i} takes too much memory");
            Assert.True(Stopwatch.GetElapsedTime(start) < TimeSpan.FromSeconds(10), $"File {i} takes too long");
        }
    }

    /// <summary>
    /// The exception has to be a ModelException; one of another kind, such as for a bad index,
    /// fails the test. A billion places of 12 bytes would take 12 GB, so the count must be refused
    /// before memory is taken for it.
    /// </summary>
    [Theory]
    [InlineData("a billion places in 36 bytes", k_start + k_buffer + """ "accessors":[{"componentType":5126,"count":1000000000,"type":"VEC3"}],""" + k_shown)]
    [InlineData("nodes in a circle", k_start + """ "nodes":[{"children":[1]},{"children":[0]}],"scenes":[{"nodes":[0]}]}""")]
    [InlineData("a node below two others", k_start + """ "nodes":[{"children":[2]},{"children":[2]},{}],"scenes":[{"nodes":[0,1]}]}""")]
    [InlineData("a file above the model's folder", k_start + """ "buffers":[{"uri":"../secret.bin","byteLength":36}]}""")]
    [InlineData("the same, written otherwise", k_start + """ "buffers":[{"uri":"%2e%2e/secret.bin","byteLength":36}]}""")]
    [InlineData("a file of the system", k_start + """ "buffers":[{"uri":"/etc/passwd","byteLength":36}]}""")]
    [InlineData("packed meshes", k_start + """ "extensionsRequired":["EXT_new_compression"]}""")]
    [InlineData("nothing to see", k_start + """ "nodes":[{"name":"Empty"}]}""")]
    public void What_cant_or_mustnt_be_read_is_refused(string what, string text)
    {
        // The forbidden file exists and has the right size, so a reader that followed the path
        // would find it and the test would notice.
        m_files.Write("/all/secret.bin", new byte[36], false);
        m_files.Write("/all/model/a.bin", new byte[36], false);
        m_files.Write(k_path, Encoding.UTF8.GetBytes(text), false);

        Assert.True(Record.Exception(() => GltfReader.Read(m_files, k_path)) is ModelException, what);
    }

    /// <summary>
    /// Paths start at the folder of scene.gltf, but root sets the limit: "../a.bin" is
    /// /all/model/a.bin and allowed. /all/model2 lies outside, though its name starts with the same
    /// letters as the root, so comparing bare text isn't enough.
    /// </summary>
    [Theory]
    [InlineData("../a.bin", true)]
    [InlineData("../../secret.bin", false)]
    [InlineData("../../model2/a.bin", false)]
    public void Files_of_a_packed_model_may_lie_anywhere_in_its_package(string file, bool isInPackage)
    {
        const string path = "/all/model/source/scene.gltf";
        foreach (string folder in (string[])["/all/model/source", "/all/model2"])
            m_files.CreateFolder(folder);
        // All three exist, so whether reading succeeds depends on the root alone.
        foreach (string other in (string[])["/all/secret.bin", "/all/model/a.bin", "/all/model2/a.bin"])
            m_files.Write(other, new byte[36], false);
        m_files.Write(path, Encoding.UTF8.GetBytes(k_start + k_buffer.Replace("a.bin", file)
            + """ "accessors":[{"bufferView":0,"componentType":5126,"count":3,"type":"VEC3"}],""" + k_shown), false);
        Assert.Equal(isInPackage, Record.Exception(() => GltfReader.Read(m_files, path, root: "/all/model")) is null);
    }

    /// <summary>
    /// The first text is a binary header that promises 257 bytes (1 + 256) in a file of 12. The
    /// first one for glTF 1 has the right length of 12 but version 1.
    /// </summary>
    [Theory]
    [InlineData("The end of its file is missing", "glTF\u0002\0\0\0\u0001\u0001\0\0")]
    [InlineData("Its description can't be read", k_start + """ "nodes":[""")]
    [InlineData("lost.bin is missing", k_start + """ "buffers":[{"uri":"parts/lost.bin","byteLength":36}]}""")]
    [InlineData("Its numbers don't fit together", k_start + k_buffer + """ "accessors":[{"bufferView":7,"componentType":5126,"count":3,"""
        + """ "type":"VEC3"}],""" + k_shown)]
    [InlineData("It is glTF 1", "glTF\u0001\0\0\0\u000C\0\0\0")]
    [InlineData("It is glTF 1", """{"asset":{"version":"1.0"}}""")]
    [InlineData("It is compressed with EXT_new", k_start + """ "extensionsRequired":["EXT_new_compression"]}""")]
    public void A_refusal_says_what_is_wrong(string words, string text)
    {
        m_files.Write("/all/model/a.bin", new byte[36], false);
        // The name ends in .gltf even where the content is binary, so the reader has to go by the
        // first bytes.
        m_files.Write(k_path, Encoding.UTF8.GetBytes(text), false);
        Assert.Contains(words, Assert.Throws<ModelException>(() => GltfReader.Read(m_files, k_path)).Message);
    }

    /// <summary>
    /// Each text goes into the same sound model of one triangle, so its own oddity is the one thing
    /// that could stop the reader.
    /// </summary>
    [Theory]
    [InlineData("empty lists", """ "cameras":[],"nodes":[{"mesh":0,"children":[]}]""")]
    [InlineData("null, a comment and a comma too many", """ "materials":null, /* one */ "nodes":[{"mesh":0},]""")]
    [InlineData("a whole number with a point", """ "nodes":[{"mesh":0.0}]""")]
    [InlineData("a lamp that nobody announced", """ "nodes":[{"mesh":0}],"extensions":{"KHR_lights_punctual":{"lights":[{"type":"spot"}]}}""")]
    [InlineData("an effect that it calls necessary", """ "nodes":[{"mesh":0}],"extensionsRequired":["KHR_materials_sheen"]""")]
    [InlineData("a lamp that it calls necessary", """ "nodes":[{"mesh":0}],"extensionsRequired":["KHR_lights_punctual"]""")]
    [InlineData("a motion without numbers", """ "nodes":[{"mesh":0}],"animations":[{"channels":[{"sampler":0,"target":"""
        + """{"node":0,"path":"weights"}}],"samplers":[{"input":0,"output":0}]}]""")]
    [InlineData("a skewed node", """ "nodes":[{"mesh":0,"matrix":[1,0,0,0, 1,1,0,0, 0,0,1,0, 0,0,0,1]}]""")]
    public void Careless_files_are_shown_all_the_same(string what, string text)
    {
        m_files.Write("/all/model/a.bin", new byte[36], false);
        m_files.Write(k_path, Encoding.UTF8.GetBytes(k_start + k_buffer
            + """ "accessors":[{"bufferView":0,"componentType":5126,"count":3,"type":"VEC3"}],"meshes":[{"primitives":"""
            + """[{"attributes":{"POSITION":0}}]}],""" + text + "}"), false);

        // All bytes are zero, so the three corners lie in one point. The triangle counts
        // nevertheless.
        Assert.True(GltfReader.Read(m_files, k_path).TriangleCount == 1, what);
    }

    [Fact]
    public void Bad_corners_and_places_are_left_out()
    {
        // Three places of 12 bytes, then six corner numbers of 2 bytes.
        byte[] numbers = new byte[36 + 12];
        // The places become (NaN, 0, 0), (1, 0, 0) and (0, 1, 0): byte 12 is x of the second, byte
        // 28 is y of the third.
        BinaryPrimitives.WriteSingleLittleEndian(numbers, float.NaN);
        BinaryPrimitives.WriteSingleLittleEndian(numbers.AsSpan(12), 1);
        BinaryPrimitives.WriteSingleLittleEndian(numbers.AsSpan(28), 1);
        // The first triangle is whole, the second asks for a tenth place.
        ushort[] corners = [0, 1, 2, 0, 1, 9];
        for (int i = 0; i < corners.Length; i++)
            BinaryPrimitives.WriteUInt16LittleEndian(numbers.AsSpan(36 + i * 2), corners[i]);
        m_files.Write("/all/model/a.bin", numbers, false);
        m_files.Write(k_path, Encoding.UTF8.GetBytes(k_start + """
            "buffers":[{"uri":"a.bin","byteLength":48}],"bufferViews":[{"buffer":0,"byteLength":36},{"buffer":0,"byteOffset":36,"byteLength":12}],
            "accessors":[{"bufferView":0,"componentType":5126,"count":3,"type":"VEC3"},{"bufferView":1,"componentType":5123,"count":6,"type":"SCALAR"}],
            "meshes":[{"primitives":[{"attributes":{"POSITION":0},"indices":1}]}],"nodes":[{"mesh":0}]}
            """), false);

        ModelPlan plan = GltfReader.Read(m_files, k_path);

        Assert.Equal(1, plan.TriangleCount);
        // NaN would spread through the bounds if it got in. Without it x goes from 0 to 1.
        Assert.Equal(1, plan.Nodes[0].Mesh!.Bounds.Size.X);
    }

    /// <summary>
    /// Returns a damaged copy of a binary glTF file, in one of four ways with equal chance.
    /// </summary>
    private static byte[] Damage(byte[] file, Random random)
    {
        byte[] result = [.. file];
        // The file's header takes 12 bytes, then come the length of the text, its kind, and at
        // byte 20 the text itself. This is where the text ends.
        int text = 20 + BitConverter.ToInt32(file, 12);
        switch (random.Next(4))
        {
            case 0:
                // Cuts the file off anywhere, even to nothing.
                return result[..random.Next(result.Length)];
            case 1:
                // Hits any part, the header and its lengths included.
                for (int i = 0; i < 8; i++)
                    result[random.Next(result.Length)] = (byte)random.Next(256);
                return result;
            // Lengths stay true, as digits just replace digits. Of 200 places tried, those with a
            // digit change one time in 20, so 10 at the very most are to be expected.
            case 2:
                // Other numbers in sound text reach much further in.
                for (int i = 0; i < 200; i++)
                    if (random.Next(20, text) is var at && char.IsAsciiDigit((char)result[at]) && random.Next(20) == 0)
                        result[at] = (byte)('0' + random.Next(10));
                return result;
            default:
                return WithLongerNumber(result, text, random);
        }
    }

    /// <summary>
    /// Makes one number in the text negative or much larger, then mends the lengths around it. The
    /// text needs at least one digit.
    /// </summary>
    private static byte[] WithLongerNumber(byte[] file, int textEnd, Random random)
    {
        // Drops the spaces that filled up the text; the right number is added again below.
        string text = Encoding.UTF8.GetString(file, 20, textEnd - 20).TrimEnd();
        int[] digits = [.. Enumerable.Range(0, text.Length).Where(i => char.IsAsciiDigit(text[i]))];
        // Goes in before a digit: 36 may become -36 or 99936. Between two digits a minus breaks
        // the text instead, which is damage too.
        text = text.Insert(digits[random.Next(digits.Length)], random.Next(2) == 0 ? "-" : "99999999"[..random.Next(1, 9)]);
        // The format wants parts in multiples of 4 bytes: 21 characters are filled up with spaces
        // to 24.
        byte[] changed = Encoding.UTF8.GetBytes(text.PadRight((text.Length + 3) / 4 * 4));
        byte[] result = [.. file[..20], .. changed, .. file[textEnd..]];
        // Whole length at byte 8, length of the text at 12. With the old ones the reader could
        // stop at the header and not get to the changed number.
        BitConverter.TryWriteBytes(result.AsSpan(8), result.Length);
        BitConverter.TryWriteBytes(result.AsSpan(12), changed.Length);
        return result;
    }
}
