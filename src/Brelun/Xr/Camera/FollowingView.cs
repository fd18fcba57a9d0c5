namespace Brelun.Xr;

/// <summary>A view from behind and above a thing, with a level horizon. It turns along softly and stays within the room.</summary>
public sealed class FollowingView(SceneObject followed) : I_ToyView
{
    /// <summary>Share of the way that is left by which the camera leaves a wall again, in a second.</summary>
    private const float k_leaving = 2.5f;

    /// <summary>Share of the way by which the camera evades a wall, in a second: nearly all of it in 0.15 s, as at once would be a jump.</summary>
    private const float k_evading = 20;

    /// <summary>Degrees a second up to which the camera turns along. A thing that tumbles turns faster.</summary>
    private const float k_fastestTurn = 180;

    /// <summary>Least part of the thing's forward axis that is level: a nose that points up more steeply says nothing about the direction.</summary>
    private const float k_leastForward = 0.35f;

    /// <summary>How far the camera may be from the height that it wants, in distances from the thing.</summary>
    private const float k_mostHeightOff = 0.2f;

    private const float k_nearestCamera = 0.12f, k_cameraRadius = 0.04f;
    private const float k_steepest = 80, k_flattest = -25;

    /// <summary>Degrees from which on the user's own turning of the view counts.</summary>
    private const float k_turnedByHand = 1;

    /// <summary>Least distance that is room enough behind the thing, as a part of the wanted one; and degrees between two tilts that are tried.</summary>
    private const float k_leastReach = 0.6f, k_tiltStep = 3;

    /// <summary>Share of the way in a second by which the camera rises and sinks after the thing: at once, nobody would see a jump.</summary>
    private const float k_rising = 4;

    private static readonly Predicate<Collider> s_hidesToys = collider => collider.SceneObject.Get<I_SeenThrough>() is null;

    private readonly ClearView m_clear = new(followed);
    private float? m_heading;
    private float? m_height;
    private float m_reach;

    /// <summary>Degrees that it looks down more steeply than it would, because there is no room behind. Less than 0: up.</summary>
    private float m_lift;

    /// <summary>Metres from the camera to the thing, at its present size.</summary>
    public float Distance { get; set; } = 0.6f;

    /// <summary>How fast it comes behind a thing that turns, as a share of the way in a second.</summary>
    public float Turning { get; set; } = 4;

    /// <summary>How far it looks down, in degrees.</summary>
    public float Tilt { get; set; } = 20;

    public float FieldOfView => 50;

    public void StartAnew() => (m_heading, m_height, m_reach, m_lift) = (null, null, 0, 0);

    public Pose Find(Vector2 look, float delta)
    {
        Transform thing = followed.Transform;
        Turn(thing.Forward with { Y = 0 }, delta);
        float tilt = Math.Clamp(Tilt - look.Y, k_flattest, k_steepest);
        // The thing stands a little below the middle, so that one sees where it goes.
        Vector3 target = thing.Position with { Y = FindHeight(thing.Position.Y + Distance * 0.12f, delta) };
        // Small things are nearer to the floor than a camera can be.
        Vector3 seen = HomeRoom.KeepInside(World.Current, target);
        // Who turns the view has it there.
        if (look.Length() < k_turnedByHand)
            m_clear.Update(seen, new Vector2(m_heading!.Value, tilt), Distance, m_reach == 0 ? float.PositiveInfinity : delta);
        (look.X, tilt) = (look.X + m_clear.Way.X, MathF.Min(tilt + m_clear.Way.Y, k_steepest));
        (float lift, float reach) = FindRoom(seen, tilt, look.X);
        float soon = m_reach == 0 ? 1 : 1 - MathF.Exp(-k_evading * delta);
        m_lift = Scalar.Lerp(m_lift, lift, soon);
        Ray back = FindWayBack(seen, tilt + m_lift, look.X);
        // Quickly away from a wall, softly back.
        m_reach = Scalar.Lerp(m_reach, reach, reach < m_reach || m_reach == 0 ? soon : k_leaving * delta);
        Vector3 place = HomeRoom.KeepInside(World.Current, back.At(m_reach));
        return new Pose(place, Rotation.LookRotation(target - place));
    }

    /// <summary>
    /// Finds a tilt with room for the camera. Before a wall it would end up inside the thing: then it looks at that
    /// from above, or from below.
    /// </summary>
    private (float Lift, float Reach) FindRoom(Vector3 seen, float tilt, float turn)
    {
        (float Lift, float Reach) best = (0, FindReachAt(tilt));
        for (float way = k_tiltStep; best.Reach < Distance * k_leastReach && way < 2 * k_steepest; way += k_tiltStep)
            foreach (float lift in (ReadOnlySpan<float>)[way, -way])
                if (MathF.Abs(tilt + lift) <= k_steepest && FindReachAt(tilt + lift) is var reach && reach > best.Reach)
                    best = (lift, reach);
        return best;

        float FindReachAt(float tilt) => FindReach(FindWayBack(seen, tilt, turn), Distance);
    }

    private Ray FindWayBack(Vector3 seen, float tilt, float turn) =>
        new(seen, Rotation.FromEuler(tilt, m_heading!.Value + turn, 0).Rotate(-Vector3.UnitZ));

    /// <summary>How far a camera can be from what it looks at without leaving the room.</summary>
    public static float FindReach(in Ray back, float most)
    {
        float reach = World.Current.Physics.SphereCast(back, k_cameraRadius, most, out RayHit wall, Layers.k_room, triggers: false, s_hidesToys) ? wall.Distance : most;
        if (HomeRoom.HasWalls(World.Current) && HomeRoom.Bookcase.Grown(k_cameraRadius).Raycast(back, out float toBooks) && toBooks > 0)
            reach = MathF.Min(reach, toBooks);
        return reach < most ? MathF.Max(reach, k_nearestCamera) : most;
    }

    /// <summary>The camera's height, which follows the wanted one, but never so late that the thing leaves the picture, as when it is put elsewhere.</summary>
    private float FindHeight(float wanted, float delta)
    {
        float height = Scalar.Lerp(m_height ?? wanted, wanted, 1 - MathF.Exp(-k_rising * delta)), most = Distance * k_mostHeightOff;
        m_height = Math.Clamp(height, wanted - most, wanted + most);
        return m_height.Value;
    }

    private void Turn(Vector3 forward, float delta)
    {
        if (forward.Length() < k_leastForward && m_heading is not null)
            return;
        float wanted = MathF.Atan2(forward.X, forward.Z) * Scalar.k_radToDeg, heading = m_heading ?? wanted;
        float way = Scalar.TurnBetween(heading, wanted);
        m_heading = heading + Math.Clamp(way * (1 - MathF.Exp(-Turning * delta)), -k_fastestTurn * delta, k_fastestTurn * delta);
    }
}
