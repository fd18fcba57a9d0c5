using System.Runtime.InteropServices;

namespace Desktop.Sound;

/// <summary>The session's sound server: PulseAudio, or PipeWire in its place.</summary>
internal sealed partial class ServerOutput : I_Output
{
    private const string k_library = "libpulse-simple.so.0";
    private const int k_playback = 1;
    private const int k_floats = 5;
    private const uint k_asUsual = uint.MaxValue;

    /// <summary>
    /// Samples of silence before a new sound. A server that ran dry takes back the silence that it made up meanwhile, and recordings of it miss up to 30 ms of
    /// what follows.
    /// </summary>
    private const int k_taken = Mixer.k_sampleRate / 25;

    private static readonly bool s_isInstalled = NativeLibrary.TryLoad(k_library, out _);

    private readonly nint m_stream;

    private ServerOutput(nint stream) => m_stream = stream;

    /// <summary>Opens the sound server. Null when there is none. May be asked again and again.</summary>
    internal static ServerOutput? TryOpen(string? server)
    {
        if (!s_isInstalled)
            return null;
        var form = new Form(k_floats, Mixer.k_sampleRate, Channels: 2);
        var waiting = new Waiting(k_asUsual, Wanted: Speakers.k_ahead * 2 * sizeof(float), k_asUsual, k_asUsual, k_asUsual);
        nint stream = Open(server, "Brelun XR", k_playback, null, "Brelun XR", in form, 0, in waiting, out _);
        if (stream == 0)
            return null;
        var output = new ServerOutput(stream);
        // Its very first beginning takes longest.
        output.Play(new float[Speakers.k_ahead * 2]);
        return output;
    }

    public bool Play(ReadOnlySpan<float> samples) => Write(m_stream, samples, (nuint)samples.Length * sizeof(float), out _) >= 0;

    public bool Wake() => Play(new float[k_taken * 2]);

    public void Dispose() => Close(m_stream);

    [LibraryImport(k_library, EntryPoint = "pa_simple_new", StringMarshalling = StringMarshalling.Utf8)]
    private static partial nint Open(string? server, string program, int direction, string? device, string stream, in Form form, nint places,
        in Waiting waiting, out int error);

    [LibraryImport(k_library, EntryPoint = "pa_simple_write")]
    private static partial int Write(nint stream, ReadOnlySpan<float> samples, nuint bytes, out int error);

    [LibraryImport(k_library, EntryPoint = "pa_simple_free")]
    private static partial void Close(nint stream);

    private readonly record struct Form(int Samples, uint Rate, byte Channels);

    /// <summary>Bytes that the server has before they are heard.</summary>
    private readonly record struct Waiting(uint Most, uint Wanted, uint Beginning, uint Least, uint Recorded);
}
