using Platform.Xr;

namespace Brelun.Controls;

/// <summary>Lets the user walk and look around.</summary>
internal sealed class HeadControls
{
    private const float k_walkingSpeed = 1.4f;
    private const float k_runningSpeed = 3.6f;
    private const float k_liftSpeed = 0.7f;

    /// <summary>How fast a step begins and ends: within a tenth of a second.</summary>
    private const float k_acceleration = 16;

    /// <summary>Degrees that the view turns while the mouse goes as far as the window is high.</summary>
    private const float k_lookingTurn = 110;

    /// <summary>Degrees a second that the view turns by keys.</summary>
    private const float k_turnSpeed = 100;

    private const float k_lowestHead = 0.3f;
    private const float k_highestHead = 2.6f;

    /// <summary>Metres kept before a wall: windows open before the eyes, and whoever walks leaves room for them.</summary>
    private const float k_roomForWindows = 0.7f;

    private Vector2 m_angles;
    private Vector3 m_velocity;
    private Pose m_head;

    internal static void Recentre(SimulatedRig rig) => rig.Head = rig.Place;

    /// <param name="turn">Of the mouse that looks around, in heights of the picture.</param>
    /// <param name="sticks">Of a game controller.</param>
    internal void Update(SimulatedRig rig, Vector2? turn, DeskTable keys, (Vector2 Walk, Vector2 Look) sticks, float delta)
    {
        // Somebody else has moved the person.
        if (rig.Head != m_head)
        {
            Vector3 angles = rig.Head.Rotation.ToEuler();
            m_angles = new Vector2(angles.Y, angles.X > 180 ? angles.X - 360 : angles.X);
        }
        if (turn is { } way)
            Look(way);
        m_angles += new Vector2(sticks.Look.X, -sticks.Look.Y) * k_turnSpeed * delta;
        m_angles.Y = Math.Clamp(m_angles.Y, -85, 85);
        m_angles.X += keys.Turn.Axis * k_turnSpeed * delta;
        m_velocity = m_velocity.MoveTowards(FindVelocity(keys, sticks.Walk), k_acceleration * delta);
        Vector3 position = rig.Head.Position + m_velocity * delta;
        if (m_velocity.Y != 0)
            position.Y = Math.Clamp(position.Y, k_lowestHead, k_highestHead);
        if (HomeRoom.HasWalls(World.Current))
            position = KeepFromWalls(rig.Head.Position, position);
        rig.Head = m_head = new Pose(position, Rotation.FromEuler(m_angles.Y, m_angles.X, 0));
    }

    /// <summary>Keeps a walking user away from walls. Who came nearer by other means isn't pushed away.</summary>
    private static Vector3 KeepFromWalls(Vector3 from, Vector3 to)
    {
        const float touching = 0.001f;
        bool hasRoom = Vector3.Distance(HomeRoom.FindRoomForHead(from, k_roomForWindows), from) < touching;
        return HomeRoom.FindRoomForHead(to, hasRoom ? k_roomForWindows : HomeRoom.k_aroundHead);
    }

    private void Look(Vector2 way)
    {
        if (AutoFollowCamera.Instance.OrNull() is { IsAway: true } away)
            away.Look(way);
        else
            m_angles += new Vector2(way.X, -way.Y) * k_lookingTurn;
    }

    private Vector3 FindVelocity(DeskTable keys, Vector2 stick)
    {
        Vector2 way = keys.Walk.Direction.NormalisedOrZero() + stick;
        float speed = keys.Run.IsHeld ? k_runningSpeed : k_walkingSpeed;
        Vector3 walk = Rotation.FromEuler(0, m_angles.X, 0).Rotate(new Vector3(way.X, 0, way.Y)) * speed;
        return walk with { Y = -keys.Rise.Axis * k_liftSpeed };
    }
}
