using SDL;
using static SDL.SDL3;

namespace Desktop.Sound;

/// <summary>Plays what a mixer mixes, from a thread of its own.</summary>
public sealed unsafe class Speakers : IDisposable
{
    private const int k_piece = 480;
    private const int k_bytesPerFrame = 2 * sizeof(float);

    /// <summary>Enough for the thread to be late now and then.</summary>
    private const int k_ahead = 6 * k_piece * k_bytesPerFrame;

    private readonly Mixer m_mixer;
    private readonly SDL_AudioStream* m_stream;
    private readonly Thread m_thread;
    private volatile bool m_isClosing;

    private Speakers(Mixer mixer, SDL_AudioStream* stream)
    {
        m_mixer = mixer;
        m_stream = stream;
        SDL_ResumeAudioStreamDevice(stream);
        m_thread = new Thread(Feed) { IsBackground = true, Name = "Sound", Priority = ThreadPriority.Highest };
        m_thread.Start();
    }

    /// <summary>Null when the machine has nothing to play sound on.</summary>
    public static Speakers? TryOpen(Mixer mixer)
    {
        // Without a sound card its library would complain at length; sound servers may still lead elsewhere.
        if (OperatingSystem.IsLinux() && !Directory.Exists("/dev/snd"))
            SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "pipewire,pulseaudio");
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
            return null;
        var format = new SDL_AudioSpec { format = SDL_AudioFormat.SDL_AUDIO_F32LE, channels = 2, freq = Mixer.k_sampleRate };
        SDL_AudioStream* stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, null, 0);
        if (stream is not null)
            return new Speakers(mixer, stream);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        return null;
    }

    public void Dispose()
    {
        m_isClosing = true;
        m_thread.Join();
        SDL_DestroyAudioStream(m_stream);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }

    private void Feed()
    {
        Span<float> piece = stackalloc float[k_piece * 2];
        while (!m_isClosing)
        {
            while (SDL_GetAudioStreamQueued(m_stream) < k_ahead)
            {
                m_mixer.Render(piece);
                fixed (float* first = piece)
                    SDL_PutAudioStreamData(m_stream, (nint)first, piece.Length * sizeof(float));
            }
            Thread.Sleep(5);
        }
    }
}
