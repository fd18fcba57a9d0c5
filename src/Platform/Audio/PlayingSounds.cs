namespace Platform.Audio;

/// <summary>The sources of a world that play now. They end by game time, whether anyone hears them or not.</summary>
public sealed class PlayingSounds
{
    private readonly List<AudioSource> m_sources = [];

    /// <summary>The sources that play now. They may change with every frame.</summary>
    public IReadOnlyList<AudioSource> Sources => m_sources;

    internal void Add(AudioSource source)
    {
        if (!m_sources.Contains(source))
            m_sources.Add(source);
    }

    internal void Advance(float seconds)
    {
        foreach (AudioSource source in m_sources)
            source.Advance(seconds);
        m_sources.RemoveAll(static source => !source.IsPlaying);
    }
}
