/*
 * Binds the native functions and constants of OpenAL Soft that the mixer and its buffers use. The
 * functions whose entry points begin with alc manage the device and its context; the others act on
 * the current context, so MakeCurrent has to succeed before them. The device is a loopback: it
 * plays nothing by itself, and time in it advances only as Render fetches samples.
 */
using System.Runtime.InteropServices;

namespace Desktop.Sound;

/// <summary>The calls of OpenAL Soft that are needed here.</summary>
internal static unsafe partial class OpenAl
{
    private const string k_library = "openal";

    internal const int k_pitch = 0x1003;
    internal const int k_position = 0x1004;
    internal const int k_velocity = 0x1006;
    internal const int k_looping = 0x1007;
    internal const int k_buffer = 0x1009;
    internal const int k_gain = 0x100A;
    internal const int k_orientation = 0x100F;
    internal const int k_sourceRelative = 0x202;
    /// <summary>
    /// Read with Get; k_playing is one of the values it can have, not a property.
    /// </summary>
    internal const int k_sourceState = 0x1010;
    internal const int k_playing = 0x1012;
    internal const int k_buffersQueued = 0x1015;
    internal const int k_buffersProcessed = 0x1016;
    /// <summary>
    /// Counted from the start of the whole queue when several buffers are queued, not from the
    /// current buffer.
    /// </summary>
    internal const int k_sampleOffset = 0x1025;
    /// <summary>
    /// Formats for Fill: a frame takes 4 bytes in mono and 8 in stereo.
    /// </summary>
    internal const int k_monoFloat = 0x10010;
    internal const int k_stereoFloat = 0x10011;

    /// <summary>
    /// A name of 0 is a null pointer and stands for the default device. The result is 0 on failure.
    /// </summary>
    [LibraryImport(k_library, EntryPoint = "alcLoopbackOpenDeviceSOFT")]
    internal static partial nint OpenLoopback(nint name);

    /// <summary>
    /// The attributes are pairs of key and value, and a single 0 ends the list.
    /// </summary>
    [LibraryImport(k_library, EntryPoint = "alcCreateContext")]
    internal static partial nint CreateContext(nint device, int* attributes);

    /// <summary>
    /// Returns 0 on failure. Passing 0 releases the current context, which has to happen before it
    /// is destroyed.
    /// </summary>
    [LibraryImport(k_library, EntryPoint = "alcMakeContextCurrent")]
    internal static partial byte MakeCurrent(nint context);

    [LibraryImport(k_library, EntryPoint = "alcDestroyContext")]
    internal static partial void DestroyContext(nint context);

    /// <summary>
    /// Comes last, after the contexts of the device are destroyed.
    /// </summary>
    [LibraryImport(k_library, EntryPoint = "alcCloseDevice")]
    internal static partial byte CloseDevice(nint device);

    /// <summary>
    /// Counts frames, not floats: memory for 960 floats takes 480 stereo frames.
    /// </summary>
    [LibraryImport(k_library, EntryPoint = "alcRenderSamplesSOFT")]
    internal static partial void Render(nint device, float* samples, int frames);

    [LibraryImport(k_library, EntryPoint = "alGenSources")]
    internal static partial void CreateSources(int count, uint* sources);

    [LibraryImport(k_library, EntryPoint = "alGenBuffers")]
    internal static partial void CreateBuffers(int count, uint* buffers);

    /// <summary>
    /// Copies the data, so the memory needs to stay pinned only during the call. The size is in
    /// bytes.
    /// </summary>
    [LibraryImport(k_library, EntryPoint = "alBufferData")]
    internal static partial void Fill(uint buffer, int format, void* data, int bytes, int sampleRate);

    /// <summary>
    /// The type of the value picks the overload: 1f comes here, while a plain 1 goes to alSourcei.
    /// </summary>
    [LibraryImport(k_library, EntryPoint = "alSourcef")]
    internal static partial void Set(uint source, int property, float value);

    [LibraryImport(k_library, EntryPoint = "alSource3f")]
    internal static partial void Set(uint source, int property, float x, float y, float z);

    [LibraryImport(k_library, EntryPoint = "alSourcei")]
    internal static partial void Set(uint source, int property, int value);

    [LibraryImport(k_library, EntryPoint = "alGetSourcei")]
    internal static partial void Get(uint source, int property, out int value);

    [LibraryImport(k_library, EntryPoint = "alSourcePlay")]
    internal static partial void Play(uint source);

    /// <summary>
    /// Also marks the queued buffers as processed, so that they can be unqueued.
    /// </summary>
    [LibraryImport(k_library, EntryPoint = "alSourceStop")]
    internal static partial void Stop(uint source);

    [LibraryImport(k_library, EntryPoint = "alSourceQueueBuffers")]
    internal static partial void Queue(uint source, int count, uint* buffers);

    /// <summary>
    /// Takes only processed buffers, oldest first, and writes their names to the array. Ask for
    /// k_buffersProcessed before, since asking for more is an error.
    /// </summary>
    [LibraryImport(k_library, EntryPoint = "alSourceUnqueueBuffers")]
    internal static partial void Unqueue(uint source, int count, uint* buffers);

    [LibraryImport(k_library, EntryPoint = "alListener3f")]
    internal static partial void SetListener(int property, float x, float y, float z);

    /// <summary>
    /// For k_orientation it reads six floats: the direction of view, then the one that points up.
    /// </summary>
    [LibraryImport(k_library, EntryPoint = "alListenerfv")]
    internal static partial void SetListener(int property, float* values);
}
