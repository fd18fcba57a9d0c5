/*
 * Runs the product in a world whose data folder lies in memory, lets the methods marked Shipped
 * fill it, and copies the resulting files to a real folder. Build takes one shipment at a time: it
 * lets the world settle, has Save store the record by its type, and clears the stage. Makers
 * written as iterators go on to their next yield after that clearing. CopyOut comes last, when all
 * is saved.
 */
using System.Reflection;
using Platform.Models.Gltf;
using Platform.Storage;

namespace Brelun.Startup;

/// <summary>Builds the records that come with the program, and saves them the way a user's things are saved.</summary>
internal static class ShippedRecords
{
    private const float k_frameTime = 1 / 72f;
    /// <summary>
    /// 144 frames of 1/72 s are two seconds of the world's time.
    /// </summary>
    private const int k_settlingFrames = 144;

    /// <summary>Writes all records below a folder and returns their paths.</summary>
    /// <exception cref="InvalidOperationException">One can't be made.</exception>
    internal static IReadOnlyList<string> Build(TemplateCatalogue templates, string folder, I_LogSink? log = null)
    {
        var saved = new DataFolder("/data", new MemoryFiles());
        using var world = new World(new WorldOptions { Templates = templates, Data = saved, Log = log, Shipped = new ShippedFiles(folder) });
        using World.Visit visit = world.Enter();
        Product.Start(world);
        Settle(world);
        var paths = new List<string>();
        foreach (Func<Stage, IEnumerable<Shipment>> make in FindMakers())
            foreach (Shipment shipment in make(GameManager.Instance.GetStage()!))
            {
                Settle(world);
                // A failure ends the build before CopyOut has run for any path.
                if (!Save(shipment))
                    throw new InvalidOperationException($"Couldn't save {shipment.Path}");
                paths.Add(shipment.Path);
                GameManager.Instance.GetStage()!.ClearStage();
            }
        // The saved files are read back below, so writes still under way must end first.
        PersistenceManager.Instance.FinishWrites();
        // Reflection promises no order of methods; ordinal sorting makes the list independent of
        // it and of the culture.
        paths.Sort(StringComparer.Ordinal);
        paths.ForEach(path => CopyOut(saved, path, folder));
        return paths;
    }

    private static bool Save(Shipment shipment)
    {
        PersistenceManager saves = PersistenceManager.Instance;
        switch (shipment.Record())
        {
            case SceneObject sceneObject:
                return saves.SaveToDisk(shipment.Path, sceneObject, Thumbnails.Of(sceneObject));
            case DataSave data:
                return saves.SaveOnDisk(shipment.Path, data, null);
            case VoxelPreview preview:
                World.Current.Data.Write($"{shipment.Path}.prev", SaveFormat.Write(preview));
                return true;
            case GltfWriter model:
                World.Current.Data.Write($"{shipment.Path}.glb", model.ToBytes());
                return true;
            // A null record ends here too.
            default:
                return false;
        }
    }

    /// <summary>
    /// CreateDelegate throws if a marked method doesn't take a Stage and return a sequence of
    /// shipments.
    /// </summary>
    private static IEnumerable<Func<Stage, IEnumerable<Shipment>>> FindMakers() =>
        from method in typeof(ShippedRecords).Assembly.StaticMethods()
        where method.IsDefined(typeof(ShippedAttribute))
        select method.CreateDelegate<Func<Stage, IEnumerable<Shipment>>>();

    private static void CopyOut(DataFolder saved, string path, string folder)
    {
        string from = saved.PathOf(path);
        foreach (FileEntry file in saved.Files.Files(Path.GetDirectoryName(from)!))
        {
            // Shipment paths carry no extension, and one record may have several files: for
            // samples/items/A/01/01 this takes 01 with whatever extension, but not 010.prev.
            if (Path.ChangeExtension(file.Path, null) != from)
                continue;
            string to = Path.Combine(folder, Path.GetRelativePath(saved.Root, file.Path));
            Directory.CreateDirectory(Path.GetDirectoryName(to)!);
            File.WriteAllBytes(to, saved.Files.Read(file.Path));
        }
    }

    /// <summary>Lets start hooks, loads and physics come to rest.</summary>
    private static void Settle(World world)
    {
        for (int i = 0; i < k_settlingFrames; i++)
            world.Step(k_frameTime);
    }
}
