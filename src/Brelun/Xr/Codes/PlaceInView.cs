namespace Brelun.Xr;

/// <summary>Where things stand before the eyes that come one after the other.</summary>
internal static class PlaceInView
{
    /// <summary>Metres from a taken place, and to the next ones once all are taken.</summary>
    private const float k_apart = 0.08f, k_nearer = 0.04f;

    private static readonly float[] s_rows = [0, 0.16f, -0.16f];

    /// <summary>A free place before the eyes for the next thing.</summary>
    /// <param name="columns">Seen from the eyes, the first to be filled first.</param>
    /// <param name="others">Where some stand already.</param>
    internal static Vector3 Find(Vector3[] columns, IEnumerable<Vector3> others)
    {
        Transform eye = GameCamera.main.Transform;
        Vector3[] taken = [.. others.Select(eye.ToLocalPoint)];
        for (int layer = 0; ; layer++)
        {
            float apart = layer == 0 ? k_apart : k_nearer / 2;
            foreach (Vector3 column in columns)
                foreach (float row in s_rows)
                {
                    Vector3 place = column + new Vector3(0, row, -layer * k_nearer);
                    if (Array.TrueForAll(taken, other => Vector3.Distance(other, place) > apart))
                        return eye.ToWorldPoint(place);
                }
        }
    }
}
