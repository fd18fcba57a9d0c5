namespace Desktop.Graphics;

/// <summary>
/// What large pictures took until the graphics device had them. The runtime would keep it for later ones. Giving it back to the
/// machine takes longer than a frame may, so that waits until nothing moves.
/// </summary>
internal sealed class SpareMemory
{
    private const long k_worthIt = 64 * 1024 * 1024;
    private const int k_picturesUntilRest = 20;

    private long m_bytes;
    private int m_sameAgain;

    internal void Add(long bytes) => m_bytes += bytes;

    /// <param name="isAtRest">Whether the last picture was the same as the one before it.</param>
    internal void GiveBack(bool isAtRest)
    {
        m_sameAgain = isAtRest ? m_sameAgain + 1 : 0;
        if (m_bytes < k_worthIt || m_sameAgain < k_picturesUntilRest)
            return;
        m_bytes = 0;
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
    }
}
