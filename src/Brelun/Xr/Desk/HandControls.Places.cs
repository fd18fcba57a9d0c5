namespace Brelun.Xr;

/// <summary>Where the hand goes in each mode.</summary>
internal sealed partial class HandControls
{
    /// <summary>How far before a thing the hand stops: its voxel brush touches the surface from there.</summary>
    private const float k_holdingDistance = 0.12f;

    private const float k_pushStep = 0.05f;
    internal const float k_nearest = 0.15f;
    internal const float k_farthest = 6;

    /// <summary>Farther than this a hand goes only by the wheel.</summary>
    private const float k_armLength = 1.2f;

    /// <summary>Of the mouse. Lower, an aiming hand would leave the picture.</summary>
    private const float k_lowestSway = -0.35f;

    /// <summary>An aiming hand stays before what it points at: so much of the way from the eyes.</summary>
    private const float k_before = 0.75f;

    private static readonly Vector3 s_side = new(0.175f, -0.18f, 0.55f);
    private static readonly Vector2 s_sway = new(0.12f, 0.08f);

    /// <summary>Out of the line of sight: a hand that reaches from the side hides less of what it touches.</summary>
    private static readonly Vector3 s_reachingTurn = new(5, -40, 0);

    /// <summary>Of a reaching hand, straight ahead. 0 until it has chosen one.</summary>
    private float m_depth;

    /// <summary>How far an aiming hand is stretched out towards what it points at: wanted, and as far as there is room.</summary>
    private float m_stretch;
    private float m_stretched;

    /// <summary>1 at its usual place, less when it is nearer to the eyes.</summary>
    private float m_closeness = 1;

    private Quaternion m_wrist = Quaternion.Identity;

    /// <summary>The thing's point that was pressed.</summary>
    private Vector3 m_takenPoint;
    private SceneObject? m_takenPart;
    private Vector3 m_lastPartPlace;

    /// <summary>From where it was pointed at.</summary>
    private Vector3 m_takenFrom;

    private Pose m_glideStart;
    private float m_glideLeft;
    private float m_glideTime = 1;

    /// <summary>Goes along with the head.</summary>
    internal void Follow(Pose before, Pose now) => Hand.Pose = now.ToWorld(before.ToLocal(Hand.Pose));

    /// <summary>The hand is at its new place after so many seconds, however that place moves meanwhile.</summary>
    private void ChangeTo(Mode mode, float seconds)
    {
        m_mode = mode;
        m_glideTime = m_glideLeft = seconds;
        m_glideStart = Hand.Pose;
        m_restingFrames = 0;
    }

    private void BeginCarrying(in HandInput input)
    {
        (m_takenPart, m_takenPoint, m_waited) = (input.Aim.Hit, input.Aim.Target, 0);
        m_lastPartPlace = m_takenPart!.Transform.Position;
        m_takenFrom = Hand.Pose.ToWorld(Hand.Pointer).Position;
        ChangeTo(Mode.Carrying, k_carryTime);
    }

    private void BeginHolding(in HandInput input)
    {
        m_dragging.Begin(input, Hand.Pose, m_takenPoint);
        ChangeTo(Mode.Holding, k_carryTime);
    }

    /// <summary>The same turn of the wheel goes a long way far off and a short one near by.</summary>
    internal static float Push(float depth, float push) => Math.Clamp(depth * (1 + push * k_pushStep), k_nearest, k_farthest);

    /// <summary>What rolls or falls goes on while the hand comes.</summary>
    private void FollowPart()
    {
        if (!m_takenPart.IsAlive())
            return;
        m_takenPoint += m_takenPart.Transform.Position - m_lastPartPlace;
        m_lastPartPlace = m_takenPart.Transform.Position;
    }

    private void Turn(in HandInput input)
    {
        switch (m_mode)
        {
            case Mode.Holding:
                m_dragging.Update(input);
                if (input.WristTurn is { } turn)
                    m_dragging.Turn(turn);
                return;
            case Mode.Carrying:
                FollowPart();
                break;
            case Mode.Aiming when IsReaching:
                m_depth = Push(m_depth > 0 ? m_depth : MathF.Min(DepthUnderMouse(input), k_armLength), input.Push);
                break;
            default:
                if (input.Push != 0)
                    m_stretch = Math.Clamp(m_stretched + input.Push * k_pushStep, 0, k_farthest);
                break;
        }
        if (input.WristTurn is { } wristTurn)
            m_wrist = wristTurn * m_wrist;
        else if (!IsReaching && !m_wrist.IsIdentity)
        {
            // It points at the mouse again.
            m_wrist = Quaternion.Identity;
            ChangeTo(m_mode, k_glideTime);
        }
    }

    private static float DepthUnderMouse(in HandInput input) =>
        Vector3.Dot(input.Aim.Target - input.Head.Position, input.Head.Forward);

    private void Place(in HandInput input)
    {
        Pose goal = FindGoal(input);
        m_glideLeft = MathF.Max(m_glideLeft - input.Delta, 0);
        (Vector3 position, Quaternion turn) = goal.LerpTo(m_glideStart, m_glideLeft / m_glideTime);
        Hand.Pose = new Pose(position, m_mode switch
        {
            Mode.Aiming => turn,
            Mode.Carrying => Rotation.LookRotation(m_takenPoint - position, input.Head.Up),
            _ => goal.Rotation,
        });
        Hand.Pointer = m_mode == Mode.Aiming && (IsReaching || m_wrist.IsIdentity) ? FindPointer(input) : Pose.Identity;
    }

    private Pose FindGoal(in HandInput input)
    {
        switch (m_mode)
        {
            case Mode.Carrying:
                Vector3 way = (m_takenPoint - m_takenFrom).NormalisedOrZero();
                return new Pose(m_takenPoint - way * k_holdingDistance + input.Spread, Quaternion.Identity);
            case Mode.Holding:
                return m_dragging.FindHand(input);
            default:
                return IsReaching ? PlaceToReach(input) : PlaceToAim(input);
        }
    }

    private Pose PlaceToReach(in HandInput input)
    {
        (Aim aim, Pose head) = (input.Aim, input.Head);
        Vector3 turn = s_reachingTurn with { Y = Hand.IsLeft ? -s_reachingTurn.Y : s_reachingTurn.Y };
        // A finger touches a window and does not go through.
        float depth = aim.IsOnWidget ? MathF.Min(m_depth, DepthUnderMouse(input)) : m_depth;
        return new Pose(aim.AtDepth(head, depth) + input.Spread, Rotation.LookRotation(aim.Ray.Direction, head.Up) * Rotation.FromEuler(turn) * m_wrist);
    }

    private Pose PlaceToAim(in HandInput input)
    {
        (Aim aim, Pose head) = (input.Aim, input.Head);
        float closeness = Math.Clamp(DepthUnderMouse(input) * k_before / s_side.Z, 0.3f, 1);
        m_closeness = Scalar.MoveTowards(m_closeness, closeness, input.Delta / k_glideTime);
        Vector2 sway = new Vector2(aim.Mouse.X, MathF.Max(aim.Mouse.Y, k_lowestSway)) * s_sway;
        Vector3 side = s_side with { X = Hand.IsLeft ? -s_side.X : s_side.X } + new Vector3(sway, 0);
        Vector3 place = head.ToWorld(side * m_closeness);
        m_stretched = MathF.Min(m_stretch, Vector3.Distance(place, aim.Target) - k_holdingDistance);
        place = place.MoveTowards(aim.Target, m_stretched);
        return new Pose(place, Rotation.LookRotation(aim.Target - place, head.Up) * m_wrist);
    }

    /// <summary>
    /// What is under the mouse is hit at once, however the hand still turns. The eyes look over edges that the hand does
    /// not, and a reaching hand points elsewhere: then its ray begins in the line of sight.
    /// </summary>
    private Pose FindPointer(in HandInput input)
    {
        Aim aim = input.Aim;
        bool isFree = !IsReaching && !aim.IsHiddenFrom(Hand.Pose.Position, input.World);
        Vector3 start = isFree ? Hand.Pose.Position : aim.Ray.At(MathF.Min(s_side.Z, Vector3.Distance(aim.Ray.Origin, aim.Target) / 2));
        return Hand.Pose.ToLocal(new Pose(start, Rotation.LookRotation(aim.Target - start, input.Head.Up)));
    }
}
