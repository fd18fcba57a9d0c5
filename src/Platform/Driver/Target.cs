namespace Platform.Driver;

/// <summary>Something to aim at: an object or a plain point.</summary>
public readonly record struct Target(SceneObject? SceneObject, Vector3 Position)
{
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
