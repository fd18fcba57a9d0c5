using System.Buffers.Binary;
using System.Text.Json;
using System.Text.Json.Nodes;
using Platform.Models;
using Platform.Storage;

namespace Brelun.Content;

/// <summary>A model whose numbers and pictures may lie beside it in files of their own. It gets those that are dropped with it, and no others.</summary>
internal static class LooseModel
{
    private const string k_text = ".gltf", k_binary = ".glb";
    private const int k_placeOfLength = 12, k_headOfBinary = 20;

    private static readonly JsonDocumentOptions s_lenient = new() { AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip };

    internal static bool IsOne(string path) => Ends(path, k_text) || Ends(path, k_binary);

    /// <summary>The dropped files that belong to a model among them; several may share one. For workers.</summary>
    internal static HashSet<string> FindParts(string[] dropped)
    {
        var parts = new HashSet<string>();
        foreach (string model in dropped.Length > 1 ? dropped.Where(IsOne) : [])
            try
            {
                parts.UnionWith(FilesNamedIn(DroppedFiles.Read(model)).Select(part => Find(part.Name, dropped)).OfType<string>());
            }
            catch (RefusalException)
            {
                // Told when it is brought.
            }
        return parts;
    }

    /// <summary>The model with its parts as one file. For workers.</summary>
    /// <exception cref="RefusalException">Its numbers are missing, or it is no model.</exception>
    internal static byte[] Pack(string path, string[] dropped)
    {
        byte[] model = DroppedFiles.Read(path);
        var packed = new List<(string Name, byte[] Content)>();
        foreach ((string name, bool isNeeded) in FilesNamedIn(model))
            if (Find(name, dropped) is { } file)
                packed.Add((name, DroppedFiles.Read(file)));
            else if (isNeeded)
                throw new RefusalException(PackedModel.TellMissing(name));
        if (packed.Count == 0 && !Ends(path, k_text))
            return model;
        packed.Add(($"scene{Path.GetExtension(path).ToLowerInvariant()}", model));
        return Archives.Pack(packed);
    }

    /// <summary>It may lie in a folder of the model, which isn't known here.</summary>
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
            throw new RefusalException("There is no<br>3D model in it");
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
