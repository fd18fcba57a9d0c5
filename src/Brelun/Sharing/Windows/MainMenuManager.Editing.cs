namespace Brelun.Sharing;

/// <summary>The panel of an editor leaves what it edits in sight, also when it unfolds.</summary>
public sealed partial class MainMenuManager
{
    /// <summary>What the current menu edits.</summary>
    private SceneObject? m_edited;

    /// <summary>Where the program has put the panel. Null for the main menu.</summary>
    private Vector3? m_placeOfPanel;

    /// <summary>By how many times the usual distance a menu may be away and still comes back to its place.</summary>
    private const float k_outOfReach = 1.5f;

    /// <summary>Keeps what is edited in sight of the current menu. To be called before that is shown.</summary>
    public void KeepInSight(SceneObject edited) => m_edited = edited;

    /// <summary>Place of the main menu, or of the panel that takes its place.</summary>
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

    /// <summary>
    /// Notes where a menu stands: there the next one comes. Unless somebody has moved the panel of an editor, that is
    /// where the menu before it stood.
    /// </summary>
    private void RememberPlaceOf(Transform menu)
    {
        if (m_placeOfPanel is not { } place || Vector3.Distance(place, menu.Position) > 0.001f)
            (m_lastKnownMenuPosition, m_lastKnownMenuRotation) = (menu.Position, menu.Rotation);
        m_placeOfPanel = null;
    }

    /// <summary>Takes the remembered places along when the eyes have moved, and the panel with them.</summary>
    internal void GoAlong(Pose before, Pose now)
    {
        m_placeOfPanel = m_placeOfPanel is { } panel ? now.ToWorld(before.ToLocal(panel)) : null;
        Pose menu = now.ToWorld(before.ToLocal(new Pose(m_lastKnownMenuPosition, m_lastKnownMenuRotation)));
        (m_lastKnownMenuPosition, m_lastKnownMenuRotation) = (menu.Position, menu.Rotation);
    }

    /// <summary>Lets the panel of an editor step aside from where it has come to, if it would hide what it edits.</summary>
    private void StandClear(SceneObject menu)
    {
        if (!IsEditing)
            return;
        Transform panel = menu.Transform;
        Pose eyes = GameUtils.EyePose, usual = new(panel.Position, panel.Rotation);
        if (m_edited.OrNull() is { } edited)
            StandClear(menu, usual, eyes, GameUtils.GetBounds(edited.Transform, useOnlyRenderables: true));
        m_placeOfPanel = panel.Position;
        if (Vector3.Distance(eyes.Position, m_lastKnownMenuPosition) > k_outOfReach * Vector3.Distance(eyes.Position, usual.Position))
            (m_lastKnownMenuPosition, m_lastKnownMenuRotation) = (usual.Position, usual.Rotation);
    }

    /// <summary>Puts a panel where it hides neither the thing nor others, or at its usual place, as a whole in view.</summary>
    private static void StandClear(SceneObject menu, in Pose usual, in Pose eyes, Bounds thing)
    {
        Rect room = UIWindowBody.RoomOf(menu);
        var place = usual with { Position = usual.ToWorld(new Vector3(-room.Middle, 0)) };
        if (UIManager.Instance.m_fixedUIReferenceTransform is not null)
            place = place with { Position = WindowsInView.KeepWhole(room, place) };
        menu.Transform.SetPose(place.Position, place.Rotation);
        Rect seen = WindowsInView.AreaSeenFrom(eyes, thing);
        if (eyes.ToLocal(thing.Center).Z > 0 && WindowsInView.AreaOf(menu).Touches(seen))
            place = new Pose(WindowsInView.FindPlaceFor(menu, place.Position, room, [seen], WindowsInView.FindThings(menu.World), out _), eyes.Rotation);
        menu.Transform.SetPose(place.Position, place.Rotation);
        if (LocalPlayer is { } player && player.GetCurrentlyShowingUI() == menu)
            player.MoveUI(place);
    }
}
