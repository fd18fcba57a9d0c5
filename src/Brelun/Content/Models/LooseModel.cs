using System.Buffers.Binary;
using System.Text.Json;
using System.Text.Json.Nodes;
using Platform.Models;
using Platform.Storage;

namespace Brelun.Content;

/// <summary>A model whose numbers and pictures may lie beside it in files of their own. It gets those that are dropped with it, and no others.</summary>
[AnyThread]
internal sealed class LooseModel
{
    private const string k_text = ".gltf", k_binary = ".glb";
    private const int k_placeOfLength = 12, k_headOfBinary = 20;

    private static readonly JsonDocumentOptions s_lenient = new() { AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip };

    private readonly string m_path;
    private readonly byte[] m_file;
    private readonly (string Name, bool IsNeeded)[] m_parts;

    /// <exception cref="RefusalException">It can't be read, or is no model.</exception>
    internal LooseModel(string path)
    {
        (m_path, m_file) = (path, DroppedFiles.Read(path));
        m_parts = FilesNamedIn(m_file);
    }

    internal static bool IsOne(string path) => Ends(path, k_text) || Ends(path, k_binary);

    /// <summary>The models among files that were dropped together, by path. One alone can wait.</summary>
    internal static Dictionary<string, LooseModel> ReadAll(string[] dropped)
    {
        var models = new Dictionary<string, LooseModel>();
        foreach (string path in dropped.Length > 1 ? dropped.Where(IsOne) : [])
            try
            {
                models[path] = new LooseModel(path);
            }
            catch (RefusalException)
            {
                // Told when it is brought.
            }
        return models;
    }

    /// <summary>The dropped files that belong to it; several models may share one.</summary>
    internal IEnumerable<string> FindParts(string[] dropped) => m_parts.Select(part => Find(part.Name, dropped)).OfType<string>();

    /// <summary>The model with its parts as one file.</summary>
    /// <exception cref="RefusalException">Its numbers are missing.</exception>
    internal byte[] Pack(string[] dropped)
    {
        var packed = new List<(string Name, byte[] Content)>();
        foreach ((string name, bool isNeeded) in m_parts)
            if (Find(name, dropped) is { } file)
                packed.Add((name, DroppedFiles.Read(file)));
            else if (isNeeded)
                throw new RefusalException(PackedModel.TellMissing(name));
        if (packed.Count == 0 && !Ends(m_path, k_text))
            return m_file;
        packed.Add(($"scene{Path.GetExtension(m_path).ToLowerInvariant()}", m_file));
        return Archives.Pack(packed);
    }

    /// <summary>The dropped file with this name, whatever folder of the model the name gives: that isn't known here.</summary>
    private static string? Find(string name, string[] dropped) =>
        Array.Find(dropped, file => Path.GetFileName(file).Equals(Path.GetFileName(name), StringComparison.OrdinalIgnoreCase));

    private static (string Name, bool IsNeeded)[] FilesNamedIn(byte[] model)
    {
        try
        {
            JsonNode? text = JsonNode.Parse(TextOf(model).TrimStart("\uFEFF"u8), documentOptions: s_lenient);
            return [.. new[] { "buffers", "images" }.SelectMany(list => (text?[list] as JsonArray ?? [])
                .Select(part => (string?)part?["uri"])
                .Where(static address => address?.StartsWith("data:", StringComparison.Ordinal) == false)
                .Select(address => (Uri.UnescapeDataString(address!).Replace('\\', '/'), list == "buffers")))
                .Distinct()];
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException)
        {
            throw new RefusalException("There is no GLB<br>or glTF model in it");
        }
    }

    private static ReadOnlySpan<byte> TextOf(ReadOnlySpan<byte> model)
    {
        if (!model.StartsWith("glTF"u8) || model.Length < k_headOfBinary)
            return model;
        ReadOnlySpan<byte> text = model[k_headOfBinary..];
        return text[..(int)Math.Min(BinaryPrimitives.ReadUInt32LittleEndian(model[k_placeOfLength..]), (uint)text.Length)];
    }

    private static bool Ends(string path, string extension) => path.EndsWith(extension, StringComparison.OrdinalIgnoreCase);
}
