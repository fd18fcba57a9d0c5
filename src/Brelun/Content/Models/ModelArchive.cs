using System.IO.Compression;
using Platform.Storage;

namespace Brelun.Content;

/// <summary>A packed model: a zip with a glTF file and what belongs to it, or a binary one by itself.</summary>
internal static class ModelArchive
{
    private const long k_largest = 1024L * 1024 * 1024;

    /// <summary>Notes of a Mac about the other files, under the same names.</summary>
    private const string k_notes = "__MACOSX/";

    /// <summary>By its first bytes.</summary>
    internal static bool MayBe(ReadOnlySpan<byte> file) => file.StartsWith("glTF"u8) || file.StartsWith("PK"u8);

    /// <summary>Answers with the model's file, or null when there is none. For workers.</summary>
    /// <exception cref="InvalidDataException">It is damaged, or no archive at all.</exception>
    internal static string? Unpack(I_FileLayer files, byte[] content, string folder)
    {
        files.CreateFolder(folder);
        if (content.AsSpan().StartsWith("glTF"u8))
        {
            string path = Path.Combine(folder, "scene.glb");
            files.Write(path, content, isPrivate: false);
            return path;
        }
        using var archive = new ZipArchive(new MemoryStream(content));
        string? model = null;
        long total = 0;
        foreach (ZipArchiveEntry entry in archive.Entries)
        {
            if (entry.FullName.StartsWith(k_notes, StringComparison.Ordinal) || PathIn(folder, entry.FullName) is not { } path)
                continue;
            if (entry.FullName.EndsWith('/'))
            {
                files.CreateFolder(path);
                continue;
            }
            byte[] unpacked = Read(entry, k_largest - total);
            total += unpacked.Length;
            files.CreateFolder(Path.GetDirectoryName(path)!);
            files.Write(path, unpacked, isPrivate: false);
            if (Path.GetExtension(path).ToLowerInvariant() is ".gltf" or ".glb")
                model ??= path;
        }
        return model;
    }

    /// <summary>Null for names that lead elsewhere.</summary>
    private static string? PathIn(string folder, string name)
    {
        string path = Path.GetFullPath(Path.Combine(folder, name));
        return path.StartsWith(folder + Path.DirectorySeparatorChar, StringComparison.Ordinal) ? path : null;
    }

    /// <summary>What an entry says of its size may be wrong.</summary>
    private static byte[] Read(ZipArchiveEntry entry, long most)
    {
        using Stream source = entry.Open();
        using var result = new MemoryStream();
        byte[] piece = new byte[128 * 1024];
        for (int read; (read = source.Read(piece)) > 0; result.Write(piece, 0, read))
            if (result.Length + read > most)
                throw new InvalidDataException("The archive holds far too much");
        return result.ToArray();
    }
}
