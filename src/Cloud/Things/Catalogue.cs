using Cloud.Files;
using Cloud.Shelves;

namespace Cloud.Things;

/// <summary>All that is known here by an id: what came with the program, and what people have published or brought.</summary>
internal sealed class Catalogue(Shelf shelf, ShelfMemory memory, Assets assets, FileStore files, ModelCounts counts)
{
    internal Asset? FindThing(string? uid) => shelf.Find(uid) ?? assets.Find(uid);

    internal Asset? FindPublished(string? uid) => FindThing(uid) is { Status: Asset.k_published } thing ? thing : null;

    internal ShelfFilm? FindFilm(string? id) => shelf.Films.FirstOrDefault(film => film.Id == id);

    internal ShelfModel? FindModel(string uid) => shelf.Models.FirstOrDefault(model => model.Uid == uid) ?? memory.FindModel(uid) ?? FindBrought(uid);

    /// <summary>A model that somebody brought, by its content. Its name is known only to whoever brought it.</summary>
    private ShelfModel? FindBrought(string uid)
    {
        string file = $"{uid}.{FileKinds.k_model}";
        if (files.SizeOf(file) is not { } size)
            return null;
        ModelFacts facts = counts.Of(file);
        return new ShelfModel(uid, "3D model", "", "", "Own file", "", "", file, size, "", 0, facts.Vertices, facts.Faces, facts.Animations, false);
    }
}
