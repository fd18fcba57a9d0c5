namespace Brelun.Xr;

/// <summary>Answers a cursor's ray for things that have no collider.</summary>
public interface I_CursorCustomRaycast
{
    bool CustomRaycast(Vector3 origin, Vector3 direction, out CursorHit hit, float maxDistance, out int hitLayer);
}

/// <summary>Where a cursor's ray ends, whether on something or in the air.</summary>
public readonly record struct CursorHit(Vector3 Point, Vector3 Normal, float Distance, SceneObject? SceneObject = null);
