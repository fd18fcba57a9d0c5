using System.Text.Json;
using Cloud.Accounts;
using Cloud.Files;
using Microsoft.Data.Sqlite;

namespace Cloud.Shelves;

/// <summary>
/// What a service has ever offered stays known to it: scenes and published things show it, also after the program was
/// renewed and has something else on its shelf.
/// </summary>
internal sealed class ShelfMemory(Shelf shelf, FileStore files, Database data) : IDisposable
{
    private readonly CancellationTokenSource m_end = new();
    private Task m_keeping = Task.CompletedTask;

    /// <summary>Begins to keep the shelf, beside all else: the first time it takes a while.</summary>
    internal void Begin() => m_keeping = Task.Run(Keep);

    internal ShelfModel? FindModel(string uid) =>
        data.Read($"select model from library where uid = {uid}", row => row.GetString(0)) is [var model] ? JsonSerializer.Deserialize<ShelfModel>(model) : null;

    public void Dispose()
    {
        m_end.Cancel();
        m_keeping.Wait();
    }

    private void Keep()
    {
        try
        {
            files.KeepShipped(m_end.Token);
            foreach (ShelfModel model in shelf.Models)
                data.Execute($"replace into library (uid, model) values ({model.Uid}, {JsonSerializer.Serialize(model)})");
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or SqliteException)
        {
            Log.Warning($"What came with the program isn't kept: {e.Message}");
        }
        catch (OperationCanceledException)
        {
            // The next start goes on with it.
        }
    }
}
