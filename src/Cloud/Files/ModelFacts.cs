using System.Buffers.Binary;
using System.IO.Compression;
using System.Text.Json;
using Platform.Models;
using Platform.Storage;

namespace Cloud.Files;

/// <summary>What is in a model that somebody brought: a GLB, or a zip with a glTF.</summary>
internal readonly record struct ModelFacts(int Vertices, int Faces, int Animations)
{
    private const int k_largestDescription = 8 * 1024 * 1024;
    private const int k_headOfGlb = 20;

    /// <summary>Finds out what is in a model. Nothing for what can't be read.</summary>
    internal static ModelFacts Of(Stream model)
    {
        try
        {
            return ReadDescription(model) is { } text ? Count(JsonSerializer.Deserialize<Description>(text, JsonSerializerOptions.Web)) : default;
        }
        catch (Exception e) when (e is InvalidDataException or EndOfStreamException or OverflowException or JsonException)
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

    private static byte[]? ReadDescription(Stream model)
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

    private static byte[]? ReadBinary(Stream model)
    {
        byte[] head = new byte[k_headOfGlb];
        model.ReadExactly(head);
        return Read(model, BinaryPrimitives.ReadUInt32LittleEndian(head.AsSpan(12)));
    }

    private static byte[]? Read(Stream stream, long length)
    {
        if (length > k_largestDescription)
            return null;
        byte[] text = new byte[length];
        stream.ReadExactly(text);
        return text;
    }

    private static ModelFacts Count(Description model)
    {
        Part[] parts = [.. (model.Meshes ?? []).SelectMany(static mesh => mesh.Primitives ?? [])];
        return new ModelFacts(parts.Sum(Vertices), parts.Sum(part => (part.Indices is null ? Vertices(part) : LengthOf(part.Indices)) / 3),
            model.Animations?.Length ?? 0);

        int Vertices(Part part) => LengthOf(part.Attributes.Position);
        int LengthOf(int? accessor) => accessor is { } number ? model.Accessors?.ElementAtOrDefault(number).Count ?? 0 : 0;
    }

    /// <summary>What is counted of a glTF. The rest of a text, which may be large, is passed over and takes no memory.</summary>
    private record struct Description(Accessor[]? Accessors, Mesh[]? Meshes, Animation[]? Animations);
    private record struct Accessor(int Count);
    private record struct Mesh(Part[]? Primitives);
    private record struct Part(Attributes Attributes, int? Indices);
    private record struct Attributes(int? Position);
    private record struct Animation;
}
