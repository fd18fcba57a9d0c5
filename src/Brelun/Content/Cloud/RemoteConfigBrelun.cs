using Platform.Web;

namespace Brelun.Content.Cloud;

/// <summary>The latest version of the program and the message of the day, as they are published for this device.</summary>
public sealed class RemoteConfigBrelun
{
    /// <summary>Preference with the file or web address that holds the configuration. By default the services have one.</summary>
    public const string k_sourceKey = "RemoteConfig_Source";

    private const string k_ofServices = "/config";

    private readonly World m_world = World.Current;
    private readonly RemoteConfiguration m_service;
    private readonly string m_versionKey;
    private readonly string m_motdKey;
    private string? m_latestVersion;
    private string? m_motd;
    private float m_lastUpdate;

    /// <summary>Somebody wants this source and no other.</summary>
    private readonly bool m_isChosen;

    /// <param name="versionKey">Where the version stands; empty for nowhere.</param>
    /// <param name="motdKey">Where the message stands; empty for nowhere.</param>
    public RemoteConfigBrelun(string versionKey, string motdKey)
    {
        m_versionKey = versionKey;
        m_motdKey = motdKey;
        string source = m_world.Data.Preferences.Get(k_sourceKey, "");
        m_isChosen = source.Length > 0;
        m_world.Web.Know(source);
        bool isFile = m_isChosen && !source.StartsWith("http://", StringComparison.Ordinal) && !source.StartsWith("https://", StringComparison.Ordinal);
        m_service = new RemoteConfiguration(m_world, m_isChosen ? source : k_ofServices, isFile);
        m_service.FetchCompleted += FetchCompleted;
    }

    public void FetchData() => m_service.Fetch();

    /// <summary>The newest version that there is. Null as long as nothing was fetched.</summary>
    public string? GetLatestVersion() => m_latestVersion;

    /// <inheritdoc cref="GetLatestVersion"/>
    public string? GetMOTD() => m_motd;

    /// <summary>When one of the two last changed, in seconds since the start.</summary>
    public float GetLastUpdatedTime() => m_lastUpdate;

    private void FetchCompleted(Exception? failure)
    {
        if (failure is not null && !m_isChosen)
            Log.Info("These services have no news");
        else if (failure is not null)
            Log.Warning($"exc remote config {failure.Message}");
        else if (Take(m_motdKey, ref m_motd) | Take(m_versionKey, ref m_latestVersion))
            m_lastUpdate = (float)m_world.Clock.UnscaledTime;
    }

    private bool Take(string key, ref string? value)
    {
        string text = m_service.GetText(key);
        if (key.Length == 0 || text == value)
            return false;
        value = text;
        return true;
    }
}
