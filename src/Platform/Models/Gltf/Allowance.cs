namespace Platform.Models.Gltf;

/// <summary>
/// How much memory a model may take, by the size of its files. A few bytes can promise billions of points, or name the same
/// ones a thousand times.
/// </summary>
internal sealed class Allowance(long fileSize)
{
    private const long k_free = 64 * 1024 * 1024;
    private const int k_timesTheFile = 10;

    private long m_left = k_free + fileSize * k_timesTheFile;

    /// <summary>Counts memory that is about to be taken.</summary>
    [AnyThread]
    internal void Take(long count, int size)
    {
        if (count < 0 || Interlocked.Add(ref m_left, -count * size) < 0)
            throw new ModelException("The model promises far more than its file holds");
    }
}
