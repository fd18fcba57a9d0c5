/*
 * Yields a folder's own files, then goes down into each subfolder in turn.
 */
namespace Platform.Storage;

public static class FileLayerExtensions
{
    public static IEnumerable<FileEntry> FilesBelow(this I_FileLayer files, string folder) =>
        files.Files(folder).Concat(files.Folders(folder).SelectMany(below => files.FilesBelow(below.Path)));
}
