namespace Platform.Driver;

/// <summary>Something to aim at: an object or a plain point.</summary>
public readonly record struct Target(SceneObject? SceneObject, Vector3 Position)
{
    private const float k_thin = 0.3f;

    /// <summary>Its middle on the side that is seen from a place: a slanting ray would miss the middle of thin things.</summary>
    public Vector3 SeenFrom(Vector3 place)
    {
        if (SceneObject?.GetBelow<Collider>() is not BoxCollider box || box.Size.Z > k_thin * MathF.Min(box.Size.X, box.Size.Y))
            return Center;
        float side = MathF.Sign(box.Transform.ToLocalPoint(place).Z - box.Center.Z);
        return box.Transform.ToWorldPoint(box.Center + new Vector3(0, 0, side * box.Size.Z / 2));
    }

    /// <summary>The middle of what there is to hit.</summary>
    public Vector3 Center
    {
        get
        {
            if (SceneObject is null)
                return Position;
            if (SceneObject.GetBelow<Collider>() is { } collider)
                return collider.WorldBounds.Center;
            return SceneObject.GetBelow<Renderer>()?.WorldBounds.Center ?? Position;
        }
    }
}
