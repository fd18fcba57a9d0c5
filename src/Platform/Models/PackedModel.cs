using System.IO.Compression;

namespace Platform.Models;

/// <summary>A zip with a glTF file and what belongs to it.</summary>
public static class PackedModel
{
    /// <summary>Notes of a Mac about the other files, under the same names.</summary>
    private const string k_notes = "__MACOSX/";

    public static bool IsNote(ZipArchiveEntry entry) => entry.FullName.StartsWith(k_notes, StringComparison.Ordinal);

    /// <summary>The model's file, or null when there is none.</summary>
    public static ZipArchiveEntry? FindIn(ZipArchive archive) =>
        archive.Entries.FirstOrDefault(static entry => (IsText(entry) || Ends(entry, ".glb")) && !IsNote(entry));

    public static bool IsText(ZipArchiveEntry entry) => Ends(entry, ".gltf");

    private static bool Ends(ZipArchiveEntry entry, string extension) => entry.Name.EndsWith(extension, StringComparison.OrdinalIgnoreCase);
}
