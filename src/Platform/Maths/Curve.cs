/*
 * Finds the first key at or past x and blends towards it from the key before, so keys must come in
 * rising X.
 */
namespace Platform.Maths;

/// <summary>Straight lines between keys; the ends are held.</summary>
public sealed class Curve(params (float X, float Y)[] keys)
{
    private readonly (float X, float Y)[] m_keys = keys;

    public static readonly Curve Linear = new((0, 0), (1, 1));

    public float At(float x)
    {
        if (m_keys.Length == 0)
            return 0;
        // The negated test also catches NaN, which gives the first key's value.
        if (!(x > m_keys[0].X))
            return m_keys[0].Y;
        for (int i = 1; i < m_keys.Length; i++)
        {
            if (x > m_keys[i].X)
                continue;
            (float x0, float y0) = m_keys[i - 1];
            (float x1, float y1) = m_keys[i];
            return x1 > x0 ? y0 + (y1 - y0) * (x - x0) / (x1 - x0) : y1;
        }
        return m_keys[^1].Y;
    }
}
