using Brelun.Controls;

namespace Brelun.VoxelEditor;

public sealed partial class VoxelCreatorController
{
    /// <summary>Height of the box above a table: its floor would flicker in the table's plane.</summary>
    private const float k_aboveTable = 0.003f;

    /// <summary>From the eyes to its front, in parts of its size: it is seen as a whole, and no smaller than that.</summary>
    private const float k_distance = 2.3f, k_nearest = 0.5f, k_farthest = 1.7f;

    /// <summary>Part of the box that must be free of things: it may touch what it stands on.</summary>
    private const float k_checked = 0.98f;

    /// <summary>Part of the box's picture that may be hidden.</summary>
    private const float k_hidden = 1 / 40f;

    /// <summary>Where it is wanted in free air: in the picture, from its middle, and how many times the first distance away.</summary>
    private static readonly Vector2 s_inAir = new(0.38f, 0.4f);
    private static readonly float[] s_distances = [1, 1.2f, 1.4f, 1.6f, 1.8f, 2, 2.2f, 0.9f, 0.8f, 0.7f];

    /// <summary>How far right of the table's middle the box is wanted: there are neither panel nor keys before it.</summary>
    private const float k_besidePanel = 0.3f;

    /// <summary>Where it may hang over the table: metres from the middle of that.</summary>
    private static readonly float[] s_aside = [0, 0.15f, -0.15f, 0.3f, -0.3f, 0.45f, -0.45f, 0.6f, -0.6f], s_ahead = [0, -0.1f, 0.1f];

    /// <summary>Height above the table at which the box has room, or twice that where a large model stands.</summary>
    private const float k_highest = 0.6f;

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
    /// Upright and turned to the user, who draws there: on the table with nothing before it, or above that where it is full. A
    /// painting hangs where it is seen best, and so does a model where there is no table.
    /// </summary>
    /// <param name="otherwise">Its corner where there is no room anywhere.</param>
    private void Place(Vector3 size, Vector3? otherwise = null)
    {
        if (GameSettings.Instance.IsAtTable && DeviceManager.Instance.GetTableModeManager() is { } tableMode)
        {
            LayOn(tableMode);
            return;
        }
        Pose eyes = FindEyes();
        Transform.Rotation = Rotation.LookRotation(eyes.Forward with { Y = 0 });
        Vector3 toMiddle = Transform.Rotation.Rotate(size / 2);
        Vector2 wanted = s_inAir * WindowsInView.HalfPicture;
        // The panel gives way to it.
        (Rect Area, float Distance)[] others = [.. WindowsInView.FindBodies(World, except: m_controlPanel.SceneObject).Concat(WindowsInView.FindThings(World))
            .Where(box => !box.SceneObject.IsBelow(SceneObject) && eyes.ToLocal(box.WorldBounds.Center).Z > 0)
            .Select(box => (WindowsInView.AreaSeenFrom(eyes, box), Vector3.Distance(eyes.Position, box.WorldBounds.Center)))];
        Vector3? table = m_startIn2D ? null : World.Find<HomeRoom>()?.GetTableCenterPosition();
        Transform.Position = table is { } top && eyes.ToLocal(top).Z > 0 && WindowsInView.Picture.Touches(AreaOf(top)) ? FindOnTable(top) : FindInAir();

        Vector3 FindOnTable(Vector3 top)
        {
            var free = new FreeSpot(World, SceneObject, size / 2, Transform.Rotation);
            Vector3 inMiddle = top + Vector3.UnitY * (size.Y / 2), beside = inMiddle + Transform.Rotation.Rotate(new Vector3(k_besidePanel, 0, 0));
            if (free.FindNearest(beside, middle => FindHidden(middle) < k_hidden) is { } standing)
                return standing - toMiddle + Vector3.UnitY * k_aboveTable;
            return s_aside.SelectMany(_ => s_ahead, (x, z) => Lower(inMiddle + Transform.Rotation.Rotate(new Vector3(x, 0, z))))
                .OrderBy(middle => (int)(FindHidden(middle) / k_hidden)).ThenBy(static middle => middle.Y).First() - toMiddle;
        }

        // To just above what is there.
        Vector3 Lower(Vector3 middle)
        {
            float height = IsFreeAt(middle - toMiddle + Vector3.UnitY * k_highest, size) ? k_highest : 2 * k_highest;
            middle.Y += height;
            World.Physics.BoxCast(new Ray(middle, -Vector3.UnitY), size / 2, Transform.Rotation, height, out RayHit below, Layers.k_solid, triggers: false);
            return middle - Vector3.UnitY * (below.Distance - k_aboveTable);
        }

        Rect AreaOf(Vector3 middle) => WindowsInView.AreaSeenFrom(new Pose(middle, Transform.Rotation).ToLocal(eyes), Bounds.FromSize(default, size));

        // Part of it that lies behind others.
        float FindHidden(Vector3 middle)
        {
            Rect area = AreaOf(middle);
            float distance = Vector3.Distance(eyes.Position, middle);
            return others.Where(other => other.Distance < distance).Sum(other => area.SharedWith(other.Area)) / area.Surface;
        }

        Vector3 FindInAir()
        {
            Rect[] menu = WindowsInView.Menu is { } body ? [WindowsInView.AreaSeenFrom(eyes, body)] : [];
            Plan picture = WindowsInView.MakePlan([.. menu, .. others.Select(static other => other.Area)]);
            float first = Math.Clamp(MathF.Max(size.X, size.Y) * k_distance, k_nearest, k_farthest) + size.Z / 2;
            Vector3[] free = [.. from farther in s_distances
                let corner = FindCorner(picture, first * farther)
                let area = AreaOf(corner + toMiddle)
                where IsFreeAt(corner, size)
                orderby MathF.Abs(farther - 1) + picture.Cover(area.Size, area.Middle) / area.Surface + Vector2.Distance(area.Middle, wanted)
                select corner];
            return free.Where(corner => SightLine.IsClear(World, eyes.Position, corner + toMiddle)).Concat(free)
                .FirstOrDefault(otherwise ?? FindCorner(picture, first));
        }

        Vector3 FindCorner(Plan picture, float depth)
        {
            Vector3 seen = new Vector3(wanted, 1) * depth;
            // Elsewhere in the picture it has another shape.
            for (int i = 0; i < 2; i++)
            {
                Rect area = AreaOf(eyes.ToWorld(seen));
                seen += new Vector3(picture.Find(area.Size, area.Middle) - area.Middle, 0) * depth;
            }
            Vector3 middle = eyes.ToWorld(seen), corner = middle - toMiddle;
            // It stands on a table rather than in it.
            if (World.Physics.Raycast(new Ray(middle + Vector3.UnitY, -Vector3.UnitY), 2, out RayHit below, Layers.k_room))
                corner.Y = MathF.Max(corner.Y, below.Point.Y + k_aboveTable);
            return corner;
        }
    }

    /// <summary>
    /// The eyes as they look at the table: who looks up has just pressed a button of a menu there, and goes on looking at
    /// the table.
    /// </summary>
    private Pose FindEyes()
    {
        Transform eye = GameCamera.main.Transform;
        bool isOnMenu = World.Desk.HasGamepad || eye.Forward.Y > 0;
        return new Pose(eye.Position, isOnMenu ? Rotation.FromEuler(World.Xr.Rig.Place.Rotation.ToEuler().X, eye.Euler.Y, 0) : eye.Rotation);
    }

    /// <summary>Whether all of the box stands on the table: else what is drawn beyond the edge would hang there.</summary>
    private bool StandsOnTable(Vector3 size) => Enumerable.Range(0, 4)
        .Select(i => Transform.Position + Transform.Rotation.Rotate(size * new Vector3(i % 2, 0, i / 2)) + Vector3.UnitY * k_aboveTable)
        .All(corner => World.Physics.Raycast(new Ray(corner, -Vector3.UnitY), 3 * k_aboveTable, out _, Layers.k_room, triggers: false));

    private bool IsFreeAt(Vector3 corner, Vector3 size) => World.Physics.OverlapBox(
        corner + Transform.Rotation.Rotate(size / 2), size * (k_checked / 2), Transform.Rotation, new Collider?[1], Layers.k_solid, triggers: false) == 0;

    /// <summary>Lays the box on a table near its middle; paintings lie flat.</summary>
    private void LayOn(I_TableModeImplementation table)
    {
        Vector3 corner = table.GetTableCornerPosition(m_startIn2D ? 3 : 2);
        Transform.Position = Vector3.Lerp(table.GetTableCenterPosition(), corner, 0.25f) + new Vector3(0, k_aboveTable, 0);
        Transform.Rotation = Rotation.FromEuler(m_startIn2D ? -90 : 0, GameCamera.main.Transform.Euler.Y, 0);
    }
}
