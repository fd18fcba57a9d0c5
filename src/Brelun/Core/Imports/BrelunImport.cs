namespace Brelun.Core;

/// <summary>Something that the user can bring into the scene.</summary>
public sealed class BrelunImport
{
    public ImportType type = ImportType.IMAGE;
    public string title = "";

    /// <summary>What to import: a picture's address, a model's or video's id, or an asset's code.</summary>
    public string data = "";

    /// <summary>Address of a preview picture.</summary>
    public string extraData = "";

    /// <summary>Whatever the producer wants to keep with it.</summary>
    public object? metaData;

    /// <summary>Source and name, as "YT:" and a channel.</summary>
    public string author = "";

    /// <summary>Id by which the cloud deletes it.</summary>
    public string importId = "";

    public enum ImportType { IMAGE = 0, AUDIO = 1, SKETCHFAB = 2, BRELUN_ASSET = 3, FONT = 4, YOUTUBE = 5 }

    public override string ToString() => $"{type} \"{title}\"";
}
