namespace Brelun.Sharing;

/// <summary>The panel of an editor leaves what it edits in sight, also when it unfolds.</summary>
public sealed partial class MainMenuManager
{
    /// <summary>What the current menu edits.</summary>
    private SceneObject? m_edited;

    /// <summary>Where the panel was put, and where it would stand otherwise.</summary>
    private (Pose Panel, Pose Usual)? m_clearPlace;

    /// <summary>For the current menu, before it is shown.</summary>
    public void KeepInSight(SceneObject edited) => m_edited = edited;

    /// <summary>Of the main menu, or of the panel that takes its place.</summary>
    internal Vector3? PlaceOfMenu => m_currentMainMenu.OrNull()?.Transform.Position;

    private static bool IsWhollySeen(SceneObject panel)
    {
        Rect room = UIWindowBody.RoomOf(panel);
        bool isSeenFromBehind = panel.Transform.ToLocalPoint(GameCamera.main.Transform.Position).Z > 0;
        return !isSeenFromBehind && IsSeen(room.X, room.Y) && IsSeen(room.MaxX, room.Y) && IsSeen(room.X, room.MaxY) && IsSeen(room.MaxX, room.MaxY);

        bool IsSeen(float x, float y) => GameUtils.IsInCameraView(panel.Transform.ToWorldPoint(new Vector3(x, y, 0)), GameCamera.main, 0);
    }

    /// <summary>Whether a thing there would stand before a corner of the current menu.</summary>
    public bool IsHiddenBy(Bounds thing)
    {
        if (m_currentMainMenu.OrNull() is not { } menu)
            return false;
        Rect room = UIWindowBody.RoomOf(menu);
        Vector3 eye = GameCamera.main.Transform.Position;
        return IsHidden(room.X, room.Y) || IsHidden(room.MaxX, room.Y) || IsHidden(room.X, room.MaxY) || IsHidden(room.MaxX, room.MaxY);

        bool IsHidden(float x, float y)
        {
            Vector3 way = menu.Transform.ToWorldPoint(new Vector3(x, y, 0)) - eye;
            return thing.Raycast(new Ray(eye, Vector3.Normalize(way)), out float distance) && distance < way.Length();
        }
    }

    /// <summary>The next menu stands at the usual place again, unless the user has moved the panel.</summary>
    private void RememberPlaceOf(Transform menu)
    {
        bool isWherePut = m_clearPlace is { } place && Vector3.Distance(place.Panel.Position, menu.Position) < 0.001f;
        Pose next = isWherePut ? m_clearPlace!.Value.Usual : new Pose(menu.Position, menu.Rotation);
        (m_lastKnownMenuPosition, m_lastKnownMenuRotation) = (next.Position, next.Rotation);
        m_clearPlace = null;
    }

    /// <summary>The eyes have moved, and the panel with them.</summary>
    internal void GoAlong(Pose before, Pose now)
    {
        if (m_clearPlace is { } place)
            m_clearPlace = (now.ToWorld(before.ToLocal(place.Panel)), now.ToWorld(before.ToLocal(place.Usual)));
    }

    /// <summary>All the room that the panel may take lies around the usual place, or where it hides neither what it edits nor others.</summary>
    private void StandClear(SceneObject menu)
    {
        if (m_edited.OrNull() is not { } edited)
            return;
        Transform panel = menu.Transform;
        var usual = new Pose(panel.Position, panel.Rotation);
        Rect room = UIWindowBody.RoomOf(menu);
        panel.Position = usual.ToWorld(new Vector3(-room.Middle, 0));
        if (UIManager.Instance.m_fixedUIReferenceTransform is not null)
            panel.Position = WindowsInView.KeepWhole(room, usual with { Position = panel.Position });
        Bounds thing = GameUtils.GetBounds(edited.Transform, useOnlyRenderables: true);
        Pose eyes = GameUtils.EyePose;
        Rect seen = WindowsInView.AreaSeenFrom(eyes, thing);
        if (eyes.ToLocal(thing.Center).Z > 0 && WindowsInView.AreaOf(menu).Touches(seen))
            panel.SetPose(WindowsInView.FindPlaceFor(menu, panel.Position, room, seen, WindowsInView.FindThings(World), out _), eyes.Rotation);
        m_clearPlace = (new Pose(panel.Position, panel.Rotation), usual);
        if (LocalPlayer is { } player && player.GetCurrentlyShowingUI() == menu)
            player.MoveUI(m_clearPlace.Value.Panel);
    }
}
