namespace Brelun.Sharing;

public sealed partial class StageBoundary
{
    private const float k_brightenDistance = 0.5f;
    private const int k_mostPlaces = 8;

    private readonly List<RigidBody> m_bodies = [];

    /// <summary>Head, hands and things that come near a wall are shown where it is.</summary>
    private void LightUpNearThings()
    {
        var lighting = World.Service<Lighting>();
        lighting.BoundaryTop = Transform.Position.Y + m_currentBoundarySize.Y;
        lighting.NearBoundary.Clear();
        AddIfNear(lighting.NearBoundary, World.Xr.Rig.Head.Position);
        AddIfNear(lighting.NearBoundary, World.Xr.Rig.Left.Pose.Position);
        AddIfNear(lighting.NearBoundary, World.Xr.Rig.Right.Pose.Position);
        m_bodies.Clear();
        World.FindAll(m_bodies);
        foreach (RigidBody body in m_bodies)
            AddIfNear(lighting.NearBoundary, body.Position);
    }

    private void AddIfNear(List<Vector3> places, Vector3 place)
    {
        Vector3 local = Transform.ToLocalPoint(place), half = m_currentBoundarySize / 2;
        float way = MathF.Min(MathF.Min(half.X - MathF.Abs(local.X), half.Z - MathF.Abs(local.Z)), m_currentBoundarySize.Y - local.Y);
        if (way < k_brightenDistance && places.Count < k_mostPlaces)
            places.Add(place);
    }
}
