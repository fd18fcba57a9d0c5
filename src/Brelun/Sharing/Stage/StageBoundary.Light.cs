namespace Brelun.Sharing;

public sealed partial class StageBoundary
{
    private const float k_brightenDistance = 0.5f;
    private const int k_mostPlaces = 8;

    /// <summary>Metres that one goes on until a wall is all there.</summary>
    private const float k_fadeIn = 0.7f;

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

    /// <summary>Also to those who stand outside. The ceiling is seen only from close by: heads are always near it.</summary>
    private void ShowNearWalls(Vector3 head)
    {
        Vector3 size = m_currentBoundarySize;
        Show(m_rightWall, size.X / 2 - head.X);
        Show(m_leftWall, size.X / 2 + head.X);
        Show(m_frontWall, size.Z / 2 - head.Z);
        Show(m_backWall, size.Z / 2 + head.Z);
        Show(m_ceilingWall, size.Y - head.Y + m_fadeDistance - k_fadeIn);

        void Show(StageWall wall, float way)
        {
            float strength = Scalar.Clamp01((m_fadeDistance - way) / k_fadeIn);
            wall.m_near.Colour = m_boundaryWallMaterial.Colour.WithAlpha(m_boundaryWallMaterial.Colour.A * strength);
            wall.m_near.Accent = m_boundaryWallMaterial.Accent.WithAlpha(m_boundaryWallMaterial.Accent.A * strength);
        }
    }

    private void AddIfNear(List<Vector3> places, Vector3 place)
    {
        Vector3 local = Transform.ToLocalPoint(place), half = m_currentBoundarySize / 2;
        float way = MathF.Min(MathF.Min(half.X - MathF.Abs(local.X), half.Z - MathF.Abs(local.Z)), m_currentBoundarySize.Y - local.Y);
        if (way < k_brightenDistance && places.Count < k_mostPlaces)
            places.Add(place);
    }
}
