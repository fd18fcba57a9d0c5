/*
 * Reads go straight to the wrapped layer, while whatever alters files runs through one counter
 * that decides whether it is carried out, cut short or refused.
 */
using Platform.Storage;

namespace Tests.Shared;

/// <summary>
/// Files whose n-th change fails half done. With <paramref name="stops"/> nothing changes from then on, as if the
/// program had been killed there.
/// </summary>
public sealed class FaultyFiles(I_FileLayer files, int failingChange, bool stops) : I_FileLayer
{
    /// <summary>
    /// Counts attempts, refused ones too, and goes up before the change runs.
    /// </summary>
    private int m_changes;

    /// <summary>Whether the fault has come.</summary>
    public bool HasFailed => m_changes >= failingChange;

    public bool FileExists(string path) => files.FileExists(path);
    public bool FolderExists(string path) => files.FolderExists(path);
    public IReadOnlyList<FileEntry> Files(string folder) => files.Files(folder);
    public IReadOnlyList<FileEntry> Folders(string folder) => files.Folders(folder);
    public byte[] Read(string path) => files.Read(path);
    public void Move(string from, string to) => Change(() => files.Move(from, to));
    public void CreateFolder(string path) => Change(() => files.CreateFolder(path));
    public void DeleteFile(string path) => Change(() => files.DeleteFile(path));
    public void DeleteFolder(string path) => Change(() => files.DeleteFolder(path));
    public void SetLastWrite(string path, DateTime utc) => Change(() => files.SetLastWrite(path, utc));

    public void Write(string path, ReadOnlySpan<byte> content, bool isPrivate)
    {
        // A lambda can't capture a span, so the bytes are copied first.
        byte[] all = content.ToArray();
        // The failing write leaves the first half, rounded down: 2 bytes of 5.
        Change(() => files.Write(path, all, isPrivate), () => files.Write(path, all.AsSpan(0, all.Length / 2), isPrivate));
    }

    /// <summary>
    /// Without a half, the failing change leaves the wrapped layer untouched.
    /// </summary>
    private void Change(Action whole, Action? half = null)
    {
        int change = Interlocked.Increment(ref m_changes);
        // With failingChange 3, changes 1 and 2 pass and 3 throws; 4 passes only if stops is
        // false.
        if (change < failingChange || (change > failingChange && !stops))
        {
            whole();
            return;
        }
        if (change == failingChange)
            half?.Invoke();
        throw new IOException($"Change {change} fails");
    }
}
