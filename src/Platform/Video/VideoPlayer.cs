using System.Collections.Concurrent;
using Platform.Audio;
using Platform.Jobs;

namespace Platform.Video;

/// <summary>
/// Plays a film from a file or the web into a texture. Where its sound is heard, the pictures follow that; else they follow
/// game time. After a jump the old picture stays until the new one is there.
/// </summary>
public sealed partial class VideoPlayer : Component
{
    /// <summary>Seconds before its end at which a film that loops begins to read its start.</summary>
    private const double k_beforeLoop = 1.5;

    private readonly ConcurrentBag<byte[]> m_spare = [];
    private string m_address = "";
    private FilmGate? m_gate;
    private Task? m_opening;
    private FilmFacts? m_facts;
    private FileMemory.Share? m_memory;
    private FilmReader? m_reader;
    private FilmReader? m_following;
    private FilmSound? m_sound;

    /// <summary>What reads the film after a jump: its first picture replaces the present one.</summary>
    private FilmReader? m_coming;

    /// <summary>Where to go once the last jump has ended.</summary>
    private double? m_wanted;

    /// <summary>Since the start of the reader.</summary>
    private double m_time;

    /// <summary>When the present round of a reader without an end began.</summary>
    private double m_roundStart;

    private byte[]? m_shown;

    public ListenerList Ready { get; } = new();

    /// <summary>It began to play or went on.</summary>
    public ListenerList Started { get; } = new();

    public ListenerList Paused { get; } = new();

    /// <summary>Those who hear of each end, also when it begins again.</summary>
    public ListenerList Finished { get; } = new();

    /// <summary>Those who hear that there will be no film, and why.</summary>
    public ListenerList<string> Failed { get; } = new();

    /// <summary>Where it sounds; without one its sound isn't even read.</summary>
    public AudioSource? Output { get; set; }

    public bool IsLooping { get; set; }

    /// <summary>It has been told to, though its first picture may not be there yet.</summary>
    public bool IsPlaying { get; private set; }

    /// <summary>The present picture; null before the first.</summary>
    public Texture? Texture { get; private set; }

    public int Width => m_facts?.Width ?? 0;
    public int Height => m_facts?.Height ?? 0;

    /// <summary>Seconds of the whole film; 0 when that is unknown.</summary>
    public double Length => m_facts?.Duration ?? 0;

    public bool CanSetTime => Length > 0;

    /// <summary>Seconds from its beginning to what is shown now.</summary>
    public double Time
    {
        get => m_wanted ?? m_coming?.Start ?? (m_reader is { } reader ? reader.Start + m_time - m_roundStart : 0);
        set
        {
            if (CanSetTime && double.IsFinite(value))
                GoTo(Math.Clamp(value, 0, Math.Max(0, Length - 2 / m_facts!.Rate)));
        }
    }

    private bool IsPatient => World.Options.WaitsForBackgroundWork;

    /// <summary>Where the present reader, or its round, ends.</summary>
    private double End => m_reader is { } reader && Length > 0 ? m_roundStart + Length - reader.Start : double.PositiveInfinity;

    /// <param name="address">A file's path, or an address on the web.</param>
    public void Open(string address)
    {
        Close();
        if (Uri.TryCreate(address, UriKind.Absolute, out Uri? film) && film.Scheme is "http" or "https")
            m_gate = new FilmGate(World.Web, film);
        string source = m_address = m_gate?.Address ?? address;
        m_opening = World.Background.Run(this, () => FilmFacts.Read(source), Begin, failure => Fail(failure.Message));
    }

    public void Play()
    {
        IsPlaying = true;
        if (m_reader is null)
            return;
        if (m_coming is null && (m_time > End - k_sample || m_reader.IsExhausted))
            GoTo(0);
        Started.Run();
    }

    public void Pause()
    {
        if (!IsPlaying)
            return;
        IsPlaying = false;
        Output.OrNull()?.Stop();
        Paused.Run();
    }

    /// <summary>Ends the film and goes back to its beginning.</summary>
    public void Stop()
    {
        IsPlaying = false;
        Output.OrNull()?.Stop();
        if (m_reader is not null)
            GoTo(0);
    }

    /// <summary>Forgets the film; its last picture stays.</summary>
    public void Close()
    {
        if (m_opening is { } opening)
            World.Background.Forget(this, opening);
        Output.OrNull()?.Stop();
        m_reader?.Dispose();
        m_following?.Dispose();
        m_coming?.Dispose();
        m_gate?.Dispose();
        m_memory?.Dispose();
        (m_gate, m_opening, m_facts, m_reader, m_following, m_coming, m_wanted, m_time, m_roundStart) = (null, null, null, null, null, null, null, 0, 0);
    }

    protected override void OnFrame()
    {
        if (m_coming is not null)
            AwaitJump();
        else if (IsPlaying && m_reader is not null)
            Advance();
    }

    protected override void OnDisabled() => Output.OrNull()?.Stop();

    protected override void OnDestroyed()
    {
        Close();
        Texture?.Destroy();
    }

    private void Begin(FilmFacts facts)
    {
        m_opening = null;
        m_memory = FileMemory.Shown.TryTake(facts.MemoryUse);
        if (m_memory is null)
        {
            Fail("There is no room for another film");
            return;
        }
        m_facts = Output is null ? facts with { HasSound = false } : facts;
        m_wanted = 0;
        GoToWanted();
    }

    private void Fail(string reason)
    {
        Close();
        IsPlaying = false;
        Failed.Run(reason);
    }

    /// <summary>Leads to a place of the film. While somebody drags a slider only the last one counts.</summary>
    private void GoTo(double time)
    {
        m_wanted = time;
        if (m_coming is null)
            GoToWanted();
    }

    private void GoToWanted()
    {
        Output.OrNull()?.Stop();
        m_following?.Dispose();
        m_following = null;
        m_coming = ReadFrom(m_wanted!.Value);
        m_wanted = null;
    }

    private FilmReader? ReadFrom(double start)
    {
        try
        {
            // What has no sound to keep in step with can leave the loop to the reader.
            return new FilmReader(m_address, m_facts!, start, isEndless: IsLooping && !m_facts!.HasSound && start == 0 && Length > 0, m_spare);
        }
        catch (FilmException e)
        {
            Fail(e.Message);
            return null;
        }
    }

    private void AwaitJump()
    {
        FilmReader coming = m_coming!;
        byte[]? first = coming.Take(0, IsPatient);
        if (first is null && !coming.HasBegun)
            return;
        if (first is null && m_reader is null)
        {
            Fail(coming.Failure ?? "There is nothing to see");
            return;
        }
        bool isFirst = m_reader is null;
        m_reader?.Dispose();
        (m_reader, m_coming, m_time, m_roundStart) = (coming, null, 0, 0);
        if (first is not null)
            Show(first);
        if (m_wanted is not null)
            GoToWanted();
        if (!isFirst)
            return;
        Ready.Run();
        if (IsPlaying)
            Started.Run();
    }

    private void Show(byte[] picture)
    {
        if (m_shown is { } shown)
            m_spare.Add(shown);
        m_shown = picture;
        if (Texture is null || (Texture.Width, Texture.Height) != (Width, Height))
        {
            Texture?.Destroy();
            Texture = new Texture(Width, Height, []);
        }
        Texture.SetPlanes(picture);
    }
}
