/*
 * Keeps values by key for a limited time. ContainsKey checks the age and removes an entry found
 * too old; GetValue and AddEntry both rely on it, so neither sees an expired one.
 */
namespace Brelun.Menus;

/// <summary>Results of searches that may be made again soon.</summary>
public sealed class SearchCache(float secondsToExpire = 3600)
{
    private readonly Dictionary<string, CacheEntry> m_cache = [];

    public bool ContainsKey(string key)
    {
        if (!m_cache.TryGetValue(key, out CacheEntry? entry))
            return false;
        // With the default of 3600, an entry made at time 100 counts up to and including 3700.
        if (World.Current.Clock.Time <= entry.TimeStamp + secondsToExpire)
            return true;
        m_cache.Remove(key);
        return false;
    }

    public object? GetValue(string key) => ContainsKey(key) ? m_cache[key].Value : null;

    public void AddEntry(string key, object value)
    {
        // A live entry is kept and the new value dropped. An expired one was just removed by the
        // check, so its key can be filled again.
        if (ContainsKey(key))
            Log.Error($"I already am caching key: {key}");
        else
            m_cache[key] = new CacheEntry(value, World.Current.Clock.Time);
    }

    private sealed record CacheEntry(object Value, double TimeStamp);
}
