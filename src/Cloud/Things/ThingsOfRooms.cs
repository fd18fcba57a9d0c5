using Cloud.Accounts;
using Microsoft.Data.Sqlite;
using Platform.Storage;

namespace Cloud.Things;

/// <summary>What was published in the user's own rooms, whether these are open or not.</summary>
/// <param name="file">The accounts of their services.</param>
internal sealed class ThingsOfRooms(DataFolder folder, string file)
{
    internal Asset? Find(string? uid)
    {
        string path = folder.PathOf(file);
        if (!folder.Files.FileExists(path))
            return null;
        try
        {
            using var data = new Database(path);
            return Assets.Find(data, uid) is { Status: Asset.k_published } thing ? thing : null;
        }
        catch (SqliteException e)
        {
            Log.Warning($"What was published in the own rooms can't be read: {e.Message}");
            return null;
        }
    }
}
