namespace Platform.Audio;

/// <summary>
/// Plays a clip from where its object is. Without a sound device it plays just as long, in silence.
/// </summary>
public sealed class AudioSource : Component
{
    public AudioClip? Clip { get; set; }

    /// <summary>0 to 1; more counts as 1.</summary>
    public float Volume { get; set; } = 1;

    /// <summary>Speed, and the pitch with it.</summary>
    public float Pitch { get; set; } = 1;

    public bool IsLooping { get; set; }

    /// <summary>0 is heard the same everywhere, 1 comes from its place.</summary>
    public float SpatialBlend { get; set; } = 1;

    /// <summary>How much motion changes the pitch; 1 is as in nature.</summary>
    public float DopplerLevel { get; set; }

    /// <summary>Sound that is made while it plays, in place of a clip.</summary>
    public I_AudioStream? Stream { get; set; }

    public bool IsPlaying { get; private set; }

    /// <summary>Seconds of the clip that are over.</summary>
    public float Time { get; private set; }

    /// <summary>Another number for each time it was started.</summary>
    public int PlayCount { get; private set; }

    /// <summary>Plays from the beginning, also when it is playing.</summary>
    public void Play()
    {
        if (!IsActiveAndEnabled || Clip is null && Stream is null)
            return;
        Time = 0;
        PlayCount++;
        if (IsPlaying)
            return;
        IsPlaying = true;
        World.Sounds.Add(this);
    }

    public void Stop() => IsPlaying = false;

    protected override void OnDisabled() => Stop();

    protected override void CloneFrom(Component source, CloneMap copies)
    {
        base.CloneFrom(source, copies);
        var original = (AudioSource)source;
        (Clip, Volume, Pitch, IsLooping) = (original.Clip, original.Volume, original.Pitch, original.IsLooping);
        (SpatialBlend, DopplerLevel) = (original.SpatialBlend, original.DopplerLevel);
    }

    internal void Advance(float seconds)
    {
        if (Stream is not null || Clip is not { Length: > 0 } clip)
            return;
        Time += seconds * MathF.Max(Pitch, 0);
        if (Time < clip.Length)
            return;
        if (IsLooping)
            Time %= clip.Length;
        else
            Stop();
    }
}
