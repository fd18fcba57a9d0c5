namespace Brelun.Manipulation;

/// <summary>
/// Lays a held object flush on floor, walls, furniture and placed things. Each frame it looks out from the faces of the
/// object's box; a hand that pulls or pushes far enough gets the object free again.
/// </summary>
internal sealed class SurfaceSnapping
{
    /// <summary>Metres that a hand has to pull to get an object free. Larger ones come off at a tenth of their smallest side.</summary>
    private const float k_breakDistance = 0.02f;
    private const float k_breakPart = 0.1f;

    /// <summary>How many times as far one must push an object through its surface as pull it off.</summary>
    private const float k_blockedBreakScale = 5;

    /// <summary>Part of the look-out within which a surface catches the object.</summary>
    private const float k_snapDistanceScale = 0.75f;

    /// <summary>Cosine between look-out and normal: only surfaces that face the object catch it.</summary>
    private const float k_maxRayDot = -0.5f;
    private const int k_snapSamples = 5, k_positionSamples = 7;

    private readonly Interactible m_object;
    private readonly Predicate<Collider> m_isOther;
    private readonly RollingStatisticsFloat m_snapStats = new();
    private readonly RollingStatisticsVector m_positionStats = new();
    private readonly float m_rotationAlignDegrees;
    private SnappingDirection m_direction;
    private Vector3 m_snappingPosition;
    private Vector3 m_snappingNormal;
    private bool m_isSnapped;

    internal SurfaceSnapping(Interactible interactible, float rotationAlignDegrees)
    {
        m_object = interactible;
        m_rotationAlignDegrees = rotationAlignDegrees;
        m_isOther = collider => !collider.SceneObject.IsBelow(interactible.SceneObject);
        m_snapStats.Init(k_snapSamples);
        m_positionStats.Init(k_positionSamples);
        ResetStatistics();
    }

    /// <summary>Answers how sure it is of the pose that it gives, from 0 to 1.</summary>
    /// <param name="pose">Where the object is; afterwards where it should be.</param>
    /// <param name="target">Where the hand wants it.</param>
    internal float DirectSnap(ref Pose pose, Pose target, out bool didBreak)
    {
        bool didSnap = LocalSnapToSurface(ref pose, target, out didBreak);
        if (didBreak)
            ResetStatistics();
        return UpdateStatistics(didSnap && !didBreak, pose.Position);
    }

    /// <summary>To be called when a snapped pose was used: it is certain from now on.</summary>
    internal void DidSnap(Vector3 position)
    {
        if (!m_isSnapped)
            return;
        for (int i = 0; i < k_snapSamples; i++)
            m_snapStats.AddSample(1);
        for (int i = 0; i < k_positionSamples; i++)
            m_positionStats.AddSample(position);
    }

    private bool LocalSnapToSurface(ref Pose pose, Pose target, out bool didBreak)
    {
        Bounds box = Box();
        float breakDistance = MathF.Max(k_breakDistance, 2 * MathF.Min(box.Extents.X, MathF.Min(box.Extents.Y, box.Extents.Z)) * k_breakPart);
        if (m_isSnapped)
        {
            Vector3 way = target.Position - pose.Position;
            bool isPushed = Vector3.Dot(m_snappingNormal, way) < 0;
            didBreak = TryBreakSnap(ref pose, target, target.Position, isPushed ? breakDistance * k_blockedBreakScale : breakDistance)
                || isPushed && !StayOnSurface(ref pose, target, way, box);
            if (didBreak || isPushed)
                return true;
        }
        if (FindSurface(pose, target, box, breakDistance))
        {
            // From the next frame on: first the hand has to stay there.
            pose = target;
            didBreak = false;
            return false;
        }
        didBreak = TryBreakSnap(ref pose, target, target.Position, breakDistance) || TryBreakSnap(ref pose, target, m_snappingPosition, breakDistance);
        return didBreak;
    }

    private bool StayOnSurface(ref Pose pose, Pose target, Vector3 way, Bounds box)
    {
        Vector3 outward = target.Rotation.Rotate(m_direction.Outward);
        Vector3 origin = target.Position - way.ProjectOn(outward) + target.Rotation.Rotate(box.Center);
        return SnapToSurface(ref pose, target, m_direction, origin, m_direction.Depth(box) + way.Length(), float.PositiveInfinity, box);
    }

    private bool FindSurface(Pose pose, Pose target, Bounds box, float breakDistance)
    {
        foreach (SnappingDirection direction in SnappingDirection.s_all)
        {
            Vector3 outward = target.Rotation.Rotate(direction.Outward);
            float pull = MathF.Min(breakDistance, direction.Depth(box));
            Vector3 origin = target.Position - pose.Rotation.Rotate(direction.FromFace(box)) - outward * pull;
            if (!SnapToSurface(ref pose, target, direction, origin, 2 * breakDistance, k_maxRayDot, box))
                continue;
            m_direction = direction;
            return true;
        }
        return false;
    }

    private bool SnapToSurface(ref Pose pose, Pose target, SnappingDirection direction, Vector3 origin, float length, float maxRayDot, Bounds box)
    {
        Vector3 outward = target.Rotation.Rotate(direction.Outward);
        if (!m_object.World.Physics.Raycast(new Ray(origin, outward), length, out RayHit hit, Layers.k_surfaces, triggers: false, m_isOther)
            || Vector3.Dot(outward, hit.Normal) > maxRayDot
            || !m_isSnapped && hit.Distance > length * k_snapDistanceScale
            || hit.Collider.Body is not null)
            return false;
        (m_isSnapped, m_snappingNormal, m_snappingPosition) = (true, hit.Normal, hit.Point);
        Vector3 fromFace = pose.Rotation.Rotate(direction.FromFace(box));
        pose = new Pose(hit.Point + fromFace, Align(direction, hit, target.Rotation.Rotate(direction.Up)));
        return true;
    }

    /// <summary>Turn by which a face lies flat on the surface, in steps that count from the surface's own axes.</summary>
    private Quaternion Align(SnappingDirection direction, RayHit hit, Vector3 up)
    {
        Quaternion wanted = Rotation.LookRotation(hit.Normal, up) * direction.Offset;
        Vector3 along = Vector3.Cross(hit.SceneObject.Transform.Forward, hit.Normal);
        if (along.Length() < 0.05f)
            along = Vector3.Cross(hit.SceneObject.Transform.Up, hit.Normal);
        Quaternion surface = Rotation.LookRotation(hit.Normal, along) * direction.Offset;
        return surface * InSteps(surface.Inverse() * wanted, m_rotationAlignDegrees);
    }

    internal static Quaternion InSteps(Quaternion rotation, float degrees)
    {
        Vector3 euler = rotation.ToEuler();
        return Rotation.FromEuler(GameUtils.RoundWithStep(euler.X, degrees), GameUtils.RoundWithStep(euler.Y, degrees), GameUtils.RoundWithStep(euler.Z, degrees));
    }

    private bool TryBreakSnap(ref Pose pose, Pose target, Vector3 position, float breakDistance)
    {
        if (!m_isSnapped || Vector3.Distance(pose.Position, position) <= breakDistance)
            return false;
        pose = target with { Position = position };
        m_isSnapped = false;
        return true;
    }

    private Bounds Box()
    {
        Bounds box = m_object.GetMeshBounds(returnBeaconBoundsifEmpty: true);
        return box with { Extents = Vector3.Max(box.Extents, new Vector3(0.0005f)) };
    }

    private void ResetStatistics()
    {
        for (int i = 0; i < k_snapSamples; i++)
            m_snapStats.AddSample(0);
        for (int i = 0; i < k_positionSamples; i++)
            m_positionStats.AddSample(Anywhere());
    }

    private float UpdateStatistics(bool didSnap, Vector3 position)
    {
        m_snapStats.AddSample(didSnap ? 1 : 0);
        m_positionStats.AddSample(didSnap ? position : Anywhere());
        return Scalar.Clamp01(1 - m_positionStats.CurrentStandardDeviation) * m_snapStats.Average;
    }

    /// <summary>A place by chance, which makes the noted positions unsteady.</summary>
    private Vector3 Anywhere()
    {
        Random random = m_object.World.Random;
        return new Vector3(random.NextSingle(), random.NextSingle(), random.NextSingle());
    }
}
