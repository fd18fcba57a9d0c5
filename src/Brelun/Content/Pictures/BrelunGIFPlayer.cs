namespace Brelun.Content;

/// <summary>
/// Lets a GIF run in a texture. A copy has no pictures of its own: it shows the same texture, which the original keeps
/// moving. Each picture is read while the one before it is seen; if that takes too long, time waits.
/// </summary>
public sealed class BrelunGIFPlayer : Component
{
    private const int k_longestStill = 2048;

    private MovingPicture? m_myPlayer;
    private Task? m_reading;
    private double m_time;
    private int m_shown;
    private bool m_isPaused;

    // A picture after the one that is shown.
    private int m_next;
    private byte[] m_nextPixels = [];
    private JobHandle m_drawing;

    /// <summary>0 or less for no limit. What would take more stands still.</summary>
    public int m_maxMemoryAllowedMB = -1;

    /// <summary>The picture that is shown now. Null until it is loaded, and when it could not be.</summary>
    public Texture? Texture { get; private set; }

    /// <summary>What the edges of its first picture are like.</summary>
    internal PictureEdge Edge { get; private set; }

    public long GetMemoryUse() => m_myPlayer?.MemoryUse ?? GameUtils.GetTextureMemoryUse(Texture);

    /// <param name="onLoadComplete">In a later frame, also when the file is damaged.</param>
    public void PlayFromBytes(byte[] bytes, Action onLoadComplete)
    {
        ReleaseResources();
        long budget = Math.Max(m_maxMemoryAllowedMB, 0) * 1048576L;
        (MovingPicture? Moving, Texture? First, PictureEdge Edge, byte[] Next) read = (null, null, default, []);
        m_reading = MultithreadedTaskManager.Instance.RunActionInParalell(() => read = Read(bytes, budget), () =>
        {
            m_reading = null;
            if (!this.IsAlive())
            {
                read.Moving?.Dispose();
                return;
            }
            (m_myPlayer, Texture, Edge, m_nextPixels) = read;
            (m_time, m_shown, m_next) = (0, 0, 1);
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
        LetGo();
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
        if (m_myPlayer is not { Count: > 1 } pictures || m_isPaused || !m_drawing.IsFinished)
            return;
        m_time = (m_time + World.Clock.Delta) % pictures.Duration;
        int passed = Steps(pictures.IndexAt(m_time));
        if (passed > 0 && passed >= Steps(m_next))
            ShowNext(pictures);

        int Steps(int index) => (index - m_shown + pictures.Count) % pictures.Count;
    }

    protected override void OnDestroyed()
    {
        if (m_reading is { } reading)
            MultithreadedTaskManager.Instance.OrNull()?.ForgetTask(reading);
        LetGo();
    }

    private void LetGo()
    {
        m_drawing.Complete();
        m_myPlayer?.Dispose();
        m_myPlayer = null;
    }

    private void ShowNext(MovingPicture pictures)
    {
        byte[] free = Texture!.Pixels;
        Texture.SetPixels(m_nextPixels);
        m_shown = m_next;
        // Frames may take longer than pictures.
        int next = pictures.IndexAt(m_time + World.Clock.Delta);
        if (next == m_shown)
            next = (m_shown + 1) % pictures.Count;
        (m_next, m_nextPixels) = (next, free);
        m_drawing = World.Background.Schedule(() => pictures.Draw(next, free));
    }

    /// <summary>Reads a GIF and draws its first two pictures: a page of them arrives at once, and fresh memory is slow.</summary>
    private static (MovingPicture?, Texture?, PictureEdge, byte[]) Read(byte[] bytes, long budget)
    {
        MovingPicture? moving = MovingPicture.Load(bytes, budget);
        Texture? first = moving is null ? PictureFile.LoadPhoto(bytes, k_longestStill) : new Texture(moving.Width, moving.Height, Draw(moving, 0));
        return (moving, first, first is null ? default : PictureEdges.Find(first), moving is { Count: > 1 } ? Draw(moving, 1) : []);

        static byte[] Draw(MovingPicture moving, int index)
        {
            var pixels = new byte[4 * moving.Width * moving.Height];
            moving.Draw(index, pixels);
            return pixels;
        }
    }
}
