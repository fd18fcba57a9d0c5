using Desktop.Window;
using SDL;
using Silk.NET.OpenGL;

namespace Desktop.Graphics;

/// <summary>A window and the world in it.</summary>
public sealed class GameView : IDisposable
{
    private readonly GL m_gl;
    private readonly SceneRenderer m_renderer;
    private readonly List<Camera> m_cameras = [];
    private Surface m_surface;
    private Surface? m_targetSurface, m_film;

    /// <summary>Whether the window has the newest picture.</summary>
    private bool m_isShown;

    public GameView(WindowOptions? options = null)
    {
        Window = new GameWindow(options ?? new WindowOptions());
        m_gl = GL.GetApi(GameWindow.FindFunction);
        m_renderer = new SceneRenderer(m_gl);
        (int width, int height) = Window.Size;
        m_surface = new Surface(m_gl, width, height);
        Window.EventReceived += (in SDL_Event e) => m_isShown &= e.Type is < SDL_EventType.SDL_EVENT_WINDOW_FIRST or > SDL_EventType.SDL_EVENT_WINDOW_LAST;
    }

    public GameWindow Window { get; }

    /// <summary>Draws a small scene of its own in the time before there is a world to show, and so gets ready to draw that.</summary>
    public void Rehearse()
    {
        using World world = Rehearsal.MakeWorld();
        Paint(world);
        m_surface.Show();
    }

    /// <summary>Draws what the world's cameras see, and shows the first one's picture that has no other place to go.</summary>
    public void Draw(World world)
    {
        Paint(world);
        Show();
    }

    /// <summary>Draws as <see cref="Draw"/> does, but only if the window would show anything new.</summary>
    /// <returns>Whether it did.</returns>
    public bool Refresh(World world)
    {
        Paint(world, isForNews: true);
        m_renderer.Spare.GiveBack(isAtRest: m_isShown);
        if (m_isShown)
            return false;
        Show();
        return true;
    }

    /// <summary>Draws the world anew into a PNG file, also without a display.</summary>
    /// <returns>Its pixels, four bytes each.</returns>
    public byte[] Screenshot(World world, string path)
    {
        byte[] pixels = Read(world);
        PictureFile.SavePng(path, m_surface.Width, m_surface.Height, pixels);
        return pixels;
    }

    /// <summary>Draws the world anew. Four bytes a pixel.</summary>
    public byte[] Read(World world)
    {
        do
            Paint(world);
        while (m_renderer.IsSharpening);
        return m_surface.Read();
    }

    /// <summary>From the next picture on it is there for a film too, without the cards before the camera, and fitted into the film's size.</summary>
    public void BeginFilm(int width, int height)
    {
        EndFilm();
        m_film = new Surface(m_gl, width, height);
    }

    public void EndFilm()
    {
        m_film?.Dispose();
        m_film = null;
    }

    /// <summary>The newest picture for the film, four bytes a point and its lowest row first.</summary>
    public void ReadFilm(Span<byte> pixels) => m_film!.ReadResolved(pixels);

    public void Dispose()
    {
        EndFilm();
        m_surface.Dispose();
        m_targetSurface?.Dispose();
        m_renderer.Dispose();
        m_gl.Dispose();
        Window.Dispose();
    }

    private void Show()
    {
        m_surface.Show();
        Window.Present();
        m_isShown = true;
    }

    private void Paint(World world, bool isForNews = false)
    {
        (int width, int height) = Window.Size;
        if ((width, height) != (m_surface.Width, m_surface.Height))
        {
            m_surface.Dispose();
            m_surface = new Surface(m_gl, width, height);
        }
        m_cameras.Clear();
        world.FindAll(m_cameras);
        Camera? shown = null;
        foreach (Camera camera in m_cameras)
            if (camera.Target is null)
                shown ??= camera;
            else if (!camera.Target.IsDestroyed)
                PaintInto(camera.Target, world, camera);
        if (shown is null)
            return;
        (shown.Aspect, shown.Height) = ((float)width / height, height);
        m_isShown &= !m_renderer.Draw(world, shown, m_surface, isForNews, m_film);
    }

    private void PaintInto(Texture target, World world, Camera camera)
    {
        if (m_targetSurface is null || (m_targetSurface.Width, m_targetSurface.Height) != (target.Width, target.Height))
        {
            m_targetSurface?.Dispose();
            m_targetSurface = new Surface(m_gl, target.Width, target.Height);
        }
        camera.Aspect = (float)target.Width / target.Height;
        m_renderer.Draw(world, camera, m_targetSurface, isForNews: false);
        target.SetPixels(m_targetSurface.Read());
    }
}
