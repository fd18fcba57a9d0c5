using System.Buffers.Binary;
using System.IO.Compression;
using System.Text;
using Platform.Models;
using Platform.Storage;

namespace Cloud.Files;

/// <summary>What is in a model that somebody brought: a GLB, or a zip with a glTF.</summary>
internal readonly record struct ModelFacts(int Vertices, int Faces, int Animations)
{
    private const int k_largestDescription = 8 * 1024 * 1024;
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

    /// <summary>Whether the program would find a model in it.</summary>
    internal static bool IsIn(Stream file)
    {
        if (IsBinary(file))
            return IsWhole(file);
        try
        {
            using ZipArchive archive = Archives.Open(file);
            return PackedModel.FindIn(archive) is not null;
        }
        catch (InvalidDataException)
        {
            return false;
        }
    }

    private static string? ReadDescription(Stream model)
    {
        if (IsBinary(model))
            return ReadBinary(model);
        using ZipArchive archive = Archives.Open(model);
        if (PackedModel.FindIn(archive) is not { } entry)
            return null;
        using Stream content = entry.Open();
        return PackedModel.IsText(entry) ? Read(content, entry.Length) : ReadBinary(content);
    }

    private static bool IsBinary(Stream file)
    {
        Span<byte> head = stackalloc byte[4];
        file.Position = 0;
        int length = file.ReadAtLeast(head, head.Length, throwOnEndOfStream: false);
        file.Position = 0;
        return head[..length].SequenceEqual("glTF"u8);
    }

    /// <summary>Whether a model is all there: a download that broke off is shorter than it says.</summary>
    private static bool IsWhole(Stream binary)
    {
        Span<byte> head = stackalloc byte[12];
        return binary.ReadAtLeast(head, head.Length, throwOnEndOfStream: false) == head.Length
            && BinaryPrimitives.ReadUInt32LittleEndian(head[8..]) <= binary.Length;
    }

    private static string? ReadBinary(Stream model)
    {
        byte[] head = new byte[k_headOfGlb];
        model.ReadExactly(head);
        return Read(model, BinaryPrimitives.ReadUInt32LittleEndian(head.AsSpan(12)));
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
        return new ModelFacts(parts.Sum(Vertices), parts.Sum(part => (part["indices"].Exists ? LengthOf(part["indices"]) : Vertices(part)) / 3),
            model["animations"].Items.Count());

        int Vertices(Json part) => LengthOf(part["attributes"]["POSITION"]);
        int LengthOf(Json accessor) => accessor.Exists ? lengths.ElementAtOrDefault(accessor.Number) : 0;
    }
}
