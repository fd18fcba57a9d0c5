namespace Desktop.Graphics;

/// <summary>Knows what stands in full sun or in none, so that its points need not ask.</summary>
internal readonly struct WindowLight
{
    private readonly Vector3 m_toSun;
    private readonly float m_wall;
    private readonly Vector4? m_opening;
    private readonly Vector4 m_panes;
    private readonly Vector4? m_largeWindow;

    internal WindowLight(Lighting light)
    {
        (m_toSun, m_wall, m_opening) = (light.ToSun, light.WindowWall, light.Opening);
        m_largeWindow = light.LargeWindow;
        m_panes = light.PaneColumns.Length > 0 && light.PaneRows.Length > 0
            ? new Vector4(light.PaneColumns[0].X, light.PaneColumns[^1].Y, light.PaneRows[0].X, light.PaneRows[^1].Y)
            : new Vector4(float.MaxValue, float.MinValue, float.MaxValue, float.MinValue);
    }

    /// <summary>What the wall leaves of the sun in a box: nothing, a part, by the windows that it comes through, or all.</summary>
    internal int Reaching(Bounds box)
    {
        if (m_opening is not { } opening)
            return 0;
        // Where the rays to its corners pass the wall.
        float way = (m_wall - box.Center.X) / m_toSun.X, spread = MathF.Abs(box.Extents.X / m_toSun.X);
        var middle = new Vector2(box.Center.Z + m_toSun.Z * way, box.Center.Y + m_toSun.Y * way);
        var reach = new Vector2(box.Extents.Z + MathF.Abs(m_toSun.Z) * spread, box.Extents.Y + MathF.Abs(m_toSun.Y) * spread);
        // Edges are soft over a fiftieth of the way.
        reach += new Vector2(0.01f * (way + spread));
        Vector2 min = middle - reach, max = middle + reach;
        if (min.X > opening.X && max.X < opening.Y && min.Y > opening.Z && max.Y < opening.W)
            return 0;
        int windows = (Touches(opening) || Touches(m_panes) ? Pipeline.k_behindPanes : 0)
            | (m_largeWindow is { } large && Touches(large) ? Pipeline.k_behindLargeWindow : 0);
        return windows != 0 ? windows : Pipeline.k_sunless;

        bool Touches(Vector4 hole) => max.X > hole.X && min.X < hole.Y && max.Y > hole.Z && min.Y < hole.W;
    }
}
