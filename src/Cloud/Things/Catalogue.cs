using Cloud.Files;
using Cloud.Shelves;

namespace Cloud.Things;

/// <summary>All that is known here by an id: what came with the program, and what people have published or brought.</summary>
internal sealed class Catalogue(Shelf shelf, ShelfMemory memory, Assets assets, FileStore files, ModelCounts counts, ThingsOfRooms? rooms)
{
    internal Asset? FindThing(string? uid) => shelf.Find(uid) ?? assets.Find(uid) ?? rooms?.Find(uid);

    internal Asset? FindPublished(string? uid) => FindThing(uid) is { Status: Asset.k_published } thing ? thing : null;

    internal ShelfFilm? FindFilm(string? id) => shelf.Films.FirstOrDefault(film => film.Id == id);

    /// <summary>A model, without counts if somebody brought it: see <see cref="FindCountedModel"/>.</summary>
    internal ShelfModel? FindModel(string uid) => FindInLibrary(uid) ?? FindBrought(uid);

    /// <summary>A model with the counts of what is in it, which may take a while.</summary>
    /// <param name="machine">That asks.</param>
    internal async Task<ShelfModel?> FindCountedModel(string uid, string machine, CancellationToken cancel)
    {
        if (FindInLibrary(uid) is { } known)
            return known;
        if (FindBrought(uid) is not { } brought)
            return null;
        ModelFacts facts = await counts.Of(brought.Archive, machine, cancel);
        return brought with { Vertices = facts.Vertices, Faces = facts.Faces, Animations = facts.Animations };
    }

    private ShelfModel? FindInLibrary(string uid) => shelf.Models.FirstOrDefault(model => model.Uid == uid) ?? memory.FindModel(uid);

    /// <summary>A model that somebody brought, by its content. Its name is known only to whoever brought it.</summary>
    private ShelfModel? FindBrought(string uid)
    {
        string file = $"{uid}.{FileKinds.k_model}";
        return files.SizeOf(file) is { } size ? new ShelfModel(uid, "3D model", "", "", "Own file", "", "", file, size, "", 0, 0, 0, 0, false) : null;
    }
}
