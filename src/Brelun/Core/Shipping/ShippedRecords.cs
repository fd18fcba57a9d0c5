using System.Reflection;
using Platform.Storage;

namespace Brelun.Core;

/// <summary>Builds the records that come with the program, and saves them the way a user's things are saved.</summary>
public static class ShippedRecords
{
    private const float k_frameTime = 1 / 72f;
    private const int k_settlingFrames = 144;

    /// <summary>Writes all of them below a folder and returns their paths.</summary>
    /// <exception cref="InvalidOperationException">One can't be made.</exception>
    public static IReadOnlyList<string> Build(TemplateCatalogue templates, string folder, I_LogSink? log = null)
    {
        (string Path, MethodInfo Method)[] records = [.. Find().OrderBy(record => record.Path, StringComparer.Ordinal)];
        // A scene of an earlier build would be loaded as the first scene, and saved again with the new one.
        foreach ((string path, MethodInfo _) in records)
            if (Path.Combine(folder, path + ".dat") is var old && File.Exists(old))
                File.Delete(old);
        var saved = new DataFolder("/data", new MemoryFiles());
        using var world = new World(new WorldOptions { Templates = templates, Data = saved, Log = log, Shipped = new ShippedFiles(folder) });
        using World.Visit visit = world.Enter();
        world.Instantiate(templates.Find("Scene/Managers")!);
        Settle(world);
        foreach ((string path, MethodInfo method) in records)
        {
            Stage stage = GameManager.Instance.GetStage()!;
            object record = method.Invoke(null, BindingFlags.DoNotWrapExceptions, null, [stage], null)!;
            Settle(world);
            if (record is not SceneObject sceneObject)
                saved.Write($"{path}.prev", SaveFormat.Write(record));
            else if (!PersistenceManager.Instance.SaveToDisk(path, sceneObject, null))
                throw new InvalidOperationException($"Couldn't save {path}");
            stage.ClearStage();
            Settle(world);
        }
        PersistenceManager.Instance.FinishWrites();
        foreach ((string path, MethodInfo _) in records)
            CopyOut(saved, path, folder);
        return [.. records.Select(record => record.Path)];
    }

    private static IEnumerable<(string Path, MethodInfo Method)> Find() =>
        from type in typeof(ShippedRecords).Assembly.GetTypes()
        from method in type.GetMethods(BindingFlags.Static | BindingFlags.NonPublic | BindingFlags.Public | BindingFlags.DeclaredOnly)
        let shipped = method.GetCustomAttribute<ShippedAttribute>()
        where shipped is not null
        select (shipped.Path, method);

    private static void CopyOut(DataFolder saved, string path, string folder)
    {
        string from = saved.PathOf(path);
        foreach (FileEntry file in saved.Files.Files(Path.GetDirectoryName(from)!))
        {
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
