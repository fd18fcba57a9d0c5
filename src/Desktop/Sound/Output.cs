/*
 * Plays a mixer's sound through one OpenAL source and a fixed ring of buffers. TryOpen gets the
 * device and context, and the constructor makes the source and buffers in that context. Each Feed
 * takes back the buffers that have been heard, lets the mixer fill all free ones and queues them
 * again, so sound goes on only while Feed is called often enough.
 */
using static Desktop.Sound.OpenAl;

namespace Desktop.Sound;

internal sealed unsafe class Output : I_Output
{
    /// <summary>
    /// Samples of each ear in one buffer: 480 pairs are 960 floats.
    /// </summary>
    internal const int k_piece = 480;

    /// <summary>Enough for the thread to be late now and then.</summary>
    private const int k_ahead = 8;

    private readonly nint m_device;
    private readonly nint m_context;
    private readonly uint m_source;
    /// <summary>
    /// Buffers that wait to be filled; the others are queued on the source.
    /// </summary>
    private readonly Queue<uint> m_free = new(k_ahead);

    private Output(nint device, nint context)
    {
        (m_device, m_context) = (device, context);
        uint source;
        CreateSources(1, &source);
        m_source = source;
        // What is mixed already goes to the ears as it is.
        Set(m_source, k_directChannels, 1);
        uint* buffers = stackalloc uint[k_ahead];
        CreateBuffers(k_ahead, buffers);
        for (int i = 0; i < k_ahead; i++)
            m_free.Enqueue(buffers[i]);
    }

    public bool IsConnected
    {
        get
        {
            // Stays 0, and so counts as disconnected, if the query writes nothing.
            int isConnected = 0;
            GetDevice(m_device, k_connected, 1, &isConnected);
            return isConnected != 0;
        }
    }

    /// <summary>Null when the machine has nothing to play sound on.</summary>
    internal static Output? TryOpen()
    {
        nint device = OpenDevice(0);
        if (device == 0)
            return null;
        int* attributes = stackalloc[] { k_frequency, Mixer.k_sampleRate, 0 };
        nint context = CreateContext(device, attributes);
        // The constructor creates its source in the current context, so this comes first.
        if (context != 0 && MakeCurrentHere(context) != 0)
            return new Output(device, context);
        CloseDevice(device);
        return null;
    }

    public void Feed(Mixer mixer)
    {
        Get(m_source, k_buffersProcessed, out int processed);
        uint buffer;
        for (; processed > 0; processed--)
        {
            Unqueue(m_source, 1, &buffer);
            m_free.Enqueue(buffer);
        }
        float* piece = stackalloc float[k_piece * 2];
        while (m_free.TryDequeue(out buffer))
        {
            mixer.Render(new Span<float>(piece, k_piece * 2));
            Fill(buffer, k_stereoFloat, piece, k_piece * 2 * sizeof(float), Mixer.k_sampleRate);
            Queue(m_source, 1, &buffer);
        }
        // It stops by itself when it runs dry.
        Get(m_source, k_sourceState, out int state);
        // Also starts the source on the first call.
        if (state != k_playing)
            Play(m_source);
    }

    public void Dispose()
    {
        // A context has to be let go before it is destroyed, and destroyed before its device
        // closes.
        MakeCurrentHere(0);
        DestroyContext(m_context);
        CloseDevice(m_device);
    }
}
