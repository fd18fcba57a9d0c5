using System.Numerics;
using System.Runtime.InteropServices;
using System.Text.Json.Nodes;
using SharpGLTF.Schema2;
using static Platform.Models.Gltf.PackedNumbers;

namespace Platform.Models.Gltf;

/// <summary>A part of a mesh that is packed with Draco as a whole. Its lists of numbers get a buffer of their own.</summary>
/// <param name="View">Where it is packed.</param>
/// <param name="Buffer">Places, normals, texture points and corners, one list behind the other.</param>
internal sealed record DracoPart(int View, int Buffer, int Vertices, int Corners) : I_PackedPart
{
    internal const string k_extension = "KHR_draco_mesh_compression";

    /// <summary>Each takes a process.</summary>
    private const int k_most = 1000;

    private const int k_bytesOfVertex = 32, k_bytesOfCorner = 4;
    private const int k_float = 5126, k_number = 5125;

    /// <summary>What the decoder gives, with its place in the bytes of all vertices.</summary>
    private static readonly Dictionary<string, (int First, int Size)> s_lists = new()
    {
        ["POSITION"] = (0, 12),
        ["NORMAL"] = (12, 12),
        ["TEXCOORD_0"] = (24, 8),
    };

    /// <exception cref="ModelException">It holds more than the decoder gives, or far too many parts.</exception>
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
                if (found.Count > k_most)
                    throw new ModelException(DracoDecoder.k_needed);
            }
    }

    public void Unpack(ModelRoot root)
    {
        Span<byte> room = root.LogicalBuffers[Buffer].Content.AsSpan();
        byte[] shape = DracoDecoder.Decode(root.LogicalBufferViews[View].Content, room.Length);
        DecodedShape.Read(shape, Part<Vector3>(room, "POSITION"), Part<Vector3>(room, "NORMAL"), Part<Vector2>(room, "TEXCOORD_0"),
            MemoryMarshal.Cast<byte, int>(room[(Vertices * k_bytesOfVertex)..]));
    }

    private Span<T> Part<T>(Span<byte> room, string list) where T : struct =>
        MemoryMarshal.Cast<byte, T>(room.Slice(Vertices * s_lists[list].First, Vertices * s_lists[list].Size));

    private static JsonObject? FindEmpty(JsonObject[] lists, JsonNode? number) =>
        lists.ElementAtOrDefault((int?)number ?? -1) is { } list && list["bufferView"] is null ? list : null;

    private void MakeRoom(JsonObject model, JsonObject[] lists, JsonObject names, JsonObject corners)
    {
        long forVertices = (long)Vertices * k_bytesOfVertex, size = forVertices + (long)Corners * k_bytesOfCorner;
        ((JsonArray)model["buffers"]!).Add(new JsonObject { ["uri"] = AddressOfEmpty(size), ["byteLength"] = size });
        foreach ((string name, JsonNode? number) in names.ToArray())
            if (FindEmpty(lists, number) is not { } list)
                continue;
            else if (s_lists.TryGetValue(name, out (int First, int Size) place))
                Place(list, k_float, (long)Vertices * place.First, (long)Vertices * place.Size);
            else if (name == "TANGENT")
                names.Remove(name);
            else
                throw new ModelException(DracoDecoder.k_needed);
        Place(corners, k_number, forVertices, size - forVertices);

        void Place(JsonObject list, int kind, long first, long length)
        {
            var views = (JsonArray)model["bufferViews"]!;
            views.Add(new JsonObject { ["buffer"] = Buffer, ["byteOffset"] = first, ["byteLength"] = length });
            (list["bufferView"], list["byteOffset"], list["componentType"], list["normalized"]) = (views.Count - 1, 0, kind, false);
        }
    }
}
