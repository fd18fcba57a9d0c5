namespace Platform.Audio;

/// <summary>Plays a clip from where its object is. Without a sound device it keeps the same playing state in silence.</summary>
public sealed partial class AudioSource : Component
{
    public AudioClip? Clip { get; set; }
    public float Volume { get; set; } = 1;
    public float Pitch { get; set; } = 1;
    public bool IsLooping { get; set; }

    /// <summary>0 is heard the same everywhere, 1 comes from its place.</summary>
    public float SpatialBlend { get; set; } = 1;

    public float DopplerLevel { get; set; }
    public bool IsPlaying { get; private set; }

    /// <summary>From the beginning, also when it is playing.</summary>
    public void Play() => IsPlaying = true;

    public void Stop() => IsPlaying = false;
}
