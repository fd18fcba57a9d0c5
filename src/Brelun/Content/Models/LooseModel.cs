using System.Text.Json;
using System.Text.Json.Nodes;
using Platform.Storage;

namespace Brelun.Content;

/// <summary>A model as text, whose numbers and pictures are in it or lie beside it in files of their own.</summary>
internal static class LooseModel
{
    internal static bool IsOne(string path) => Path.GetExtension(path).Equals(".gltf", StringComparison.OrdinalIgnoreCase);

    /// <summary>Packs it with those of the dropped files that it names, and with no others. For workers.</summary>
    /// <exception cref="RefusalException">Some are missing, or it is no model.</exception>
    internal static (byte[] Archive, string[] Used) Pack(string path, string[] dropped)
    {
        byte[] text = DroppedFiles.Read(path);
        var used = new List<string> { path };
        var packed = new List<(string Name, byte[] Content)> { (SketchfabNetworkObject.k_expectedFile, text) };
        foreach (string name in FilesNamedIn(text))
        {
            // It may lie in a folder of the model, which isn't known here.
            string file = Array.Find(dropped, file => Path.GetFileName(file) == Path.GetFileName(name))
                ?? throw new RefusalException("Files of this model are missing:<br>drop them with it, or a zip of its folder");
            used.Add(file);
            packed.Add((name, DroppedFiles.Read(file)));
        }
        return (Archives.Pack(packed), [.. used]);
    }

    private static IEnumerable<string> FilesNamedIn(byte[] text)
    {
        try
        {
            var options = new JsonDocumentOptions { AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip };
            JsonNode? model = JsonNode.Parse(text, documentOptions: options);
            return [.. new[] { "buffers", "images" }
                .SelectMany(list => model?[list] as JsonArray ?? [])
                .Select(part => (string?)part?["uri"])
                .Where(address => address?.StartsWith("data:", StringComparison.Ordinal) == false)
                .Select(address => Uri.UnescapeDataString(address!).Replace('\\', '/'))
                .Distinct()];
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException)
        {
            throw new RefusalException("There is no<br>3D model in it");
        }
    }
}
