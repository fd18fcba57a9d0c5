namespace Brelun.Content;

/// <summary>
/// Lets a GIF run in a texture. A copy has no pictures of its own: it shows the same texture, which the original keeps
/// moving.
/// </summary>
public sealed class BrelunGIFPlayer : Component
{
    private MovingPicture? m_myPlayer;
    private Task? m_reading;
    private double m_time;
    private int m_shown;
    private bool m_isPaused;

    // The picture after the one that is shown.
    private int m_next;
    private byte[] m_nextPixels = [];
    private JobHandle m_drawing;

    /// <summary>0 or less for no limit.</summary>
    public int m_maxMemoryAllowedMB = -1;

    /// <summary>Null until it is loaded, and when it could not be.</summary>
    public Texture? Texture { get; private set; }

    public long GetMemoryUse() => m_myPlayer?.MemoryUse ?? 0;

    /// <param name="onLoadComplete">In a later frame, also when the file is damaged.</param>
    public void PlayFromBytes(byte[] bytes, Action onLoadComplete)
    {
        ReleaseResources();
        long budget = Math.Max(m_maxMemoryAllowedMB, 0) * 1048576L;
        (MovingPicture Picture, byte[] First, byte[] Next)? read = null;
        m_reading = MultithreadedTaskManager.Instance.RunActionInParalell(() => read = Read(bytes, budget), () =>
        {
            m_reading = null;
            if (!this.IsAlive())
                return;
            if (read is var (picture, first, next))
                Begin(picture, first, next);
            onLoadComplete();
        });
    }

    public void Pause()
    {
        m_isPaused = true;
        if (m_myPlayer is null)
            Log.Info("Can't pause I'm a clone");
    }

    public void Resume() => m_isPaused = false;

    /// <summary>Frees the pictures. The texture belongs to whoever shows it.</summary>
    public void ReleaseResources()
    {
        if (m_reading is { } reading)
            MultithreadedTaskManager.Instance.OrNull()?.ForgetTask(reading);
        m_reading = null;
        m_myPlayer = null;
        Texture = null;
    }

    public void Uninitialize()
    {
        ReleaseResources();
        Destroy();
    }

    public void SetAsNewMasterPlayer(BrelunGIFPlayer oldMaster)
    {
        if (oldMaster.m_myPlayer is null)
            return;
        (m_myPlayer, Texture, m_time, m_shown) = (oldMaster.m_myPlayer, oldMaster.Texture, oldMaster.m_time, oldMaster.m_shown);
        (m_next, m_nextPixels, m_drawing) = (oldMaster.m_next, oldMaster.m_nextPixels, oldMaster.m_drawing);
        oldMaster.m_myPlayer = null;
    }

    protected override void OnFrame()
    {
        if (m_myPlayer is not { Count: > 1 } pictures || m_isPaused)
            return;
        m_time = (m_time + World.Clock.Delta) % pictures.Duration;
        int now = pictures.IndexAt(m_time);
        if (now == m_shown)
            return;
        m_shown = now;
        Show(pictures, now);
    }

    protected override void OnDestroyed()
    {
        if (m_reading is { } reading)
            MultithreadedTaskManager.Instance.OrNull()?.ForgetTask(reading);
    }

    private void Show(MovingPicture pictures, int index)
    {
        m_drawing.Complete();
        // A long frame may have passed over it.
        if (index != m_next)
            pictures.Draw(index, m_nextPixels);
        byte[] free = Texture!.Pixels;
        Texture.SetPixels(m_nextPixels);
        DrawAhead(pictures, (index + 1) % pictures.Count, free);
    }

    /// <summary>Dozens of GIFs may change in the same frame.</summary>
    private void DrawAhead(MovingPicture pictures, int index, byte[] pixels)
    {
        (m_next, m_nextPixels) = (index, pixels);
        m_drawing = World.Background.Schedule(() => pictures.Draw(index, pixels));
    }

    /// <summary>With its first two pictures drawn: a page of GIFs arrives at once, and fresh memory is slow.</summary>
    private static (MovingPicture, byte[], byte[])? Read(byte[] bytes, long budget)
    {
        if (MovingPicture.Load(bytes, budget) is not { } picture)
            return null;
        return (picture, Draw(0), picture.Count > 1 ? Draw(1) : []);

        byte[] Draw(int index)
        {
            var pixels = new byte[4 * picture.Width * picture.Height];
            picture.Draw(index, pixels);
            return pixels;
        }
    }

    private void Begin(MovingPicture picture, byte[] first, byte[] next)
    {
        (m_myPlayer, m_time, m_shown) = (picture, 0, 0);
        Texture = new Texture(picture.Width, picture.Height, first);
        (m_next, m_nextPixels) = (1, next);
    }
}
