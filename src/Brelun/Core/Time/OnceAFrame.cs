namespace Brelun.Core;

/// <summary>
/// Does what others may ask for without end, and what takes a while: the first time in a frame at once, and of all further times only the last one, in the
/// next frame.
/// </summary>
internal sealed class OnceAFrame
{
    private int m_frame = -1;
    private Action? m_latest;

    /// <param name="after">Sets a timer of whoever does it.</param>
    internal void Do(Action action, Action<float, Action> after)
    {
        int frame = World.Current.Clock.Frame;
        if (m_frame != frame)
        {
            (m_frame, m_latest) = (frame, null);
            action();
            return;
        }
        if (m_latest is null)
            after(0, DoLatest);
        m_latest = action;
    }

    /// <summary>Leaves out what would still be done, as something newer has come.</summary>
    internal void Forget() => m_latest = null;

    private void DoLatest()
    {
        Action? latest = m_latest;
        m_latest = null;
        latest?.Invoke();
    }
}
