using System.Globalization;
using System.Text.Json.Nodes;
using SharpGLTF.Schema2;

namespace Platform.Models.Gltf;

/// <summary>A list of numbers that a model holds in a packed form, as programs write it that make files small for the web.</summary>
/// <param name="Source">Buffer, first byte and length of what is packed.</param>
/// <param name="Target">Where the model keeps room free for the numbers.</param>
internal sealed record PackedNumbers((int Buffer, int First, int Length) Source, (int Buffer, int First, int Length) Target, MeshUnpacker Unpacker)
    : I_PackedPart
{
    internal static readonly string[] s_extensions = ["EXT_meshopt_compression", "KHR_meshopt_compression"];

    /// <summary>Stands for the address of a buffer that is still to be filled, and its size follows.</summary>
    private const string k_empty = "to-be-unpacked-";

    internal static void Find(JsonObject model, List<I_PackedPart> found)
    {
        JsonObject[] buffers = ObjectsIn(model, "buffers");
        bool[] areEmpty = Array.ConvertAll(buffers, buffer => buffer["uri"] is null && ExtensionOf(buffer)?["fallback"] is not null);
        for (int i = 0; i < buffers.Length; i++)
            if (areEmpty[i])
                buffers[i]["uri"] = AddressOfEmpty(Number(buffers[i], "byteLength"));
        foreach (JsonObject view in ObjectsIn(model, "bufferViews"))
            if (ExtensionOf(view) is { } packed && areEmpty.ElementAtOrDefault(Number(view, "buffer")))
                found.Add(new PackedNumbers(Range(packed), Range(view),
                    new MeshUnpacker($"{packed["mode"]}", $"{packed["filter"]}", Number(packed, "count"), Number(packed, "byteStride"))));
    }

    internal static string AddressOfEmpty(long size) => k_empty + size.ToString(CultureInfo.InvariantCulture);

    /// <summary>Size of a buffer that has no file because it is to be filled; else null.</summary>
    internal static int? SizeOfEmpty(string address) =>
        address.StartsWith(k_empty, StringComparison.Ordinal) && int.TryParse(address.AsSpan(k_empty.Length), out int size) && size >= 0 ? size : null;

    public void Unpack(ModelRoot root) => Unpacker.Unpack(Part(root, Source), Part(root, Target));

    private static Span<byte> Part(ModelRoot root, (int Buffer, int First, int Length) range) =>
        root.LogicalBuffers[range.Buffer].Content.AsSpan(range.First, range.Length);

    internal static JsonObject[] ObjectsIn(JsonObject model, string name) =>
        [.. (model[name] as JsonArray ?? []).Select(part => part as JsonObject ?? [])];

    private static JsonNode? ExtensionOf(JsonObject part) => s_extensions.Select(name => part["extensions"]?[name]).FirstOrDefault(found => found is not null);

    private static (int Buffer, int First, int Length) Range(JsonNode part) => (Number(part, "buffer"), Number(part, "byteOffset"), Number(part, "byteLength"));

    internal static int Number(JsonNode part, string name) => (int?)part[name] ?? 0;
}
