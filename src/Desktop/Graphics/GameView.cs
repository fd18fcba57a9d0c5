using Desktop.Window;
using Silk.NET.OpenGL;

namespace Desktop.Graphics;

/// <summary>A window and the world in it.</summary>
public sealed class GameView : IDisposable
{
    private readonly GL m_gl;
    private readonly SceneRenderer m_renderer;
    private Surface m_surface;

    public GameView(WindowOptions? options = null)
    {
        Window = new GameWindow(options ?? new WindowOptions());
        m_gl = GL.GetApi(GameWindow.FindFunction);
        m_renderer = new SceneRenderer(m_gl);
        (int width, int height) = Window.Size;
        m_surface = new Surface(m_gl, width, height);
    }

    public GameWindow Window { get; }

    /// <summary>Draws what the world's first camera sees and shows it.</summary>
    public void Draw(World world)
    {
        Paint(world);
        m_surface.Show();
        Window.Present();
    }

    /// <summary>Draws the world anew into a PNG file, also without a display.</summary>
    public void Screenshot(World world, string path)
    {
        Paint(world);
        PictureFile.SavePng(path, m_surface.Width, m_surface.Height, m_surface.Read());
    }

    public void Dispose()
    {
        m_surface.Dispose();
        m_renderer.Dispose();
        m_gl.Dispose();
        Window.Dispose();
    }

    private void Paint(World world)
    {
        (int width, int height) = Window.Size;
        if ((width, height) != (m_surface.Width, m_surface.Height))
        {
            m_surface.Dispose();
            m_surface = new Surface(m_gl, width, height);
        }
        if (world.Find<Camera>() is not { } camera)
            return;
        camera.Aspect = (float)width / height;
        m_renderer.Draw(world, camera, m_surface);
    }
}
