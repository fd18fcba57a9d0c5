namespace Brelun.Content;

/// <summary>
/// All of a new text is seen while it is written: beside the panel, over no window and no thing, and farther away once it is too
/// large for that. Where somebody has put it, it stays.
/// </summary>
internal sealed class NewTextPlace(TextNetworkObject text, TextEditorControlPanel panel)
{
    private const float k_margin = 0.02f;

    /// <summary>Metres below the eyes for each metre ahead. Nobody can read upright letters from higher up.</summary>
    private const float k_lowest = 0.5f;

    /// <summary>Which it has to itself: its last word is not known yet.</summary>
    private static readonly Vector3 s_roomToWrite = new(0.24f, 0.04f, 0.01f);

    private Pose m_put = PoseOf(text);

    /// <summary>What gets smaller comes back: so much of its distance is left then.</summary>
    private float m_nearer;

    /// <summary>Of the letters, around its place.</summary>
    private Bounds m_letters;

    private static Pose Eye => GameUtils.EyePose;

    /// <summary>Keeps the text in sight, after whatever may have changed its size.</summary>
    internal void Keep()
    {
        text.FinishChanges();
        (Bounds before, m_letters) = (m_letters, text.GetTextBounds());
        if (m_letters == before || m_letters == default || PoseOf(text) != m_put)
            return;
        Transform usual = panel.GetNewItemSpawnTransform();
        Vector3 seen = before == default ? Eye.ToLocal(usual.Position) : Eye.ToLocal(m_put.Position) * m_nearer;
        // The user may look elsewhere meanwhile.
        if (seen.Z < seen.Length() / 2)
            seen = new Vector3(0, 0, seen.Length());
        Put(FindPlace(seen, usual.Rotation));
        m_nearer = seen.Z / Eye.ToLocal(m_put.Position).Z;
    }

    private Pose FindPlace(Vector3 seen, Quaternion turn)
    {
        Bounds room = new Bounds(m_letters.Center, Vector3.Max(m_letters.Extents, s_roomToWrite / 2)).Grown(k_margin);
        Vector3 whole = WindowsInView.KeepWhole(new Rect(room.Min.X, room.Min.Y, room.Size.X, room.Size.Y), new Pose(Eye.ToWorld(seen), turn));
        var start = new Pose(Eye.ToWorld(seen * (Eye.ToLocal(whole).Z / seen.Z)), turn);
        BoxCollider[] windows = [.. WindowsInView.FindBodies(text.World).Append(WindowsInView.Menu).OfType<BoxCollider>()];
        float lowest = MathF.Max(k_lowest, FindSlope(start));
        return WindowsInView.FindFree(start, room, [.. windows, .. Beacon.FindColliders(text.World, except: text.GetInteractible()?.GetBeacon())], IsGood)
            ?? WindowsInView.FindFree(start, room, windows, IsGood)
            ?? start with { Position = KeepInRoom(start.Position, new Vector2(room.Size.X, room.Size.Y)) };

        bool IsGood(Pose place) => FindSlope(place) <= lowest && IsFree(place);
    }

    private static float FindSlope(in Pose place)
    {
        Vector3 way = place.Position - Eye.Position;
        return -way.Y / (way with { Y = 0 }).Length();
    }

    /// <summary>It stands in nothing, and nothing hides it.</summary>
    private bool IsFree(Pose place)
    {
        const float betweenLooks = 0.05f;
        int looks = (int)MathF.Ceiling(m_letters.Size.X / betweenLooks);
        return Enumerable.Range(0, looks + 1).All(i => IsSeen((float)i / looks))
            && SightLine.IsFree(text.World, place.ToWorld(m_letters.Center), m_letters.Extents, place.Rotation, text.SceneObject);

        bool IsSeen(float part) => SightLine.IsClear(text.World, Eye.Position,
            place.ToWorld(m_letters.Center with { X = float.Lerp(m_letters.Min.X, m_letters.Max.X, part) }), collider => !collider.SceneObject.IsBelow(text.SceneObject));
    }

    /// <summary>A place before the walls of the room: one sees at least the middle of what is too large for the view.</summary>
    private Vector3 KeepInRoom(Vector3 place, Vector2 size)
    {
        Vector3 way = place - Eye.Position, ahead = Vector3.Normalize(way);
        bool isBehindWall = text.World.Physics.Raycast(new Ray(Eye.Position, ahead), way.Length(), out RayHit wall, Layers.k_room, triggers: false);
        return GameUtils.KeepInView(isBehindWall ? Eye.Position + ahead * (wall.Distance - k_margin) : place, size);
    }

    private void Put(Pose place)
    {
        text.GetInteractible()?.LocalTranslateTo(GameUtils.WorldToStagePoint(place.Position));
        text.GetInteractible()?.LocalRotateTo(GameUtils.WorldToStageRotation(place.Rotation));
        m_put = PoseOf(text);
        FloatingTextManager.Instance.LookAgain();
    }

    private static Pose PoseOf(TextNetworkObject text) => new(text.Transform.Position, text.Transform.Rotation);
}
