using System.IO.Compression;
using Platform.Text;

namespace Platform.Models;

/// <summary>A zip with a glTF file and what belongs to it.</summary>
public static class PackedModel
{
    /// <summary>Notes of a Mac about the other files, under the same names.</summary>
    private const string k_notes = "__MACOSX/";

    private const int k_longestName = 30;

    public static bool IsNote(ZipArchiveEntry entry) => entry.FullName.StartsWith(k_notes, StringComparison.Ordinal);

    /// <summary>The model's file, or null when there is none.</summary>
    public static ZipArchiveEntry? FindIn(ZipArchive archive) =>
        archive.Entries.FirstOrDefault(static entry => (IsText(entry) || Ends(entry, ".glb")) && !IsNote(entry));

    public static bool IsText(ZipArchiveEntry entry) => Ends(entry, ".gltf");

    /// <summary>Words for whoever brings a model without one of its files.</summary>
    public static string TellMissing(string name)
    {
        string file = Path.GetFileName(name);
        return $"{(file.Length > k_longestName ? $"…{file[^k_longestName..]}" : file).AsLetters()} is missing:<br>drop it with the model,<br>or a zip of its folder";
    }

    private static bool Ends(ZipArchiveEntry entry, string extension) => entry.Name.EndsWith(extension, StringComparison.OrdinalIgnoreCase);
}
