using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Desktop.Input;
using SDL;
using static SDL.SDL3;

namespace Desktop.Window;

public delegate void WindowEventHandler(in SDL_Event e);

/// <summary>
/// The program's window with its OpenGL context. Without a display it draws into memory; the rest is the same.
/// Windows may not be opened by two threads at a time.
/// </summary>
public sealed unsafe class GameWindow : IDisposable
{
    /// <summary>Milliseconds until the window manager has given the window its old size and place.</summary>
    private const ulong k_timeToSettle = 500;

    private readonly SDL_Window* m_window;
    private readonly SDL_GLContextState* m_context;
    private readonly DisplayLine? m_line;

    /// <summary>When to look whether the window can be seen.</summary>
    private ulong m_lookAt = ulong.MaxValue;

    /// <summary>Size of the window before it filled the screen.</summary>
    private (int Width, int Height) m_smallSize;

    public GameWindow(WindowOptions options)
    {
        Start(options.IsHeadless);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MAJOR_VERSION, 4);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_MINOR_VERSION, 1);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_FLAGS, SDL_GL_CONTEXT_FORWARD_COMPATIBLE_FLAG);
        // Pictures are drawn into surfaces of our own, so the window needs neither depth nor samples.
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 0);

        SDL_WindowFlags flags = SDL_WindowFlags.SDL_WINDOW_OPENGL | SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY;
        if (options.IsFullScreen)
            flags |= SDL_WindowFlags.SDL_WINDOW_FULLSCREEN;
        m_window = SDL_CreateWindow(options.Title, options.Width, options.Height, flags);
        if (m_window is null)
            throw Failure("open a window");
        m_line = DisplayLine.Of(m_window);
        m_context = SDL_GL_CreateContext(m_window);
        if (m_context is null)
            throw new WindowException($"""
                Brelun XR draws with OpenGL 4.1, which does not start here: {SDL_GetError()}
                Install the driver of your graphics card, or the one that needs none: apt-get install libgl1-mesa-dri
                """);
        SDL_GL_SetSwapInterval(1);
        FitDisplay(options);
        WindowIcon.Apply(m_window);
    }

    /// <summary>Finds the display before there are other threads: their locale changes for a moment meanwhile.</summary>
    public static void ReachDisplay()
    {
        InputMethod.ForgetAbsent();
        Start(isHeadless: false);
    }

    /// <summary>Tells of each event, in order, while <see cref="PumpEvents"/> runs.</summary>
    public event WindowEventHandler? EventReceived;

    public SDL_Window* Handle => m_window;

    /// <summary>Whether the window is drawn into memory, where nobody can see it.</summary>
    public static bool IsOffscreen => SDL_GetCurrentVideoDriver() is "offscreen" or null;

    /// <summary>Scene frames until the next picture, the present one included.</summary>
    public int StepsLeft { get; internal set; } = 1;

    /// <summary>Size in pixels, which differ from window units on dense displays.</summary>
    public (int Width, int Height) Size
    {
        get
        {
            int width, height;
            SDL_GetWindowSizeInPixels(m_window, &width, &height);
            return (Math.Max(width, 1), Math.Max(height, 1));
        }
    }

    /// <summary>Pictures a second that the display shows; 0 without one.</summary>
    public float RefreshRate
    {
        get
        {
            SDL_DisplayMode* mode = IsOffscreen ? null : SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(m_window));
            return mode is null ? 0 : mode->refresh_rate;
        }
    }

    public bool IsHidden => (SDL_GetWindowFlags(m_window) & (SDL_WindowFlags.SDL_WINDOW_MINIMIZED | SDL_WindowFlags.SDL_WINDOW_HIDDEN)) != 0;

    public bool IsFullScreen
    {
        get => (SDL_GetWindowFlags(m_window) & SDL_WindowFlags.SDL_WINDOW_FULLSCREEN) != 0;
        set
        {
            if (value && !IsFullScreen)
                m_smallSize = SizeInUnits;
            SDL_SetWindowFullscreen(m_window, value);
        }
    }

    private (int Width, int Height) SizeInUnits
    {
        get
        {
            int width, height;
            SDL_GetWindowSize(m_window, &width, &height);
            return (width, height);
        }
    }

    /// <summary>Takes in what has happened to the window. True when the user wants to close it, and when its display has gone.</summary>
    public bool PumpEvents()
    {
        bool isClosing = m_line is { IsBroken: true };
        SDL_Event e;
        while (SDL_PollEvent(&e))
        {
            if (e.Type is SDL_EventType.SDL_EVENT_QUIT or SDL_EventType.SDL_EVENT_WINDOW_CLOSE_REQUESTED)
                isClosing = true;
            else if (e.Type is SDL_EventType.SDL_EVENT_WINDOW_LEAVE_FULLSCREEN or SDL_EventType.SDL_EVENT_DISPLAY_REMOVED
                || e.Type == SDL_EventType.SDL_EVENT_DISPLAY_USABLE_BOUNDS_CHANGED && FindRoom(e.display.displayID) is null)
                m_lookAt = SDL_GetTicks() + k_timeToSettle;
            EventReceived?.Invoke(in e);
        }
        if (SDL_GetTicks() >= m_lookAt)
        {
            m_lookAt = ulong.MaxValue;
            ComeInside();
        }
        return isClosing;
    }

    /// <summary>Whether waiting for events is enough. Game controllers have to be asked instead.</summary>
    internal bool TellsOfEvents => !SDL_HasGamepad();

    /// <returns>False when the time is over.</returns>
    internal bool AwaitEvent(int milliseconds) => SDL_WaitEventTimeout(null, milliseconds);

    /// <summary>Changes the size, in window units.</summary>
    public void Resize(int width, int height) => SDL_SetWindowSize(m_window, width, height);

    /// <summary>Brings the window before all others. Where the desktop doesn't allow that, it shows that the window calls. For any thread.</summary>
    public void ComeToFront() => SDL_RunOnMainThread(&Raise, (nint)m_window, false);

    /// <summary>Tells something in a small window of its own, until the user closes it.</summary>
    public static void Tell(string text) => SDL_ShowSimpleMessageBox(SDL_MessageBoxFlags.SDL_MESSAGEBOX_INFORMATION, "Brelun XR", text, null);

    public void Present() => SDL_GL_SwapWindow(m_window);

    internal static nint FindFunction(string name) => SDL_GL_GetProcAddress(name);

    public void Dispose()
    {
        SDL_GL_DestroyContext(m_context);
        SDL_DestroyWindow(m_window);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
    }

    /// <summary>Where a display wants all things larger and leaves it to the windows, this one opens larger, as far as there is room.</summary>
    private void FitDisplay(WindowOptions options)
    {
        float scale = SDL_GetWindowDisplayScale(m_window) / SDL_GetWindowPixelDensity(m_window);
        if (scale > 1 && FindRoom() is { } room)
            Centre(room, (int)(options.Width * scale), (int)(options.Height * scale));
    }

    /// <summary>Brings the window back to where it can be seen: its place may have gone with a display.</summary>
    private void ComeInside()
    {
        if (IsFullScreen || FindRoom() is not { } room)
            return;
        int x, y;
        SDL_GetWindowPosition(m_window, &x, &y);
        (int width, int height) = SizeInUnits;
        if (x >= room.x && y >= room.y && x + width <= room.x + room.w && y + height <= room.y + room.h)
            return;
        // Some window managers leave it as large as the display.
        if (width > room.w && height > room.h && m_smallSize is { Width: > 0 } small)
            (width, height) = small;
        Centre(room, width, height);
    }

    /// <summary>What the display leaves for the picture, between the window's own edges.</summary>
    private SDL_Rect? FindRoom()
    {
        if (IsOffscreen || (FindRoom(SDL_GetDisplayForWindow(m_window)) ?? FindRoom(SDL_GetPrimaryDisplay())) is not { } room)
            return null;
        SDL_SyncWindow(m_window);
        int top = 0, left = 0, bottom = 0, right = 0;
        SDL_GetWindowBordersSize(m_window, &top, &left, &bottom, &right);
        return new SDL_Rect { x = room.x + left, y = room.y + top, w = room.w - left - right, h = room.h - top - bottom };
    }

    /// <summary>A display that is switched off but still plugged in has none.</summary>
    private static SDL_Rect? FindRoom(SDL_DisplayID display)
    {
        SDL_Rect room;
        return SDL_GetDisplayUsableBounds(display, &room) && room.w > 0 && room.h > 0 ? room : null;
    }

    private void Centre(SDL_Rect room, int width, int height)
    {
        (width, height) = (Math.Min(width, room.w), Math.Min(height, room.h));
        SDL_SetWindowSize(m_window, width, height);
        SDL_SetWindowPosition(m_window, room.x + (room.w - width) / 2, room.y + (room.h - height) / 2);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Raise(nint window)
    {
        if ((SDL_GetWindowFlags((SDL_Window*)window) & SDL_WindowFlags.SDL_WINDOW_MINIMIZED) != 0)
            SDL_RestoreWindow((SDL_Window*)window);
        SDL_RaiseWindow((SDL_Window*)window);
    }

    private static void Start(bool isHeadless)
    {
        SDL_SetHint(SDL_HINT_VIDEO_DRIVER, isHeadless ? "offscreen" : OperatingSystem.IsLinux() ? "x11,wayland,offscreen" : "");
        // The press that brings the window to the front counts.
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO))
            throw Failure("reach a display");
        if (!isHeadless && IsOffscreen)
        {
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
            throw new WindowException("There is no display to open a window on. Start with --headless to run without one.");
        }
    }

    private static WindowException Failure(string purpose) => new($"Could not {purpose}: {SDL_GetError()}");
}

/// <summary>The window or its OpenGL context can't be had. The message is for the person who started the program.</summary>
public sealed class WindowException(string message) : Exception(message);
