namespace Platform.Physics;

public static class ColliderBounds
{
    /// <summary>
    /// The box around all active colliders and wheels of an object and below it, in world size but as if the object
    /// were not turned. Null without any.
    /// </summary>
    /// <param name="whole">Which isn't turned instead, if it is a part of something.</param>
    public static Bounds? UnturnedColliderBounds(this SceneObject root, Predicate<Collider>? filter = null, SceneObject? whole = null)
    {
        Bounds? all = null;
        Transform frame = (whole ?? root).Transform;
        Add(root, frame.Position, frame.Rotation.Inverse(), filter, null, ref all);
        return all;
    }

    /// <summary>Adds the box of each active collider and wheel of an object and below it, in world size but as if the object were not turned.</summary>
    public static void AddUnturnedBounds(this SceneObject root, List<Bounds> boxes, Predicate<Collider>? filter = null)
    {
        Bounds? all = null;
        Add(root, root.Transform.Position, root.Transform.Rotation.Inverse(), filter, boxes, ref all);
    }

    /// <summary>The box around all active colliders and wheels of an object and below it, where and as they are. Null without any.</summary>
    public static Bounds? ColliderWorldBounds(this SceneObject root, Predicate<Collider>? filter = null)
    {
        Bounds? all = null;
        Add(root, root.Transform.Position, Quaternion.Identity, filter, null, ref all);
        return all;
    }

    private static void Add(SceneObject sceneObject, Vector3 about, Quaternion turn, Predicate<Collider>? filter, List<Bounds>? boxes, ref Bounds? all)
    {
        if (!sceneObject.IsActiveInHierarchy)
            return;
        foreach (Component component in sceneObject.Components)
            if (component is Collider { IsEnabled: true } collider && collider.IsAlive() && (filter is null || filter(collider)))
            {
                Bounds bounds = collider.BoundsTurned(about, turn);
                all = all?.With(bounds) ?? bounds;
                boxes?.Add(bounds);
            }
            else if (component is WheelCollider { IsEnabled: true } wheel && wheel.IsAlive())
            {
                Bounds bounds = wheel.WorldBounds;
                bounds = bounds with { Center = about + turn.Rotate(bounds.Center - about) };
                all = all?.With(bounds) ?? bounds;
            }
        foreach (SceneObject child in sceneObject.ChildSpan)
            Add(child, about, turn, filter, boxes, ref all);
    }
}
