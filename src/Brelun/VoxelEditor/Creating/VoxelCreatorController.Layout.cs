namespace Brelun.VoxelEditor;

public sealed partial class VoxelCreatorController
{
    /// <summary>Height of the box above a table: its floor would flicker in the table's plane.</summary>
    private const float k_aboveTable = 0.003f;

    /// <summary>From the eyes to its front, in parts of its size: it is seen as a whole, and no smaller than that.</summary>
    private const float k_distance = 2.3f, k_nearest = 0.5f, k_farthest = 1.7f;

    /// <summary>Part of the box that must be free of things: it may touch what it stands on.</summary>
    private const float k_checked = 0.98f;

    /// <summary>That may be tried, in parts of the first one.</summary>
    private static readonly float[] s_distances = [1, 1.2f, 1.4f, 1.6f, 1.8f, 2, 2.2f, 0.9f, 0.8f, 0.7f];

    /// <summary>In the picture, from its middle: right of the panel, clear of what stands on the table. The others are for air that is free.</summary>
    private static readonly Vector2 s_place = new(0.38f, 0.4f);
    private static readonly float[] s_columns = [s_place.X, 0.5f, 0.2f, 0.65f, 0, -0.2f, -0.4f], s_rows = [s_place.Y, 0.55f, 0.25f, 0.1f, -0.05f];

    /// <summary>Of the panel that takes the menu's place once one draws.</summary>
    private static readonly Vector3 s_editor = new(0.34f, 0.28f, 0);

    /// <summary>From that place to the side, in metres, where it may stand on the table.</summary>
    private static readonly float[] s_aside = [0, 0.1f, -0.1f, 0.2f, -0.2f, 0.3f, -0.3f, 0.4f, 0.5f];

    /// <summary>Above the table it finds room for certain.</summary>
    private const float k_highest = 0.6f;

    /// <summary>Farther below the eyes is the floor: there a new model would be out of sight.</summary>
    private const float k_lowestTable = 1.2f;

    internal static readonly Template Template = new("New voxel model", scope =>
    {
        scope.Add<Interactible>(box => (box.m_isNetworked, box.m_BoundsType, box.m_CustomBounds) =
            (false, Interactible.BoundsType.Custom, Bounds.FromSize(Vector3.Zero, Vector3.One)));
        scope.Add<VoxelCreatorController>();
    });

    private UIArrow MakeArrow(string name, Vector3 way)
    {
        var arrow = World.Instantiate(UIArrow.Template, m_printBed.SceneObject).Get<UIArrow>()!;
        arrow.SceneObject.Name = name;
        arrow.Transform.LocalRotation = Rotation.LookRotation(way);
        return arrow;
    }

    /// <summary>
    /// Upright and turned to the user, who sees all of it. It stands on the table where there is room, else it hangs just above
    /// what is there; where a thing is already, as the last model, it goes behind, and before a painting that would hide it.
    /// </summary>
    /// <param name="otherwise">Its corner where there is no room anywhere.</param>
    private void Place(Vector3 size, Vector3? otherwise = null)
    {
        if (GameSettings.Instance.IsAtTable && DeviceManager.Instance.GetTableModeManager() is { } table)
        {
            LayOn(table);
            return;
        }
        Pose eyes = FindEyes();
        Vector2 halfView = GameCamera.main.HalfHeight * new Vector2(GameCamera.main.Aspect, 1);
        Transform.Rotation = Rotation.LookRotation(eyes.Forward with { Y = 0 });
        Rect[] taken = FindTaken(eyes);
        Vector3[] corners = [.. s_distances.SelectMany(farther => s_aside.Select(aside => FindCorner(farther, s_place) + eyes.Right * aside))];
        IEnumerable<Vector3> standing = corners.Select(FindStanding).OfType<Vector3>();
        // A painting hangs where it is seen best.
        IEnumerable<Vector3> above = m_startIn2D ? [] : corners.Select(FindAbove).OfType<Vector3>().OrderBy(static corner => corner.Y);
        IEnumerable<Vector3> hanging = s_distances
            .SelectMany(farther => s_rows.SelectMany(_ => s_columns, (row, column) => FindCorner(farther, new Vector2(column, row))))
            .Where(IsFree);
        Vector3[] free = [.. standing.Concat(above).Concat(hanging).Where(IsWhole).OrderBy(FindCovered)];
        Transform.Position = free.Where(IsSeen).Concat(free).FirstOrDefault(otherwise ?? FindCorner(1, s_place));

        // Fiftieths of it that lie before or behind others in the picture.
        int FindCovered(Vector3 corner)
        {
            Rect area = WindowsInView.AreaSeenFrom(new Pose(corner, Transform.Rotation).ToLocal(eyes), Bounds.FromMinMax(Vector3.Zero, size));
            return (int)(50 * taken.Sum(area.SharedWith) / (area.Width * area.Height));
        }

        Vector3? FindStanding(Vector3 corner) =>
            FindLevel(corner, size) is { } level && corner with { Y = level + k_aboveTable } is var place && IsFree(place) && IsSeen(place) ? place : null;

        // Just higher than what stands on the table.
        Vector3? FindAbove(Vector3 corner)
        {
            if (FindLevel(corner, size) is not { } level)
                return null;
            Vector3 high = corner with { Y = level + k_highest };
            float way = World.Physics.BoxCast(new Ray(MiddleOf(high), -Vector3.UnitY), size * (k_checked / 2), Transform.Rotation, k_highest, out RayHit below,
                Layers.k_solid, triggers: false) ? below.Distance : 0;
            Vector3 place = high - new Vector3(0, way - k_aboveTable, 0);
            return way > 0 && IsSeen(place) ? place : null;
        }

        bool IsWhole(Vector3 corner)
        {
            for (int i = 0; i < 8; i++)
                if (!IsInPicture(size * new Vector3(i & 1, i >> 1 & 1, i >> 2)))
                    return false;
            for (int axis = 0; axis < 3; axis++)
                if (!IsInPicture(Axes.Along(axis, size[axis] + UIArrow.k_headLength)))
                    return false;
            return true;

            bool IsInPicture(Vector3 part)
            {
                Vector3 seen = eyes.ToLocal(corner + Transform.Rotation.Rotate(part));
                return MathF.Abs(seen.X) <= halfView.X * seen.Z && MathF.Abs(seen.Y) <= halfView.Y * seen.Z;
            }
        }

        Vector3 FindCorner(float farther, Vector2 seenAt)
        {
            float nearest = Math.Clamp(MathF.Max(size.X, size.Y) * k_distance, k_nearest, k_farthest) + size.Z / 2, depth = nearest * farther;
            // At any distance its top is at the same height in the picture: so one sees it over what stands before it.
            float rise = (seenAt.Y * halfView.Y + size.Y / 2 / nearest) * depth - size.Y / 2;
            Vector3 middle = eyes.Position + eyes.Forward * depth + eyes.Right * (seenAt.X * halfView.X * depth) + eyes.Up * rise;
            Vector3 corner = middle - Transform.Rotation.Rotate(size / 2);
            // It stands on a table rather than in it.
            if (World.Physics.Raycast(new Ray(middle + Vector3.UnitY, -Vector3.UnitY), 2, out RayHit below, Layers.k_room))
                corner.Y = MathF.Max(corner.Y, below.Point.Y + k_aboveTable);
            return corner;
        }

        bool IsFree(Vector3 corner) => IsFreeAt(corner, size);

        bool IsSeen(Vector3 corner) => SightLine.IsClear(World, eyes.Position, MiddleOf(corner));

        Vector3 MiddleOf(Vector3 corner) => corner + Transform.Rotation.Rotate(size / 2);
    }

    /// <summary>What windows and things take of the picture.</summary>
    private Rect[] FindTaken(Pose eyes) =>
    [
        .. UIManager.Instance.GetFixedUIPlacementReferenceTransform() is { } menu
            ? [WindowsInView.AreaSeenFrom(eyes, Bounds.FromSize(default, s_editor), menu)] : Array.Empty<Rect>(),
        .. WindowsInView.FindBodies(World).Select(body => WindowsInView.AreaSeenFrom(eyes, body)),
        .. World.FindAll<Beacon>().Where(beacon => beacon.GetOwner() is { } thing && thing != SceneObject && eyes.ToLocal(thing.Transform.Position).Z > 0)
            .Select(beacon => WindowsInView.AreaSeenFrom(eyes, beacon.GetCollider())),
    ];

    /// <summary>
    /// The eyes as they look at the table. Who looks up has just pressed a button of a menu there, and will look at the
    /// table again.
    /// </summary>
    private Pose FindEyes()
    {
        Transform eye = GameCamera.main.Transform;
        bool isOnMenu = World.Desk.HasGamepad || eye.Forward.Y > 0;
        return new Pose(eye.Position, isOnMenu ? Rotation.FromEuler(World.Xr.Rig.Place.Rotation.ToEuler().X, eye.Euler.Y, 0) : eye.Rotation);
    }

    /// <summary>Of the table below all of a box.</summary>
    private float? FindLevel(Vector3 corner, Vector3 size)
    {
        float? height = null;
        foreach (Vector3 part in (ReadOnlySpan<Vector3>)[Vector3.Zero, Vector3.UnitX, Vector3.UnitZ, new(1, 0, 1), new(0.5f, 0, 0.5f)])
        {
            Vector3 above = corner + Transform.Rotation.Rotate(size * part) with { Y = size.Y };
            if (!World.Physics.Raycast(new Ray(above, -Vector3.UnitY), 2, out RayHit below, Layers.k_room)
                || MathF.Abs(below.Point.Y - (height ??= below.Point.Y)) > k_aboveTable)
                return null;
        }
        return GameCamera.main.Transform.Position.Y - height!.Value < k_lowestTable ? height : null;
    }

    private bool StandsOnTable(Vector3 size) =>
        FindLevel(Transform.Position, size) is { } level && Transform.Position.Y - level < 2 * k_aboveTable;

    private bool IsFreeAt(Vector3 corner, Vector3 size) => World.Physics.OverlapBox(
        corner + Transform.Rotation.Rotate(size / 2), size * (k_checked / 2), Transform.Rotation, new Collider?[1], Layers.k_solid, triggers: false) == 0;

    /// <summary>Near its middle. Paintings lie flat.</summary>
    private void LayOn(I_TableModeImplementation table)
    {
        Vector3 corner = table.GetTableCornerPosition(m_startIn2D ? 3 : 2);
        Transform.Position = Vector3.Lerp(table.GetTableCenterPosition(), corner, 0.25f) + new Vector3(0, k_aboveTable, 0);
        Transform.Rotation = Rotation.FromEuler(m_startIn2D ? -90 : 0, GameCamera.main.Transform.Euler.Y, 0);
    }
}
