using System.Runtime.InteropServices;
using System.Text.Json.Nodes;
using SharpGLTF.Schema2;
using static Platform.Models.Gltf.PackedNumbers;

namespace Platform.Models.Gltf;

/// <summary>A part of a mesh that is packed with Draco as a whole. Its lists of numbers get a buffer of their own.</summary>
/// <param name="View">Where it is packed.</param>
/// <param name="Buffer">Its lists, one behind the other, and then the corners.</param>
internal sealed record DracoPart(int View, int Buffer, int Vertices, int Corners) : I_PackedPart
{
    internal const string k_extension = "KHR_draco_mesh_compression";

    /// <summary>Packed parts that a model may have: each takes a process.</summary>
    private const int k_mostParts = 1000;

    private const int k_float = 5126, k_number = 5125, k_byte = 5121, k_bytesOfCorner = 4;

    /// <summary>Numbers by which whole numbers that stand for parts of 1 are divided, by their kind.</summary>
    private static readonly Dictionary<int, float> s_largest = new() { [5120] = 127, [5121] = 255, [5122] = 32767, [5123] = 65535 };

    /// <summary>
    /// Kind, type and bytes of what is found for each vertex. The decoder doesn't give bones: everything hangs on the first one, which
    /// puts it where it belongs.
    /// </summary>
    private static readonly Dictionary<string, (int Kind, string Type, int Size)> s_lists = new()
    {
        ["POSITION"] = (k_float, "VEC3", 12),
        ["NORMAL"] = (k_float, "VEC3", 12),
        ["TEXCOORD_0"] = (k_float, "VEC2", 8),
        ["COLOR_0"] = (k_float, "VEC4", 16),
        ["JOINTS_0"] = (k_byte, "VEC4", 4),
        ["WEIGHTS_0"] = (k_byte, "VEC4", 4),
    };

    /// <summary>Where in the buffer a list begins.</summary>
    private readonly Dictionary<string, int> m_places = [];

    /// <summary>What a whole number in it stands for.</summary>
    private readonly Dictionary<string, float> m_units = [];

    public string? Flaw { get; private set; }

    /// <exception cref="ModelException">It has far too many parts.</exception>
    internal static void Find(JsonObject model, List<I_PackedPart> found)
    {
        JsonObject[] lists = ObjectsIn(model, "accessors");
        foreach (JsonObject part in ObjectsIn(model, "meshes").SelectMany(static mesh => ObjectsIn(mesh, "primitives")))
            // Some bring the same numbers unpacked, or share them with another part.
            if (part["extensions"]?[k_extension] is JsonObject packed && part["attributes"] is JsonObject names
                && FindEmpty(lists, part["indices"]) is { } corners && FindEmpty(lists, names["POSITION"]) is { } places)
            {
                var made = new DracoPart(Number(packed, "bufferView"), ObjectsIn(model, "buffers").Length,
                    Number(places, "count"), Number(corners, "count"));
                made.MakeRoom(model, lists, names, corners);
                found.Add(made);
                if (found.Count > k_mostParts)
                    throw new ModelException(DracoDecoder.k_needed);
            }
        if (found.OfType<DracoPart>().Any(static part => part.m_places.ContainsKey("JOINTS_0")))
            model.Remove("animations");
    }

    public void Unpack(ModelRoot root)
    {
        byte[] room = root.LogicalBuffers[Buffer].Content;
        ReadOnlySpan<byte> packed = root.LogicalBufferViews[View].Content;
        var shape = new ShapeRoom(Part<Vector3>(room, "POSITION"), Part<Vector3>(room, "NORMAL"), Part<Vector2>(room, "TEXCOORD_0"),
            Part<Vector4>(room, "COLOR_0"), MemoryMarshal.Cast<byte, int>(room.AsSpan(room.Length - Corners * k_bytesOfCorner)));
        // What it isn't told is white.
        shape.Colours.Fill(Vector4.One);
        Part<uint>(room, "WEIGHTS_0").Fill(byte.MaxValue);
        if (!DecodedShape.Read(DracoDecoder.Decode(packed, room.Length, "ply"), shape))
        {
            WrittenShape.Read(DracoDecoder.Decode(packed, room.Length, "obj"), shape);
            foreach ((string list, float unit) in m_units)
                foreach (ref float number in Part<float>(room, list))
                    number *= unit;
            if (m_places.ContainsKey("COLOR_0"))
                Flaw ??= "Its own colours can't be read";
        }
    }

    private Span<T> Part<T>(byte[] room, string list) where T : struct =>
        m_places.TryGetValue(list, out int first) ? MemoryMarshal.Cast<byte, T>(room.AsSpan(first, Vertices * s_lists[list].Size)) : [];

    private static JsonObject? FindEmpty(JsonObject[] lists, JsonNode? number) =>
        lists.ElementAtOrDefault((int?)number ?? -1) is { } list && list["bufferView"] is null ? list : null;

    private void MakeRoom(JsonObject model, JsonObject[] lists, JsonObject names, JsonObject corners)
    {
        var views = (JsonArray)model["bufferViews"]!;
        long size = 0;
        foreach ((string name, JsonNode? number) in names.ToArray())
            if (FindEmpty(lists, number) is not { } list)
                continue;
            else if (s_lists.TryGetValue(name, out (int Kind, string Type, int Size) known))
            {
                m_places[name] = (int)size;
                if (name is "POSITION" or "NORMAL" or "TEXCOORD_0" && (bool?)list["normalized"] == true
                    && s_largest.TryGetValue(Number(list, "componentType"), out float largest))
                    m_units[name] = 1 / largest;
                list["type"] = known.Type;
                Place(list, known.Kind, (long)Vertices * known.Size, isShare: name == "WEIGHTS_0");
            }
            else
                names.Remove(name);
        Place(corners, k_number, (long)Corners * k_bytesOfCorner, isShare: false);
        ((JsonArray)model["buffers"]!).Add(new JsonObject { ["uri"] = AddressOfEmpty(size), ["byteLength"] = size });
        if (m_places.ContainsKey("JOINTS_0"))
            Flaw = "It stands still:<br>Draco hides how it moves";

        void Place(JsonObject list, int kind, long length, bool isShare)
        {
            views.Add(new JsonObject { ["buffer"] = Buffer, ["byteOffset"] = size, ["byteLength"] = length });
            (list["bufferView"], list["byteOffset"], list["componentType"], list["normalized"]) = (views.Count - 1, 0, kind, isShare);
            size += length;
        }
    }
}
