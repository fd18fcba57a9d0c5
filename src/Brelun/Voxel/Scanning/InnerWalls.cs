namespace Brelun.VoxelEngine;

/// <summary>
/// The faces of a mesh as one sees them from inside, by the lines of a grid that run through them. So it takes no rays to
/// ask what lies around a point.
/// </summary>
internal sealed class InnerWalls(MeshSurface surface, ScanLines lines)
{
    /// <summary>How far behind a wall a ray goes on, as a part of a step.</summary>
    private const float k_behind = 1e-3f;

    /// <summary>
    /// How far behind a wall a ray goes on at least, as a part of its distance from the mesh's origin: anything less
    /// could round to the same place.
    /// </summary>
    private const float k_leastBehind = 1e-6f;

    private readonly TriangleTree m_tree = surface.MakeInside();
    private readonly Wall[][] m_ahead = new Wall[lines.Count][], m_behind = new Wall[lines.Count][];

    /// <param name="Place">On its line.</param>
    private readonly record struct Wall(float Place, TriangleHit Hit);

    internal void Find(int line)
    {
        (Vector3 start, Vector3 direction, float step, float length) = lines[line];
        m_ahead[line] = Follow(start, direction, step, length);
        m_behind[line] = Follow(start + direction * length, -direction, step, length);
    }

    /// <summary>Whether a point has walls on all six sides, none of them too near; the nearest of them is answered too.</summary>
    internal bool Enclose(int x, int y, int z, float leastDistance, out TriangleHit nearest)
    {
        nearest = default;
        float least = float.MaxValue;
        for (int axis = 0; axis < 3; axis++)
        {
            int line = lines.Through(x, y, z, axis);
            float place = (axis == 0 ? x : axis == 1 ? y : z) * lines.Step[axis];
            if (!IsWalled(m_ahead[line], place, ref nearest) || !IsWalled(m_behind[line], lines.LengthAlong(axis) - place, ref nearest))
                return false;
        }
        return true;

        bool IsWalled(Wall[] walls, float from, ref TriangleHit found)
        {
            foreach (Wall wall in walls)
            {
                float distance = wall.Place - from;
                if (distance < 0)
                    continue;
                if (distance < least)
                    (least, found) = (distance, wall.Hit with { Distance = distance });
                return distance > leastDistance;
            }
            return false;
        }
    }

    private Wall[] Follow(Vector3 start, Vector3 direction, float step, float length)
    {
        List<Wall>? walls = null;
        float behind = MathF.Max(step * k_behind, (MathF.Abs(Vector3.Dot(start, direction)) + length) * k_leastBehind);
        for (float at = 0; at < length && m_tree.Raycast(start + direction * at, direction, length - at, out TriangleHit hit);)
        {
            at += hit.Distance;
            (walls ??= []).Add(new Wall(at, hit));
            at += behind;
        }
        return walls?.ToArray() ?? [];
    }
}
