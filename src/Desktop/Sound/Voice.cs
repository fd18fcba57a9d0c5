using Platform.Audio;
using static Desktop.Sound.OpenAl;

namespace Desktop.Sound;

/// <summary>One source of the mixer while it speaks for an <see cref="AudioSource"/>.</summary>
internal sealed unsafe class Voice
{
    /// <summary>A second of a film: it is heard on while a busy machine takes long for a frame.</summary>
    private const int k_streamBuffers = 20;

    private const int k_streamPiece = 2400;

    private const float k_mostGain = 1;

    /// <summary>Metres a second: what is faster was put elsewhere, and sounds as if it stood still.</summary>
    private const float k_fastest = 15;

    private readonly uint m_source;
    private readonly Queue<uint> m_free = new(k_streamBuffers);

    /// <summary>Lengths of the pieces that the mixer has, in their order.</summary>
    private readonly Queue<int> m_queued = new(k_streamBuffers);

    private long m_heard;
    private readonly float[] m_piece = new float[k_streamPiece];
    private bool m_hasStreamed;
    private int m_playCount;
    private Vector3 m_lastPosition;
    private (Vector3 Position, float Volume, float Pitch) m_told;

    internal Voice()
    {
        uint source;
        CreateSources(1, &source);
        m_source = source;
    }

    internal AudioSource? Owner { get; private set; }

    /// <summary>Goes on without end as it is now: the mixer needs nobody for that.</summary>
    internal bool IsSteady { get; private set; }

    /// <summary>The clip has ended by itself in the world, whose time may run in leaps, but not yet in the mixer.</summary>
    internal bool IsRingingOut
    {
        get
        {
            Get(m_source, k_sourceState, out int state);
            return state == k_playing && Owner is { Stream: null, IsLooping: false, Clip: { } clip } owner && owner.Time >= clip.Length;
        }
    }

    internal void Begin(AudioSource owner)
    {
        Owner = owner;
        m_playCount = owner.PlayCount - 1;
        m_lastPosition = owner.Transform.Position;
    }

    internal void End()
    {
        OpenAl.Stop(m_source);
        if (m_hasStreamed)
            TakeBackBuffers();
        Set(m_source, k_buffer, 0);
        Owner = null;
    }

    internal void Update(ClipBuffers buffers, Pose ear, float delta)
    {
        AudioSource owner = Owner!;
        var told = (owner.Transform.Position, owner.Volume, owner.Pitch);
        IsSteady = owner is { IsLooping: true, Stream: null } && m_playCount == owner.PlayCount && told == m_told;
        m_told = told;
        Place(owner, ear, delta);
        Set(m_source, k_gain, Math.Clamp(owner.Volume, 0, k_mostGain));
        Set(m_source, k_pitch, Math.Clamp(owner.Pitch, 0.05f, 8));
        if (owner.Stream is { } stream)
        {
            if (m_playCount != owner.PlayCount)
                BeginStream(owner.PlayCount);
            Feed(stream);
            return;
        }
        Set(m_source, k_looping, owner.IsLooping ? 1 : 0);
        if (m_playCount == owner.PlayCount)
            return;
        m_playCount = owner.PlayCount;
        OpenAl.Stop(m_source);
        Set(m_source, k_buffer, (int)buffers.Of(owner.Clip!, isMono: owner.SpatialBlend > 0));
        Play(m_source);
    }

    private void Place(AudioSource owner, Pose ear, float delta)
    {
        Vector3 position = owner.Transform.Position;
        Vector3 velocity = delta > 0 ? (position - m_lastPosition) / delta : Vector3.Zero;
        m_lastPosition = position;
        // What is put elsewhere doesn't move there.
        velocity = velocity.Length() > k_fastest ? Vector3.Zero : velocity * owner.DopplerLevel;
        bool isFlat = owner.SpatialBlend <= 0;
        Vector3 heard = isFlat ? Vector3.Zero : ear.Position.LerpTo(position, owner.SpatialBlend);
        Set(m_source, k_sourceRelative, isFlat ? 1 : 0);
        // OpenAL looks along -z.
        Set(m_source, k_position, heard.X, heard.Y, -heard.Z);
        Set(m_source, k_velocity, velocity.X, velocity.Y, -velocity.Z);
    }

    /// <summary>Begins a stream without what is left of the time before.</summary>
    private void BeginStream(int playCount)
    {
        m_playCount = playCount;
        CreateStreamBuffers();
        OpenAl.Stop(m_source);
        TakeBackBuffers();
        // What loops never gives its pieces back.
        Set(m_source, k_looping, 0);
        m_heard = 0;
    }

    private void Feed(I_AudioStream stream)
    {
        TakeBackBuffers();
        while (m_free.Count > 0 && stream.Read(m_piece) is > 0 and int count)
        {
            uint buffer = m_free.Dequeue();
            fixed (float* first = m_piece)
                Fill(buffer, k_monoFloat, first, count * sizeof(float), stream.SampleRate);
            Queue(m_source, 1, &buffer);
            m_queued.Enqueue(count);
        }
        Get(m_source, k_sourceState, out int state);
        Get(m_source, k_buffersQueued, out int queued);
        // It stops by itself when it runs dry.
        if (state != k_playing && queued > 0)
            Play(m_source);
        Get(m_source, k_sampleOffset, out int offset);
        stream.NoteHeard(m_heard + offset);
    }

    private void CreateStreamBuffers()
    {
        if (m_hasStreamed)
            return;
        m_hasStreamed = true;
        uint* created = stackalloc uint[k_streamBuffers];
        CreateBuffers(k_streamBuffers, created);
        for (int i = 0; i < k_streamBuffers; i++)
            m_free.Enqueue(created[i]);
    }

    private void TakeBackBuffers()
    {
        Get(m_source, k_buffersProcessed, out int processed);
        for (; processed > 0; processed--)
        {
            uint buffer;
            Unqueue(m_source, 1, &buffer);
            if (buffer != 0)
                m_free.Enqueue(buffer);
            if (m_queued.TryDequeue(out int length))
                m_heard += length;
        }
    }
}
