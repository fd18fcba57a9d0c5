namespace Brelun.Sharing;

public sealed partial class StageBoundary
{
    /// <summary>Metres from a wall at which flags begin to show there.</summary>
    private const float k_reachOfThings = 0.5f;

    private const int k_mostPlaces = 8;

    private readonly List<RigidBody> m_bodies = [];

    /// <summary>Lights the walls where things come near. The toy that one drives comes first: there are only so many places.</summary>
    private void ShowWhereThingsComeNear(SceneObject? driven)
    {
        var lighting = World.Service<Lighting>();
        lighting.BoundaryTop = Transform.Position.Y + m_currentBoundarySize.Y;
        lighting.NearBoundary.Clear();
        if (driven is not null)
            AddIfNear(lighting.NearBoundary, driven.Transform.Position, m_fadeDistance);
        AddIfNear(lighting.NearBoundary, World.Xr.Rig.Head.Position, m_fadeDistance);
        AddIfNear(lighting.NearBoundary, World.Xr.Rig.Left.Pose.Position, k_reachOfThings);
        AddIfNear(lighting.NearBoundary, World.Xr.Rig.Right.Pose.Position, k_reachOfThings);
        m_bodies.Clear();
        World.FindAll(m_bodies);
        foreach (RigidBody body in m_bodies)
            AddIfNear(lighting.NearBoundary, body.Position, k_reachOfThings);
    }

    private void AddIfNear(List<Vector4> places, Vector3 place, float reach)
    {
        if (FindWayToWall(place) < reach && places.Count < k_mostPlaces)
            places.Add(new Vector4(place, reach));
    }
}
