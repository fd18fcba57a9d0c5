namespace Brelun.Physics;

/// <summary>Sees the walls that an airplane comes to, and the ceiling above it.</summary>
internal sealed class Lookout(Aircraft aircraft)
{
    /// <summary>Metres at scale 1: size of what it feels ahead with, and the air that it wants above the airplane.</summary>
    private const float k_feeler = 0.03f, k_headroom = 0.15f;

    /// <summary>How far a surface may look up or down, as a part of its normal, and still is a wall.</summary>
    private const float k_steep = 0.7f;

    /// <summary>The side to which the airplane turns: in a corner it goes on as it began.</summary>
    private float m_side;

    /// <param name="Way">Away from it.</param>
    /// <param name="Side">To which the airplane turns: 1 is the right, -1 the left, 0 means that there is no wall.</param>
    internal readonly record struct Wall(Vector3 Way, float Side, float Distance);

    internal Wall FindWall(Vector3 ahead, float reach, Vector3 up)
    {
        ahead = ahead.ProjectOnPlane(up).NormalisedOrZero();
        float distance = FindWay(ahead, reach, out Vector3 way);
        if (distance == reach || MathF.Abs(Vector3.Dot(way, up)) > k_steep)
        {
            m_side = 0;
            return default;
        }
        if (m_side == 0)
        {
            Vector3 right = Vector3.Cross(up, ahead);
            float roomier = (FindWay(right, reach, out _) - FindWay(-right, reach, out _)) / reach;
            m_side = roomier + Vector3.Dot(right, way) < 0 ? -1 : 1;
        }
        return new Wall(way, m_side, distance);
    }

    /// <returns>Metres that it may still rise within the given ones; less than none is too high.</returns>
    internal float FindRoomAbove(float reach, Vector3 up)
    {
        float wanted = k_headroom * aircraft.Scale;
        bool isCovered = aircraft.World.Physics.Raycast(new Ray(aircraft.Body.WorldCenterOfMass, up), reach + wanted, out RayHit ceiling,
            Layers.k_surfaces, triggers: false);
        return isCovered ? ceiling.Distance - wanted : reach;
    }

    private float FindWay(Vector3 direction, float reach, out Vector3 wall)
    {
        var way = new Ray(aircraft.Body.WorldCenterOfMass, direction);
        bool isBarred = aircraft.World.Physics.SphereCast(way, k_feeler * aircraft.Scale, reach, out RayHit hit, Layers.k_surfaces, triggers: false);
        wall = hit.Normal;
        return isBarred ? hit.Distance : reach;
    }
}
