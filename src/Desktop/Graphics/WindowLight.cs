namespace Desktop.Graphics;

/// <summary>Knows what stands in full sun, so that its points need not ask.</summary>
internal readonly struct WindowLight(Lighting light)
{
    private readonly Vector3 m_toSun = light.ToSun;
    private readonly float m_wall = light.WindowWall;
    private readonly Vector4? m_opening = light.Opening;

    /// <summary>Whether the wall may keep the sun from a part of the box.</summary>
    internal bool IsInTheWay(Bounds box)
    {
        if (m_opening is not { } opening)
            return false;
        // Where the rays to its corners pass the wall.
        float way = (m_wall - box.Center.X) / m_toSun.X, spread = MathF.Abs(box.Extents.X / m_toSun.X);
        var middle = new Vector2(box.Center.Z + m_toSun.Z * way, box.Center.Y + m_toSun.Y * way);
        var reach = new Vector2(box.Extents.Z + MathF.Abs(m_toSun.Z) * spread, box.Extents.Y + MathF.Abs(m_toSun.Y) * spread);
        // Edges are soft over a fiftieth of the way.
        reach += new Vector2(0.01f * (way + spread));
        return middle.X - reach.X < opening.X || middle.X + reach.X > opening.Y || middle.Y - reach.Y < opening.Z || middle.Y + reach.Y > opening.W;
    }
}
