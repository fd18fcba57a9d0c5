namespace Platform.Driver;

/// <summary>Something to aim at: an object or a plain point.</summary>
public readonly record struct Target(SceneObject? SceneObject, Vector3 Position)
{
    private const float k_thin = 0.3f;

    /// <summary>The middle of what there is to hit.</summary>
    public Vector3 Center
    {
        get
        {
            if (SceneObject is null)
                return Position;
            // On their front: a ray that comes from the side would leave thin things beside their middle.
            if (SceneObject.GetBelow<Collider>() is BoxCollider box && box.Size.Z < k_thin * MathF.Min(box.Size.X, box.Size.Y))
                return box.Transform.ToWorldPoint(box.Center - new Vector3(0, 0, box.Size.Z / 2));
            if (SceneObject.GetBelow<Collider>() is { } collider)
                return collider.WorldBounds.Center;
            return SceneObject.GetBelow<Renderer>()?.WorldBounds.Center ?? Position;
        }
    }
}
