namespace App;

/// <summary>Makes files that a running program may be reading: each old one stays until the new one is whole.</summary>
internal static class Renewal
{
    /// <param name="make">Fills the folder that it is given. What names other files is written last.</param>
    internal static int Renew(string folder, Action<string> make)
    {
        DirectoryInfo drafts = Directory.CreateTempSubdirectory("brelun-");
        try
        {
            make(drafts.FullName);
            foreach (FileInfo draft in drafts.EnumerateFiles("*", SearchOption.AllDirectories).OrderBy(file => file.LastWriteTimeUtc))
                Replace(Path.Combine(folder, Path.GetRelativePath(drafts.FullName, draft.FullName)), draft);
        }
        finally
        {
            drafts.Delete(recursive: true);
        }
        return 0;
    }

    private static void Replace(string target, FileInfo draft)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(target)!);
        string beside = target + ".new";
        draft.CopyTo(beside, overwrite: true);
        File.Move(beside, target, overwrite: true);
    }
}
