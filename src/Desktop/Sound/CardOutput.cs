/*
 * Plays stereo floats straight through ALSA. TryOpen checks for the library, opens the card and
 * sets its format, and hands out an object only when all of that succeeded. Play then blocks until
 * the card has taken the samples, and Dispose closes the handle. The native calls report errors as
 * negative numbers.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Desktop.Sound;

/// <summary>The sound card itself, on machines without a sound server.</summary>
internal sealed unsafe partial class CardOutput : I_Output
{
    private const string k_library = "libasound.so.2";
    private const int k_playback = 0;
    private const int k_floats = 14;
    private const int k_inTurn = 3;

    /// <summary>
    /// Tried once per process, so that a missing library makes TryOpen return null instead of the
    /// first native call throwing.
    /// </summary>
    private static readonly bool s_isInstalled = NativeLibrary.TryLoad(k_library, out _);

    private readonly nint m_card;

    private CardOutput(nint card) => m_card = card;

    /// <summary>Opens the sound card. Null when there is none, or when it is taken.</summary>
    internal static CardOutput? TryOpen()
    {
        if (!s_isInstalled || !Directory.Exists("/dev/snd"))
            return null;
        // It would complain at length of what is no error here.
        SendErrors(&Ignore);
        // Mode 0 opens the card in blocking mode, which is what makes Play wait for room.
        if (Open(out nint card, "default", k_playback, 0) < 0)
            return null;
        // The latency goes from samples to microseconds: 4800 samples at 48000 a second would be
        // 100000. The long constant matters, because the product 4800000000 no longer fits an int.
        if (Prepare(card, k_floats, k_inTurn, 2, Mixer.k_sampleRate, 1, (uint)(Speakers.k_ahead * 1_000_000L / Mixer.k_sampleRate)) >= 0)
            return new CardOutput(card);
        // No object owns the handle yet, so nobody else would close it.
        Close(card);
        return null;
    }

    public bool Play(ReadOnlySpan<float> samples)
    {
        while (samples.Length > 0)
        {
            // ALSA counts frames of two floats. Of 960 floats, 480 frames are offered; if it takes
            // 200, the next round starts at float 400.
            nint played = Write(m_card, samples, (nuint)samples.Length / 2);
            if (played > 0)
                samples = samples[((int)played * 2)..];
            // It stops when it runs dry, and while the computer sleeps.
            else if (Recover(m_card, (int)played, 1) < 0)
                return false;
        }
        return true;
    }

    public void Dispose() => Close(m_card);

    /// <summary>
    /// Native code calls this through its address, so it must stay static and keep the C calling
    /// convention.
    /// </summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Ignore(nint file, int line, nint function, int error, nint message)
    {
    }

    [LibraryImport(k_library, EntryPoint = "snd_lib_error_set_handler")]
    private static partial int SendErrors(delegate* unmanaged[Cdecl]<nint, int, nint, int, nint, void> to);

    [LibraryImport(k_library, EntryPoint = "snd_pcm_open", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int Open(out nint card, string name, int direction, int mode);

    [LibraryImport(k_library, EntryPoint = "snd_pcm_set_params")]
    private static partial int Prepare(nint card, int samples, int order, uint channels, uint rate, int mayResample, uint microsecondsAhead);

    [LibraryImport(k_library, EntryPoint = "snd_pcm_writei")]
    private static partial nint Write(nint card, ReadOnlySpan<float> samples, nuint frames);

    [LibraryImport(k_library, EntryPoint = "snd_pcm_recover")]
    private static partial int Recover(nint card, int error, int isSilent);

    [LibraryImport(k_library, EntryPoint = "snd_pcm_close")]
    private static partial int Close(nint card);
}
