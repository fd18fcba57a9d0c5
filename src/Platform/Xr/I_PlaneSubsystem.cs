namespace Platform.Xr;

/// <summary>Finds floors, walls and table tops, on devices that know no more of the room.</summary>
public interface I_PlaneSubsystem
{
    /// <summary>Adds what has been found, or only what is new since the last call.</summary>
    void GetPlanes(List<FoundPlane> into, bool onlyNew);
}

/// <param name="Center">Its y axis stands on the plane.</param>
/// <param name="Size">Along x and z.</param>
public readonly record struct FoundPlane(Pose Center, Vector2 Size);
