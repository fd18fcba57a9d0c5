namespace Brelun.VoxelEditor;

/// <summary>Where the new model stands: as its original does, but not in it, or both would burst apart.</summary>
public sealed partial class ModelScanningService
{
    private const float k_gap = 0.03f;

    /// <summary>Part of the model's box that must be free of things: it may touch what it stands on.</summary>
    private const float k_checked = 0.9f;

    private readonly Collider?[] m_inTheWay = new Collider?[1];

    /// <summary>
    /// Finds a place for the copy: at the right if there is room and the user sees it, else as near to that as it can stand. Beside
    /// what hangs in the air or on a wall it hangs where all of it is in the picture.
    /// </summary>
    private Pose FindPlaceBeside(Transform source)
    {
        Transform eye = GameCamera.main.Transform;
        Vector3 right = (eye.Right with { Y = 0 }).NormalisedOrZero(), ahead = Vector3.Cross(right, Vector3.UnitY);
        Vector3 middle = GetEditObjectPosition(), half = BoxAt(middle).Extents;
        bool stands = World.Physics.Raycast(new Ray(middle, -Vector3.UnitY), half.Y + k_gap, out _, Layers.k_room, triggers: false);
        if (stands && new FreeSpot(World, thing: null, half, Quaternion.Identity, k_gap).FindNearest(Beside(right),
            place => GameCamera.main.HasInPicture(place) && LeavesPanelInSight(place), staysNear: true) is { } onGround)
            return new Pose(onGround, source.Rotation);
        BoxCollider[] others = [.. WindowsInView.FindBodies(World), .. WindowsInView.FindThings(World)];
        return WindowsInView.FindFree(new Pose(Beside(right), source.Rotation), new Bounds(default, m_source.Box.Extents), others,
            place => IsFree(place) && IsSeen(place.Position)) ?? new Pose(new[] { right, -right, ahead, Vector3.UnitY }.Select(Beside).Where(LeavesPanelInSight)
                .LastOrDefault(Beside(Vector3.UnitY)), source.Rotation);

        // Nobody would look for it behind a painting.
        bool IsSeen(Vector3 place) => SightLine.IsClear(World, eye.Position, place, Aim.AtOthersThan(source.SceneObject));

        bool LeavesPanelInSight(Vector3 place) => !MainMenuManager.Instance.IsHiddenBy(BoxAt(place));

        Bounds BoxAt(Vector3 place) => new Bounds(default, m_source.Box.Extents).Placed(place, source.Rotation, Vector3.One);

        Vector3 Beside(Vector3 side)
        {
            Vector3 along = Vector3.Abs(source.Rotation.Inverse().Rotate(side));
            return middle + side * (Vector3.Dot(along, m_source.Box.Size) + k_gap);
        }
    }

    private bool IsFree(Pose place) =>
        World.Physics.OverlapBox(place.Position, m_source.Box.Extents * k_checked, place.Rotation, m_inTheWay, Layers.k_solid) == 0;
}
