namespace Brelun.Sharing;

/// <summary>The caches of downloaded content, which outlast the program.</summary>
public sealed class PersistentFileCacheManager : Singleton<PersistentFileCacheManager>
{
    /// <summary>Size of the cache for models in MiB.</summary>
    public int m_sketchfabCacheSizeMB = 4096;

    /// <summary>Size of the cache for what comes from the web in MiB.</summary>
    public int m_webCacheSizeMB = 512;

    private PersistentFileCache m_sketchfabCache = null!;
    private PersistentFileCache m_webCache = null!;

    /// <summary>Files of library models, one entry a model.</summary>
    public PersistentFileCache GetSketchfabCache() => m_sketchfabCache;

    /// <summary>The cache of downloaded pictures, one entry an address.</summary>
    public PersistentFileCache GetWebCache() => m_webCache;

    protected override void OnCreated()
    {
        m_sketchfabCache = new PersistentFileCache(World, "sketchfab", m_sketchfabCacheSizeMB);
        m_webCache = new PersistentFileCache(World, "web", m_webCacheSizeMB);
    }
}
