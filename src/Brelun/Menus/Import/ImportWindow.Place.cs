namespace Brelun.Menus;

/// <summary>Where the import window stands: on a desk it hides nothing in the room, as whoever has just put something down wants to see it.</summary>
public sealed partial class ImportWindow
{
    /// <summary>Metres from the menu to a window before it.</summary>
    private const float k_beforeMenu = 0.012f;

    /// <summary>Degrees by which whoever looks to point may have turned since the menu opened.</summary>
    private const float k_turnedAway = 3;

    private (float Aspect, int Height) m_picture;

    /// <summary>The window stands before the menu: there was no room for both.</summary>
    private bool m_hidesMenu;

    /// <summary>The menu has given way, and comes back when this window goes.</summary>
    internal bool IsAlone { get; private set; }

    private IEnumerable<BoxCollider> Things => Beacon.FindColliders(World);

    /// <summary>Looks for another place when the picture gets another shape, as the menu does.</summary>
    protected override void OnFrame()
    {
        base.OnFrame();
        if (IsAlone && !MainMenuManager.Instance.IsAsideOnlyFor(this))
        {
            DismissButtonPressed();
            return;
        }
        // What is pulled at its card leaves the menu by itself.
        if (m_hidesMenu && !IsAlone && !IsHeld)
            StandAlone();
        Camera eye = GameCamera.main;
        if (m_picture == (eye.Aspect, eye.Height))
            return;
        m_picture = (eye.Aspect, eye.Height);
        After(0, StandClear);
    }

    private bool IsHeld => m_mainPage.OrNull() is ImportWindowDeployableContent { IsPulledOut: true } || BodyPartManager.Instance.IsSelecting;

    private void StandAlone()
    {
        IsAlone = true;
        ResetAttachment();
        MainMenuManager.Instance.GiveWayTo(this);
        StandClear();
    }

    private void GiveMenuBack()
    {
        if (!IsAlone)
            return;
        IsAlone = false;
        MainMenuManager.Instance.OrNull()?.ComeBackAfter(this);
    }

    /// <summary>
    /// Steps aside from a thing, if the window would hide it. Where there is no room for that it goes, and the menu is
    /// free for the next thing.
    /// </summary>
    internal void StandBeside(Bounds thing)
    {
        if (m_attachedToReceiver.OrNull()?.GetAttachmentTransform() is not { } home)
            return;
        (Vector2 least, Vector2 most) = GameUtils.FindAreaInView(thing, 1);
        var area = Rect.Between(least, most);
        bool isFree = !m_hidesMenu;
        if (isFree && FindArea().SharedWith(area) > 0)
            MoveTo(new Pose(FindPlace(home.Position, out isFree, area), GameCamera.main.Transform.Rotation));
        if (!isFree)
            DismissButtonPressed();
    }

    /// <summary>Moves the menu to where it doesn't hide something new. Beside that there is no room for this window any more.</summary>
    internal void LeaveInSight(Bounds thing)
    {
        if (WindowsAside.LeaveInSight(thing) && SceneObject.IsActiveInHierarchy)
            DismissButtonPressed();
    }

    /// <summary>
    /// Puts the window beside the menu; if it would hide things there, where it hides nothing, and else before the
    /// menu, until that gives way.
    /// </summary>
    private void StandClear()
    {
        m_hidesMenu = IsAlone;
        if (m_attachedToReceiver.OrNull()?.GetAttachmentTransform() is not { } home
            || UIManager.Instance.GetFixedUIPlacementReferenceTransform() is not { } usual
            || home.SceneObject.GetAbove<UIWindowBody>() is not { } menu)
            return;
        Vector2 corner = (menu.m_size - new Vector2(k_width, k_height)) / 2;
        var before = new Pose(menu.Transform.ToWorldPoint(new Vector3(-corner.X, corner.Y, -k_beforeMenu)), menu.Transform.Rotation);
        if (IsAlone)
        {
            MoveTo(new Pose(FindPlace(before.Position, out _), GameCamera.main.Transform.Rotation));
            return;
        }
        MoveTo(new Pose(home.Position, home.Rotation));
        if (usual.Rotation.AngleTo(menu.Transform.Rotation) > k_turnedAway || !HidesThings() && IsWhole())
            return;
        Vector3 place = FindPlace(home.Position, out bool isFree);
        m_hidesMenu = !isFree;
        MoveTo(isFree ? new Pose(place, GameCamera.main.Transform.Rotation)
            : before with { Position = WindowsInView.KeepWhole(UIWindowBody.RoomOf(SceneObject), before) });
    }

    private Vector3 FindPlace(Vector3 near, out bool isFree, Rect? coming = null) =>
        WindowsInView.FindPlaceFor(SceneObject, near, UIWindowBody.ShownRoomOf(SceneObject), own: [], Things, out isFree, coming: coming);

    private bool HidesThings()
    {
        Rect area = FindArea();
        return WindowsInView.FindAreas(Things).Exists(thing => thing.SharedWith(area) > 0);
    }

    private bool IsWhole()
    {
        (Rect area, Vector2 half) = (FindArea(), WindowsInView.HalfPicture);
        return area.X >= -half.X && area.MaxX <= half.X && area.Y >= -half.Y && area.MaxY <= half.Y;
    }

    /// <summary>The part of the view that the window covers, a metre ahead.</summary>
    private Rect FindArea() => UIWindowBody.GroundOf(SceneObject) is { } ground ? WindowsInView.FindAreas([ground]).FirstOrDefault() : default;
}
