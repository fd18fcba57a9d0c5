namespace Brelun.Controls;

/// <summary>Where something new has room among the others. Thumbnails may be smaller, and nobody knows how large a model will be.</summary>
/// <param name="thing">No hindrance to itself; null before it is there.</param>
/// <param name="half">Of its box.</param>
internal sealed class FreeSpot(World world, SceneObject? thing, Vector3 half, Quaternion rotation)
{
    /// <summary>To each side of the point.</summary>
    private const int k_steps = 20;

    private const float k_highest = 0.5f;

    /// <summary>Between it and its neighbours.</summary>
    private const float k_gap = 0.01f;

    /// <summary>What waits for it, and stands on something, has its middle no higher.</summary>
    private const float k_standing = 0.12f;

    /// <summary>What is flat below would else lie in the table top itself.</summary>
    private const float k_aboveGround = 0.0015f;

    /// <summary>Parts of its width and depth that need ground on both sides of the middle: where it was put down itself, and elsewhere.</summary>
    private const float k_leastBelow = 0.35f, k_mostBelow = 0.8f;

    /// <summary>Small ones near the point, where gaps may just be large enough.</summary>
    private static readonly float[] s_steps = [0.0125f, 0.03f];

    private readonly Predicate<Collider> m_isOther = collider => Aim.s_canPointAt(collider) && (thing is null || !collider.SceneObject.IsBelow(thing));

    /// <summary>
    /// It stands on what is below the point, and is seen there, unless it would touch others: then it stands on the ground as near
    /// to that as they leave room for it. What hangs in the air stays there.
    /// </summary>
    /// <param name="point">Where its middle is now.</param>
    internal Vector3 Find(Vector3 point)
    {
        if (!FindGround(point, Layers.k_solid, k_standing, out Vector3 below))
            return point;
        Vector3 wanted = SightLine.Raise(world, point, below.Y + half.Y + k_aboveGround - point.Y, half, rotation);
        var sight = new Sight(point);
        return sight.DistanceTo(wanted) < k_gap && IsFree(wanted) && IsCarried(wanted, Layers.k_solid, k_leastBelow) ? wanted : FindNearest(point) ?? wanted;
    }

    /// <summary>On the ground, as near to the line of sight through the point as the others leave room; null if they leave none.</summary>
    internal Vector3? FindNearest(Vector3 point) => Search(point).Last();

    /// <summary>Looks for the nearest place in small steps. The last one has the answer.</summary>
    internal IEnumerable<Vector3?> Search(Vector3 point)
    {
        const int width = 2 * k_steps + 1;
        var sight = new Sight(point);
        var places = new List<(float FromSight, Vector3 Middle)>(width * width);
        foreach (float step in s_steps)
        {
            places.Clear();
            for (int i = 0; i < width * width; i++)
            {
                yield return null;
                Vector3 aside = new Vector3(i % width - k_steps, 0, i / width - k_steps) * step;
                if (!FindGround(point + aside, Layers.k_room, k_highest, out Vector3 ground))
                    continue;
                Vector3 middle = ground + Vector3.UnitY * (half.Y + k_aboveGround);
                places.Add((sight.DistanceTo(middle), middle));
            }
            places.Sort(static (a, b) => a.FromSight.CompareTo(b.FromSight));
            foreach ((_, Vector3 place) in places)
            {
                yield return null;
                if (!IsFree(place) || !IsCarried(place, Layers.k_room, k_mostBelow) || !SightLine.IsClear(world, sight.Eye, place, m_isOther))
                    continue;
                yield return place;
                yield break;
            }
        }
    }

    private bool IsFree(Vector3 place) =>
        SightLine.IsFree(world, place + Vector3.UnitY * k_gap, half + new Vector3(k_gap, -k_gap, k_gap), rotation, thing);

    private bool IsCarried(Vector3 place, int layers, float part)
    {
        for (int i = 0; i < 4; i++)
            if (!FindGround(place + rotation.Rotate(new Vector3((i % 2 * 2 - 1) * half.X, 0, (i / 2 * 2 - 1) * half.Z) * part), layers, half.Y + k_gap, out _))
                return false;
        return true;
    }

    private bool FindGround(Vector3 from, int layers, float depth, out Vector3 ground)
    {
        bool isThere = world.Physics.Raycast(new Ray(from, -Vector3.UnitY), depth, out RayHit hit, layers, triggers: false, m_isOther);
        ground = hit.Point;
        return isThere;
    }

    private readonly struct Sight(Vector3 point)
    {
        private readonly Vector3 m_direction = Vector3.Normalize(point - GameCamera.main.Transform.Position);

        internal Vector3 Eye { get; } = GameCamera.main.Transform.Position;

        internal float DistanceTo(Vector3 place) => (place - Eye).ProjectOnPlane(m_direction).Length();
    }
}
