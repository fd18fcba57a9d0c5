using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

/// <summary>What the mouse points at, and the ways from there.</summary>
internal sealed partial class MouseBrush
{
    /// <summary>Cells between a way and the surface that it follows.</summary>
    private const int k_near = 2;

    /// <summary>Cells that the brush is kept away from surfaces, by the wheel.</summary>
    private int m_lift;

    /// <summary>The way from the cell under the mouse to the brush, which may be lifted, or stand on a foot of its own.</summary>
    private Vector3 m_rise;

    /// <param name="Cell">The middle of a set voxel, or of the last cell before a wall of the box.</param>
    /// <param name="Normal">Towards the free side.</param>
    private readonly record struct Spot(Vector3 Cell, Vector3 Normal, bool IsOnModel);

    /// <param name="voxels">Null to look through the model.</param>
    private Spot? FindSpot(in Ray sight, Voxel[]? voxels)
    {
        var walk = new VoxelWalk(sight.Origin, sight.Direction, Volume.Size);
        Vector3? last = null;
        while (walk.MoveNext())
        {
            last = Middle(walk.Cell.ToFloatVector());
            if (voxels is not null && voxels[walk.Index].Active)
                return new Spot(last.Value, walk.Normal == Vector3.Zero ? -BrushSnap.MainAxis(sight.Direction) : walk.Normal, true);
        }
        return last is { } wall ? new Spot(wall, walk.Normal, false) : null;
    }

    private Vector3 GroundAt(in Spot spot) => spot.IsOnModel && IsSculpting ? spot.Cell + spot.Normal : spot.Cell;

    private Vector3 PlaceAt(in Spot spot)
    {
        Vector3 ground = GroundAt(spot), place = service.KeepOwnBrushInside(ground + spot.Normal * (m_lift + service.GetFootOfOwnBrush(spot.Normal)));
        m_rise = place - ground;
        return place;
    }

    /// <summary>Where the sight meets the plane through a place; null when it never does.</summary>
    private static Vector3? Meet(in Ray sight, Vector3 place, Vector3 normal)
    {
        float approach = Vector3.Dot(sight.Direction, normal), way = Vector3.Dot(place - sight.Origin, normal);
        if (MathF.Abs(approach) < 1e-3f * sight.Direction.Length() || way / approach <= 0)
            return null;
        return Middle(sight.At(way / approach));
    }

    /// <summary>The straight way between two places keeps to set voxels.</summary>
    private bool FollowsSurface(Vector3 from, Vector3 to, Voxel[] voxels)
    {
        int steps = (int)MathF.Ceiling(Vector3.Distance(from, to));
        for (int i = 0; i <= steps; i++)
            if (!HasSetVoxelNear(Vector3.Lerp(from, to, steps == 0 ? 0 : (float)i / steps), voxels))
                return false;
        return true;
    }

    private bool HasSetVoxelNear(Vector3 place, Voxel[] voxels)
    {
        VoxelGrid size = Volume.Size;
        (int x, int y, int z) = ((int)MathF.Floor(place.X), (int)MathF.Floor(place.Y), (int)MathF.Floor(place.Z));
        for (int k = Math.Max(z - k_near, 0); k <= Math.Min(z + k_near, size.Z - 1); k++)
            for (int j = Math.Max(y - k_near, 0); j <= Math.Min(y + k_near, size.Y - 1); j++)
                for (int i = Math.Max(x - k_near, 0); i <= Math.Min(x + k_near, size.X - 1); i++)
                    if (voxels[size.IndexOf(i, j, k)].Active)
                        return true;
        return false;
    }

    private static Vector3 Middle(Vector3 place) => new(MathF.Floor(place.X) + 0.5f, MathF.Floor(place.Y) + 0.5f, MathF.Floor(place.Z) + 0.5f);
}
