namespace Desktop.Graphics;

/// <summary>
/// What the sun sees of a world: a square in which the user is busy, and with fewer points all around the eye. Both are parts
/// of one shadow map and differ only in place and size.
/// </summary>
internal readonly struct SunView
{
    private const float k_farRadius = 4;

    /// <summary>The eye may go so far before all shadows around it are drawn anew.</summary>
    private const float k_step = 2;

    private readonly Frustum m_seenNear;
    private readonly Frustum m_seenFar;

    internal SunView(Lighting light, Vector3 eye)
    {
        Near = Projection.FromSun(light.ToSun, light.ShadowCenter, light.ShadowRadius);
        Vector3 way = Vector3.Transform(eye, Near) * light.ShadowRadius / k_step;
        float size = light.ShadowRadius / k_farRadius;
        Vector2 place = -new Vector2(MathF.Round(way.X), MathF.Round(way.Y)) * k_step / k_farRadius;
        Far = Near * Matrix4x4.CreateScale(size, size, 1) * Matrix4x4.CreateTranslation(place.X, place.Y, 0);
        NearPart = ShadowMap.s_near.Place;
        Vector4 far = ShadowMap.s_far.Place;
        FarPart = new Vector4(far.X * size, far.Y * size, far.Z + far.X * place.X, far.W + far.Y * place.Y);
        // What flies high casts as well.
        Matrix4x4 flattened = Matrix4x4.CreateScale(1, 1, 0.02f);
        (m_seenNear, m_seenFar) = (new Frustum(Near * flattened), new Frustum(Far * flattened));
    }

    internal Matrix4x4 Near { get; }
    internal Matrix4x4 Far { get; }

    /// <summary>The way from what <see cref="Near"/> gives to the shadow map: a factor, then where its middle lies.</summary>
    internal Vector4 NearPart { get; }

    /// <summary>The way from what <see cref="Far"/> gives to the shadow map: a factor, then where its middle lies.</summary>
    internal Vector4 FarPart { get; }

    /// <summary>Depth in the near part of what stands at no height. The square itself lies at 0.5.</summary>
    internal float GroundDepth => Near.M43 * 0.5f + 0.5f;

    /// <summary>Whether the other part needs no shadow of it, not even for soft edges.</summary>
    internal bool IsWellWithinNear(Bounds box)
    {
        Bounds there = box.Transformed(Near);
        Vector3 farthest = Vector3.Max(-there.Min, there.Max);
        return MathF.Max(farthest.X, farthest.Y) < 0.85f;
    }

    /// <summary>Whether something may cast shadows or lie in one.</summary>
    internal bool Sees(Bounds box) => m_seenNear.Sees(box) || m_seenFar.Sees(box);
}
