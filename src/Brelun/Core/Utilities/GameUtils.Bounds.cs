namespace Brelun.Core;

public static partial class GameUtils
{
    /// <summary>
    /// World box of everything drawn at and below a place. With nothing drawn: the box of the objects' positions, or an
    /// empty one at the origin when only drawn things count.
    /// </summary>
    public static Bounds GetBounds(Transform transform, bool useOnlyRenderables)
    {
        Bounds? box = null;
        foreach (Renderer renderer in transform.SceneObject.GetAllBelow<Renderer>())
            if (!renderer.IsBacking && renderer.WorldBounds is var bounds && bounds.Extents != Vector3.Zero)
                box = box?.With(bounds) ?? bounds;
        if (box is { } drawn)
            return drawn;
        return useOnlyRenderables ? default : PositionsBelow(transform.SceneObject, new Bounds(transform.Position, Vector3.Zero));
    }

    /// <summary>Box of everything drawn at and below a place, as if that stood at the origin and were not turned.</summary>
    public static Bounds GetUnturnedBounds(Transform transform)
    {
        (Vector3 position, Quaternion rotation) = (transform.LocalPosition, transform.LocalRotation);
        transform.SetPose(Vector3.Zero, Quaternion.Identity);
        Bounds bounds = GetBounds(transform, useOnlyRenderables: true);
        transform.SetLocalPose(position, rotation);
        return bounds;
    }

    /// <summary>
    /// Box around an object's place and all colliders at and below it, but for the first of its own, as if the object were
    /// not turned. The centre is relative to the object.
    /// </summary>
    public static Bounds GetWholeBoundsOfChildren(SceneObject sceneObject) => GetWholeBounds(sceneObject, except: sceneObject.Get<Collider>());

    internal static Bounds GetWholeBounds(SceneObject sceneObject, Collider? except)
    {
        Vector3 place = sceneObject.Transform.Position;
        var box = new Bounds(place, Vector3.Zero);
        if (sceneObject.UnturnedColliderBounds(collider => collider != except) is { } colliders)
            box = box.With(colliders);
        return box with { Center = box.Center - place };
    }

    /// <summary>Box of all meshes at and below an object, hidden ones too, in the space of another.</summary>
    public static Bounds GetMeshBoundsIn(Transform space, SceneObject sceneObject)
    {
        Matrix4x4 toLocal = space.ToLocal();
        Bounds? box = null;
        foreach (MeshRenderer renderer in sceneObject.GetAllBelow<MeshRenderer>(inactiveToo: true))
            if (renderer is { IsBacking: false, Mesh: { } mesh } && mesh.Bounds.Transformed(renderer.Transform.ToWorld * toLocal) is var bounds)
                box = box?.With(bounds) ?? bounds;
        return box ?? default;
    }

    /// <summary>World box of what is really drawn. That of a renderer also holds the corners of its turned box.</summary>
    internal static Bounds FindExactBounds(SurfaceRenderer renderer)
    {
        Matrix4x4 toWorld = renderer.Transform.ToWorld;
        return (renderer is SkinnedMeshRenderer figure ? figure.ToStill() : renderer.Mesh) is { Vertices: { Length: > 0 } points }
            ? Bounds.FromPoints(Array.ConvertAll(points, point => Vector3.Transform(point, toWorld)))
            : renderer.WorldBounds;
    }

    /// <summary>Size of the object's mesh with the object's own scale.</summary>
    public static Vector3 GetLocalSize(SceneObject sceneObject)
    {
        if (sceneObject.Get<MeshRenderer>()?.Mesh is { } mesh)
            return mesh.Bounds.Size * sceneObject.Transform.LocalScale;
        Log.Error("don't know how to get local size without a mesh filter");
        return Vector3.Zero;
    }

    /// <summary>Product of the local scales up to the root.</summary>
    [Agreed]
    public static Vector3 GetWorldScale(SceneObject sceneObject) => sceneObject.Transform.WorldScale;

    /// <summary>Counts the directions in which a box has any size.</summary>
    public static int CountSpatialDimensions(Vector3 boxSize)
    {
        const float flat = 0.00001f;
        return (boxSize.X > flat ? 1 : 0) + (boxSize.Y > flat ? 1 : 0) + (boxSize.Z > flat ? 1 : 0);
    }

    private static Bounds PositionsBelow(SceneObject sceneObject, Bounds box)
    {
        box = box.With(sceneObject.Transform.Position);
        foreach (SceneObject child in sceneObject.Children)
            box = PositionsBelow(child, box);
        return box;
    }
}
