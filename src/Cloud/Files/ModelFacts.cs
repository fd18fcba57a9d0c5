using System.Buffers.Binary;
using System.IO.Compression;
using System.Text;

namespace Cloud.Files;

/// <summary>What is in a model that somebody brought: a GLB, or a zip with a glTF.</summary>
internal readonly record struct ModelFacts(int Vertices, int Faces, int Animations)
{
    private const int k_largestDescription = 64 * 1024 * 1024;
    private const int k_headOfGlb = 20;

    /// <summary>Nothing for what can't be read.</summary>
    internal static ModelFacts Of(Stream model)
    {
        try
        {
            return ReadDescription(model) is { } description ? Count(Json.Parse(description)) : default;
        }
        catch (Exception e) when (e is InvalidDataException or EndOfStreamException or OverflowException)
        {
            return default;
        }
    }

    private static string? ReadDescription(Stream model)
    {
        byte[] head = new byte[k_headOfGlb];
        model.ReadExactly(head);
        if (head.AsSpan().StartsWith("glTF"u8))
            return Read(model, BinaryPrimitives.ReadUInt32LittleEndian(head.AsSpan(12)));
        model.Position = 0;
        using var archive = new ZipArchive(model, ZipArchiveMode.Read, leaveOpen: true);
        if (archive.Entries.FirstOrDefault(entry => entry.Name.EndsWith(".gltf", StringComparison.OrdinalIgnoreCase)) is { } entry)
        {
            using Stream text = entry.Open();
            return Read(text, entry.Length);
        }
        return null;
    }

    private static string? Read(Stream stream, long length)
    {
        if (length > k_largestDescription)
            return null;
        byte[] text = new byte[length];
        stream.ReadExactly(text);
        return Encoding.UTF8.GetString(text);
    }

    private static ModelFacts Count(Json model)
    {
        int[] lengths = [.. model["accessors"].Items.Select(accessor => accessor["count"].Number)];
        Json[] parts = [.. model["meshes"].Items.SelectMany(mesh => mesh["primitives"].Items)];
        return new ModelFacts(parts.Sum(Vertices), parts.Sum(part => (part["indices"].Exists ? LengthOf(part["indices"]) : Vertices(part)) / 3), model["animations"].Items.Count());

        int Vertices(Json part) => LengthOf(part["attributes"]["POSITION"]);
        int LengthOf(Json accessor) => accessor.Exists ? lengths.ElementAtOrDefault(accessor.Number) : 0;
    }
}
