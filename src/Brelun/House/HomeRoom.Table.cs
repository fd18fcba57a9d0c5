namespace Brelun.House;

/// <summary>The table of the room at home, for whoever lays things out on one.</summary>
public sealed partial class HomeRoom : I_TableModeImplementation
{
    private static readonly Vector2 s_tableTopSize = new(1.9f, 0.85f);

    public float GetTableHeight() => GetTableCenterPosition().Y;
    public float GetTableRotation() => TablePlace.Euler.Y;
    public float GetTableScale() => 1;
    public Vector3 GetTableCenterPosition() => TablePlace.ToWorldPoint(TableTop);

    /// <summary>The table, if the user sees it. Null while there is none, or the user looks elsewhere.</summary>
    internal static Vector3? FindTableInSight(World world) =>
        world.Find<HomeRoom>()?.GetTableCenterPosition() is { } top && GameCamera.main.HasInPicture(top) ? top : null;

    internal bool IsUnderTable(Vector3 place) => FindHeightAboveTable(place) < 0;

    /// <summary>Whether one sees a place only between the legs of the table.</summary>
    internal static bool IsSeenBelowTable(World world, Vector3 place)
    {
        const int steps = 16;
        Vector3 eye = GameCamera.main.Transform.Position;
        return world.Find<HomeRoom>() is { } home && Enumerable.Range(1, steps).Any(i => home.IsUnderTable(Vector3.Lerp(eye, place, (float)i / steps)));
    }

    /// <summary>How high a place is above the table top; null beside the table.</summary>
    internal float? FindHeightAboveTable(Vector3 place)
    {
        Vector3 way = TablePlace.ToLocalPoint(place) - TableTop;
        return 2 * MathF.Abs(way.X) < s_tableTopSize.X && 2 * MathF.Abs(way.Z) < s_tableTopSize.Y ? way.Y : null;
    }

    /// <param name="corner">From the farther right one on, clockwise as seen from above.</param>
    public Vector3 GetTableCornerPosition(int corner) => TablePlace.ToWorldPoint(CornerOf(corner));

    /// <summary>The nearest place for the middle of the scene at which no wall cuts through its table.</summary>
    internal static Vector3 FindPlaceWithinWalls(Vector3 middle, Quaternion rotation)
    {
        Vector3 least = middle, most = middle;
        for (int corner = 0; corner < 4; corner++)
        {
            Vector3 point = middle + rotation.Rotate(CornerOf(corner));
            (least, most) = (Vector3.Min(least, point), Vector3.Max(most, point));
        }
        Vector3 shift = Vector3.Max(HomeShell.s_min - least, Vector3.Zero) + Vector3.Min(HomeShell.s_max - most, Vector3.Zero);
        return middle + shift with { Y = 0 };
    }

    private static Vector3 CornerOf(int corner)
    {
        var side = new Vector3(corner is 0 or 1 ? 1 : -1, 0, corner is 0 or 3 ? 1 : -1);
        return TableTop + side * new Vector3(s_tableTopSize.X, 0, s_tableTopSize.Y) / 2;
    }

    protected override void OnCreated() => DeviceManager.Instance.OrNull()?.SetTableModeManager(this);
}
