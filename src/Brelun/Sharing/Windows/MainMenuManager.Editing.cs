namespace Brelun.Sharing;

/// <summary>The panel of an editor leaves what it edits in sight, also when it unfolds.</summary>
public sealed partial class MainMenuManager
{
    /// <summary>What the current menu edits.</summary>
    private SceneObject? m_edited;

    /// <summary>Where the panel was put, and where it would stand otherwise.</summary>
    private (Pose Panel, Pose Usual)? m_clearPlace;

    /// <summary>A little farther away, and as far out as the picture goes.</summary>
    private static readonly Vector3 s_inCorner = new(2, 2, 1.15f);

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

    /// <summary>All the room that the panel may take lies around the usual place, or around the same place at the other side.</summary>
    private void StandClear(SceneObject menu)
    {
        if (m_edited.OrNull() is not { } edited)
            return;
        Transform panel = menu.Transform, eye = GameCamera.main.Transform;
        var usual = new Pose(panel.Position, panel.Rotation);
        Rect room = UIWindowBody.RoomOf(menu);
        Bounds thing = GameUtils.GetBounds(edited.Transform, useOnlyRenderables: true);
        Vector3 place = eye.ToLocalPoint(usual.Position);
        Quaternion turn = eye.Rotation.Inverse() * usual.Rotation;
        Put(usual);
        if (!IsClear() && !IsClearAt(place * s_inCorner, turn) && !IsClearAt(place with { X = -place.X }, new Quaternion(turn.X, -turn.Y, -turn.Z, turn.W)))
            Put(usual);
        m_clearPlace = (new Pose(panel.Position, panel.Rotation), usual);
        if (LocalPlayer is { } player && player.GetCurrentlyShowingUI() == menu)
            player.MoveUI(m_clearPlace.Value.Panel);

        void Put(Pose middle)
        {
            panel.SetPose(middle.Position, middle.Rotation);
            panel.Position = panel.ToWorldPoint(new Vector3(-room.X - room.Width / 2, -room.Y - room.Height / 2, 0));
            if (UIManager.Instance.m_fixedUIReferenceTransform is not null)
                panel.Position = WindowsInView.KeepWhole(room, new Pose(panel.Position, panel.Rotation));
        }

        bool IsClearAt(Vector3 place, Quaternion turn)
        {
            Put(new Pose(eye.ToWorldPoint(place), eye.Rotation * turn));
            return IsClear();
        }

        bool IsClear() => !Hides(edited.Transform.Position) && !Hides(thing.Center with { Y = thing.Max.Y }) && !IsHiddenBy(thing);

        bool Hides(Vector3 point)
        {
            Vector3 from = panel.ToLocalPoint(eye.Position), to = panel.ToLocalPoint(point);
            if (to.Z <= 0)
                return false;
            Vector3 seenAt = Vector3.Lerp(from, to, from.Z / (from.Z - to.Z));
            return seenAt.X > room.X && seenAt.X < room.MaxX && seenAt.Y > room.Y && seenAt.Y < room.MaxY;
        }
    }
}
