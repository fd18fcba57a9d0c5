namespace Brelun.Sharing;

/// <summary>
/// How much less than its things the scene has spread when it was scaled: not all of them would have stood on the table. The
/// way back makes up for it.
/// </summary>
public sealed class SceneSpread
{
    private float m_lag = 1;

    /// <param name="grow">Finds how far the things may move apart when they grow.</param>
    /// <returns>By how much the ways between them change.</returns>
    internal float Follow(float scale, Func<float, float> grow)
    {
        float spread = scale < 1 ? MathF.Min(scale * m_lag, 1) : grow(scale);
        m_lag *= scale / spread;
        return spread;
    }

    internal void Forget() => m_lag = 1;
}
