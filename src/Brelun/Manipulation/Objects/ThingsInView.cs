namespace Brelun.Manipulation;

/// <summary>What things cover of a view, a metre ahead: windows stand beside them.</summary>
internal static class ThingsInView
{
    /// <summary>Of a large scene the largest ones.</summary>
    private const int k_most = 40;

    internal static IEnumerable<Rect> FindAreas(World world, Pose eye)
    {
        var half = new Vector2(GameCamera.main.HalfHeight * GameCamera.main.Aspect, GameCamera.main.HalfHeight);
        return world.FindAll<Beacon>()
            .Where(beacon => eye.ToLocal(beacon.WorldBounds.Center).Z > 0)
            .Select(beacon => AreaOf(beacon, eye))
            .Where(area => area.X < half.X && area.MaxX > -half.X && area.Y < half.Y && area.MaxY > -half.Y)
            .OrderByDescending(static area => area.Width * area.Height)
            .Take(k_most);
    }

    internal static Rect AreaOf(Beacon beacon, Pose eye) => WindowsInView.AreaOf(beacon.GetBounds(), 1, beacon.Transform, eye);
}
