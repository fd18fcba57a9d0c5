/*
 * Plays a mixer through an SDL audio stream. TryOpen starts SDL's audio and opens the default
 * device. Feed must then be called again and again, since each call only mixes until enough is
 * queued, and Dispose takes down the stream and SDL's audio.
 */
using SDL;
using static SDL.SDL3;

namespace Desktop.Sound;

/// <summary>
/// A sound server that came after the program: the library that mixes looks for one only once. This one may be asked
/// again and again.
/// </summary>
internal sealed unsafe class LateOutput : I_Output
{
    /// <summary>
    /// In bytes, as SDL counts its queue: eight pieces of two channels. Pieces of 480 frames would
    /// make 30720.
    /// </summary>
    private const int k_ahead = 8 * Output.k_piece * 2 * sizeof(float);

    private readonly SDL_AudioStream* m_stream;

    private LateOutput(SDL_AudioStream* stream) => m_stream = stream;

    public bool IsConnected
    {
        get
        {
            int count;
            // SDL allocates the list of devices; only the count is wanted, so the list is freed at
            // once.
            SDL_free(SDL_GetAudioPlaybackDevices(&count));
            return count > 0;
        }
    }

    internal static LateOutput? TryOpen()
    {
        // Must be set before the audio starts, because SDL chooses its driver then.
        SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "pipewire,pulseaudio");
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
            return null;
        var form = new SDL_AudioSpec { format = SDL_AudioFormat.SDL_AUDIO_F32LE, channels = 2, freq = Mixer.k_sampleRate };
        SDL_AudioStream* stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &form, null, 0);
        // A device opened this way starts paused and would play nothing without this.
        if (stream is not null && SDL_ResumeAudioStreamDevice(stream))
            return new LateOutput(stream);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        return null;
    }

    public void Feed(Mixer mixer)
    {
        float* piece = stackalloc float[Output.k_piece * 2];
        while (SDL_GetAudioStreamQueued(m_stream) < k_ahead)
        {
            mixer.Render(new Span<float>(piece, Output.k_piece * 2));
            if (!SDL_PutAudioStreamData(m_stream, (nint)piece, Output.k_piece * 2 * sizeof(float)))
                return;
        }
    }

    public void Dispose()
    {
        // The stream goes first, while the audio system it belongs to is still running.
        SDL_DestroyAudioStream(m_stream);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }
}
