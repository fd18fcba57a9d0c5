namespace Brelun.Menus;

/// <summary>Whoever has just put something down wants to see it, and may want another one.</summary>
public sealed partial class ImportWindow
{
    /// <summary>Left free between window and thing, and to the edge of the picture: metres in one metre's distance.</summary>
    private const float k_air = 0.02f;

    /// <summary>Steps aside only from what it would hide: to the right, as the menu is at its left, and not out of the picture.</summary>
    internal void StandBeside(Bounds thing)
    {
        if (m_attachedToReceiver.OrNull() is not { } receiver)
            return;
        (Vector2 least, Vector2 most) = GameUtils.FindAreaInView(thing, 1);
        if (FindOverlap(CornersAt(Transform), 0) <= 0)
            return;
        Transform home = receiver.GetAttachmentTransform();
        Vector3[] corners = CornersAt(home);
        Camera eye = GameCamera.main;
        float edge = eye.HalfHeight * eye.Aspect - k_air;
        float farthest = MathF.Max(corners.Min(corner => edge * corner.Z - corner.X), 0);
        float beside = corners.Max(corner => (most.X + k_air) * corner.Z - corner.X);
        float way = FindOverlap(corners, 0) <= 0 ? 0 : MathF.Min(beside, farthest);
        if (FindOverlap(corners, way) > FindOverlap(corners, 0))
            way = 0;
        MoveTo(new Pose(home.Position + eye.Transform.Right * way, home.Rotation));

        // How much of the thing's width is hidden.
        float FindOverlap(Vector3[] window, float aside)
        {
            if (window.Min(corner => corner.Y / corner.Z) >= most.Y || window.Max(corner => corner.Y / corner.Z) <= least.Y)
                return 0;
            float left = window.Min(corner => (corner.X + aside) / corner.Z), right = window.Max(corner => (corner.X + aside) / corner.Z);
            return MathF.Min(right, most.X) - MathF.Max(left, least.X);
        }
    }

    /// <summary>As the eyes would see them.</summary>
    private Vector3[] CornersAt(Transform place)
    {
        Rect room = UIWindowBody.ShownRoomOf(SceneObject);
        Transform eye = GameCamera.main.Transform;
        return [.. new[] { new Vector2(room.X, room.Y), new(room.MaxX, room.Y), new(room.X, room.MaxY), new(room.MaxX, room.MaxY) }
            .Select(corner => eye.ToLocalPoint(place.ToWorldPoint(new Vector3(corner, 0))))];
    }
}
