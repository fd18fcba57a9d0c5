namespace Brelun.Menus;

/// <summary>On a desk it hides nothing that stands in the room: whoever has just put something down wants to see it.</summary>
public sealed partial class ImportWindow
{
    /// <summary>Where it stands before the menu.</summary>
    private const float k_beforeMenu = 0.012f;

    private (float Aspect, int Height) m_picture;

    private UIWindowBody? Menu => m_attachedToReceiver.OrNull()?.GetAttachmentTransform().SceneObject.GetAbove<UIWindowBody>();

    /// <summary>Where menus open on a desk.</summary>
    private static Transform? UsualPlace => UIManager.Instance.GetFixedUIPlacementReferenceTransform();

    /// <summary>In which the menu opened. Who looks to point has turned since.</summary>
    private Pose View => Menu is { } menu && UsualPlace is { } usual
        ? WindowsInView.Eye with { Rotation = menu.Transform.Rotation * usual.LocalRotation.Inverse() }
        : WindowsInView.Eye;

    /// <summary>The menu finds another place in a picture of another shape.</summary>
    protected override void OnFrame()
    {
        base.OnFrame();
        Camera eye = GameCamera.main;
        if (m_picture == (eye.Aspect, eye.Height))
            return;
        m_picture = (eye.Aspect, eye.Height);
        After(0, () => StandClear([]));
    }

    /// <summary>Steps aside only from what it would hide. Where it has no room but before the menu, it gives that back for the next thing.</summary>
    internal void StandBeside(Bounds thing)
    {
        Rect area = WindowsInView.AreaOf(thing, 1, eye: View);
        if (Hides(area))
            StandClear([area]);
        if (UsualPlace is not null && Menu is { } menu && UIWindowBody.GroundOf(menu.SceneObject) is { } ground
            && Hides(WindowsInView.AreaOf(Bounds.FromSize(ground.Center, ground.Size), 1, ground.Transform, View)))
            DismissButtonPressed();
    }

    /// <summary>Beside the menu; if it would hide things there, where it hides nothing, and else before the menu.</summary>
    /// <param name="more">Areas of the view that it must not hide either.</param>
    private void StandClear(Rect[] more)
    {
        if (m_attachedToReceiver.OrNull() is not { } receiver || UsualPlace is null && more.Length == 0)
            return;
        Pose view = View;
        Transform home = receiver.GetAttachmentTransform();
        MoveTo(new Pose(home.Position, home.Rotation));
        Rect[] things = [.. ThingsInView.FindAreas(World, view), .. more];
        if (WindowsInView.IsInView(FindArea()) && !things.Any(Hides))
            return;
        if (WindowsInView.FindFreePlace(SceneObject, view, home.Position, UIWindowBody.ShownRoomOf(SceneObject), things) is { } free)
            MoveTo(new Pose(free, view.Rotation));
        else if (Menu is { } menu && UsualPlace is not null)
        {
            Vector2 corner = (menu.m_size - new Vector2(k_width, k_height)) / 2;
            var place = new Pose(menu.Transform.ToWorldPoint(new Vector3(-corner.X, corner.Y, -k_beforeMenu)), menu.Transform.Rotation);
            MoveTo(place with { Position = FixedWindowPlace.KeepCornerInView(SceneObject, place) });
        }
    }

    private bool Hides(Rect area) => WindowsInView.Touch(FindArea(), area);

    /// <summary>What it covers of the view, a metre ahead.</summary>
    private Rect FindArea()
    {
        Rect room = UIWindowBody.ShownRoomOf(SceneObject);
        var size = new Vector2(room.Width, room.Height);
        return WindowsInView.AreaOf(Bounds.FromSize(new Vector3(new Vector2(room.X, room.Y) + size / 2, 0), new Vector3(size, 0)), 1, Transform, View);
    }
}
