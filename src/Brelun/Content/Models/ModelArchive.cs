using System.IO.Compression;
using Platform.Models;
using Platform.Storage;

namespace Brelun.Content;

/// <summary>A packed model: a zip with a glTF file and what belongs to it, or a binary one by itself.</summary>
internal static class ModelArchive
{
    /// <summary>Bytes that any archive may take unpacked, however small it is. A few bytes can promise gigabytes.</summary>
    private const long k_free = 64 * 1024 * 1024;
    private const int k_timesTheArchive = 30;

    /// <summary>Even empty ones take room on a disk.</summary>
    private const int k_mostFiles = 5000;

    /// <summary>Whether a file may be a packed model, by its first bytes.</summary>
    internal static bool MayBe(ReadOnlySpan<byte> file) => file.StartsWith("glTF"u8) || file.StartsWith("PK"u8);

    /// <summary>Unpacks an archive and answers with the model's file, or null when there is none.</summary>
    /// <exception cref="InvalidDataException">It is damaged, or no archive at all.</exception>
    [AnyThread]
    internal static string? Unpack(I_FileLayer files, byte[] content, string folder)
    {
        files.CreateFolder(folder);
        if (content.AsSpan().StartsWith("glTF"u8))
        {
            string path = Path.Combine(folder, "scene.glb");
            files.Write(path, content, isPrivate: false);
            return path;
        }
        if (FileEnd.IsMissing(content))
            throw new RefusalException(FileEnd.k_missing);
        using ZipArchive archive = Archives.Open(new MemoryStream(content));
        if (archive.Entries.Count > k_mostFiles)
            throw new InvalidDataException("The archive holds far too many files");
        ZipArchiveEntry? model = PackedModel.FindIn(archive);
        string? found = null;
        long left = k_free + (long)content.Length * k_timesTheArchive;
        foreach (ZipArchiveEntry entry in archive.Entries)
        {
            if (PackedModel.IsNote(entry) || PathIn(folder, entry.FullName) is not { } path)
                continue;
            if (entry.FullName.EndsWith('/'))
            {
                files.CreateFolder(path);
                continue;
            }
            files.CreateFolder(Path.GetDirectoryName(path)!);
            left = Unpack(entry, files, path, left);
            if (entry == model)
                found = path;
        }
        return found;
    }

    /// <summary>Path of a file in an archive's folder. Null for names that lead elsewhere.</summary>
    private static string? PathIn(string folder, string name)
    {
        string path = Path.GetFullPath(Path.Combine(folder, name));
        return path.StartsWith(folder + Path.DirectorySeparatorChar, StringComparison.Ordinal) ? path : null;
    }

    /// <summary>What an entry says of its size may be wrong. Answers with what is left.</summary>
    private static long Unpack(ZipArchiveEntry entry, I_FileLayer files, string path, long most)
    {
        using Stream source = entry.Open(), target = files.Create(path);
        byte[] piece = new byte[128 * 1024];
        for (int read; (read = source.Read(piece)) > 0; target.Write(piece, 0, read))
            if ((most -= read) < 0)
                throw new InvalidDataException("The archive holds far too much");
        return most;
    }
}
