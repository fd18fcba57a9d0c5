namespace Brelun.Menus;

/// <summary>On a desk it hides nothing that stands in the room: whoever has just put something down wants to see it.</summary>
public sealed partial class ImportWindow
{
    /// <summary>Where it stands before the menu.</summary>
    private const float k_beforeMenu = 0.012f;

    /// <summary>Degrees by which whoever looks to point may have turned since the menu opened.</summary>
    private const float k_turnedAway = 3;

    private (float Aspect, int Height) m_picture;

    /// <summary>There was no room for both.</summary>
    private bool m_hidesMenu;

    private IEnumerable<BoxCollider> Things => Beacon.FindColliders(World);

    /// <summary>The menu finds another place in a picture of another shape.</summary>
    protected override void OnFrame()
    {
        base.OnFrame();
        Camera eye = GameCamera.main;
        if (m_picture == (eye.Aspect, eye.Height))
            return;
        m_picture = (eye.Aspect, eye.Height);
        After(0, StandClear);
    }

    /// <summary>Steps aside only from what it would hide. Where there is no room for that it goes, and the menu is free for the next thing.</summary>
    internal void StandBeside(Bounds thing)
    {
        if (m_attachedToReceiver.OrNull()?.GetAttachmentTransform() is not { } home)
            return;
        (Vector2 least, Vector2 most) = GameUtils.FindAreaInView(thing, 1);
        var area = Rect.Between(least, most);
        bool isFree = !m_hidesMenu;
        if (isFree && FindArea().SharedWith(area) > 0)
            MoveTo(new Pose(FindPlace(home, out isFree, area), GameCamera.main.Transform.Rotation));
        if (!isFree)
            DismissButtonPressed();
    }

    /// <summary>Beside the menu; if it would hide things there, where it hides nothing, and else before the menu.</summary>
    private void StandClear()
    {
        m_hidesMenu = false;
        if (m_attachedToReceiver.OrNull()?.GetAttachmentTransform() is not { } home
            || UIManager.Instance.GetFixedUIPlacementReferenceTransform() is not { } usual
            || home.SceneObject.GetAbove<UIWindowBody>() is not { } menu)
            return;
        MoveTo(new Pose(home.Position, home.Rotation));
        if (usual.Rotation.AngleTo(menu.Transform.Rotation) > k_turnedAway || !HidesThings() && IsWhole())
            return;
        Vector3 place = FindPlace(home, out bool isFree);
        m_hidesMenu = !isFree;
        if (isFree)
        {
            MoveTo(new Pose(place, GameCamera.main.Transform.Rotation));
            return;
        }
        Vector2 corner = (menu.m_size - new Vector2(k_width, k_height)) / 2;
        var before = new Pose(menu.Transform.ToWorldPoint(new Vector3(-corner.X, corner.Y, -k_beforeMenu)), menu.Transform.Rotation);
        MoveTo(before with { Position = WindowsInView.KeepWhole(UIWindowBody.RoomOf(SceneObject), before) });
    }

    private Vector3 FindPlace(Transform home, out bool isFree, Rect coming = default) =>
        WindowsInView.FindPlaceFor(SceneObject, home.Position, UIWindowBody.ShownRoomOf(SceneObject), own: null, Things, out isFree, coming: coming);

    private bool HidesThings()
    {
        Rect area = FindArea();
        return WindowsInView.FindAreas(Things, 1).Exists(thing => thing.SharedWith(area) > 0);
    }

    private bool IsWhole()
    {
        (Rect area, Vector2 half) = (FindArea(), WindowsInView.HalfPicture);
        return area.X >= -half.X && area.MaxX <= half.X && area.Y >= -half.Y && area.MaxY <= half.Y;
    }

    /// <summary>What it covers of the view, a metre ahead.</summary>
    private Rect FindArea() => UIWindowBody.GroundOf(SceneObject) is { } ground ? WindowsInView.FindAreas([ground], 1).FirstOrDefault() : default;
}
