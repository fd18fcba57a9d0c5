namespace Brelun.Content;

/// <summary>
/// Lets each peer load the same content only once: of all loaders with the same key one loads, the others copy its model.
/// When that one goes, a copy takes over, and when the last one goes, what they shared is freed.
/// </summary>
public sealed class ModelLoadDirector : Singleton<ModelLoadDirector>
{
    private readonly Dictionary<(DirectableModelTypes, string), ModelLoaderBucket> m_typeToLoaderBucketMap = [];

    public enum DirectableModelTypes { SKETCHFAB, IMAGE, COUNT }

    public void RegisterDirectableModelLoader(I_DirectableModelLoader? loader)
    {
        if (!IsUsable(loader, ""))
            return;
        var key = (loader.GetModelType(), loader.GetModelKey()!);
        if (!m_typeToLoaderBucketMap.TryGetValue(key, out ModelLoaderBucket? bucket))
            m_typeToLoaderBucketMap.Add(key, bucket = new ModelLoaderBucket());
        if (bucket.m_loaderList.Contains(loader))
            Log.Error("A loader registered himself twice to us!");
        else
            bucket.m_loaderList.Add(loader);
        if (bucket.m_designatedLoader.OrNull() is not { } designated)
            LetLoad(bucket, loader, "a loader threw an exception on ProceedWithModelLoad");
        else if (designated.GetModel() is { } model)
            Callbacks.RunGuarded(() => loader.CloneFromModel(model), "a loader threw an exception on CloneFromModel");
    }

    /// <summary>Called by every loader when its model is there; the one that loaded it serves those who wait.</summary>
    public void ModelLoadComplete(I_DirectableModelLoader? loader)
    {
        if (!IsUsable(loader, ""))
            return;
        if (loader.GetModel() is not { } model)
            Log.Error("A loader told me hes' done but his model is null!");
        else if (FindBucket(loader) is not { } bucket)
            Log.Error("a loader told us he's done but we don't have an entry for his key!");
        else if (bucket.m_designatedLoader == loader)
            foreach (I_DirectableModelLoader other in bucket.m_loaderList.ToArray())
                if (other.GetModel() is null)
                    Callbacks.RunGuarded(() => other.CloneFromModel(model), "loader threw an exception on CloneFromModel");
    }

    public bool IsModelLoaderRegistered(I_DirectableModelLoader? loader) =>
        IsUsable(loader, " on deregister") && FindBucket(loader)?.m_loaderList.Contains(loader) == true;

    public void DeregisterDirectableModelLoader(I_DirectableModelLoader? loader)
    {
        if (!IsUsable(loader, " on deregister"))
            return;
        if (FindBucket(loader) is not { } bucket)
        {
            Log.Error("a loader told us to deregister but we don't have an entry for his key!");
            return;
        }
        if (!bucket.m_loaderList.Remove(loader))
            Log.Error("A loader deregistered, but i don't know about him!");
        if (bucket.m_designatedLoader == loader)
            HandOn(bucket, loader);
    }

    private static void HandOn(ModelLoaderBucket bucket, I_DirectableModelLoader leaver)
    {
        // Several may go in the same frame.
        List<I_DirectableModelLoader> left = bucket.m_loaderList.FindAll(static loader => loader.IsAlive());
        if (left.Find(static loader => loader.GetModel() is not null) is { } heir)
        {
            bucket.m_designatedLoader = heir;
            Callbacks.RunGuarded(() => heir.SetAsNewMasterModel(leaver.GetModel()), "callback ex: ");
        }
        else if (left.Count > 0)
            LetLoad(bucket, left[0], "Loader threw exception at proceed on deregistration of someone else");
        else
        {
            bucket.m_designatedLoader = null;
            leaver.ReleaseAssets();
        }
    }

    private static void LetLoad(ModelLoaderBucket bucket, I_DirectableModelLoader loader, string failure)
    {
        bucket.m_designatedLoader = loader;
        Callbacks.RunGuarded(loader.ProceedWithModelLoad, failure);
    }

    private ModelLoaderBucket? FindBucket(I_DirectableModelLoader loader) =>
        m_typeToLoaderBucketMap.GetValueOrDefault((loader.GetModelType(), loader.GetModelKey()!));

    private static bool IsUsable([NotNullWhen(true)] I_DirectableModelLoader? loader, string when)
    {
        if (loader is null)
            Log.Error($"Null model loader{when}!");
        else if (string.IsNullOrEmpty(loader.GetModelKey()))
            Log.Error($"Invalid model key{when}!");
        else
            return true;
        return false;
    }

    private sealed class ModelLoaderBucket
    {
        /// <summary>All loaders in order of registration, the designated one among them.</summary>
        public readonly List<I_DirectableModelLoader> m_loaderList = [];

        /// <summary>The loader that loads or has loaded for all.</summary>
        public I_DirectableModelLoader? m_designatedLoader;
    }
}
