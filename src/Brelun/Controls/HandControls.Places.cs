namespace Brelun.Controls;

/// <summary>Where the hand is and where it points.</summary>
internal sealed partial class HandControls
{
    private const float k_glideTime = 0.15f;

    /// <summary>How far before what it points at a stretched hand stops.</summary>
    private const float k_nearThing = 0.12f;

    /// <summary>How much farther or nearer a notch of the wheel brings a held thing, as a part of its distance.</summary>
    private const float k_pushStep = 0.08f;

    /// <summary>Metres from the eyes between which the wheel moves a held thing.</summary>
    internal const float k_nearest = 0.15f, k_farthest = 6;

    /// <summary>Metres from the hand's middle to its back and to its palm.</summary>
    private const float k_halfHand = 0.05f;

    /// <summary>Metres up to which a hand reaches. Farther it goes only by the wheel.</summary>
    private const float k_armLength = 1.2f;

    /// <summary>Lowest place of the mouse that an aiming hand follows. Lower, it would leave the picture.</summary>
    private const float k_lowestSway = -0.35f;

    /// <summary>Part of the way from the eyes to what it points at that an aiming hand may go.</summary>
    private const float k_before = 0.75f;

    /// <summary>Nearest that the hand comes to the eyes, as a part of its usual distance.</summary>
    private const float k_closest = 0.3f;

    /// <summary>Height in the view, as far off as the hand, below which the hand is in the way.</summary>
    private const float k_low = -0.11f;

    /// <summary>Metres from the eyes to where the hand points when the mouse is on a button.</summary>
    private const float k_beyondButtons = 2.5f;

    private static readonly Vector3 s_side = new(0.175f, -0.18f, 0.55f);

    /// <summary>Where a hand is raised to, so that its menu is in the picture.</summary>
    private static readonly Vector3 s_raised = new(0.18f, -0.12f, 0.55f);

    private static readonly Vector2 s_sway = new(0.12f, 0.08f);

    /// <summary>Degrees by which a reaching hand is turned out of the line of sight: from the side it hides less of what it touches.</summary>
    private static readonly Vector3 s_reachingTurn = new(5, -40, 0);

    /// <summary>Distance of a reaching hand, straight ahead. 0 until it has chosen one.</summary>
    private float m_depth;

    /// <summary>How far an aiming hand is stretched out towards what it points at: wanted, and as far as there is room.</summary>
    private float m_stretch;
    private float m_stretched;

    /// <summary>How far the hand is from the eyes: 1 at its usual place, less when it is nearer.</summary>
    private float m_closeness = 1;

    /// <summary>Largest <see cref="m_closeness"/> at which the hand stays out of table and walls.</summary>
    private float m_room = 1;

    /// <summary>
    /// 1 for buttons. They are near: turned to them the hand would be large and show its palm. It stays at its place and points
    /// beyond them, which looks the same from the eyes.
    /// </summary>
    private float m_beyond;

    private Quaternion m_wrist = Quaternion.Identity;

    /// <summary>The point of the thing that was pressed.</summary>
    private Vector3 m_takenPoint;
    private SceneObject? m_takenPart;
    private Vector3 m_lastPartPlace;

    private bool m_showsMenu;
    private Pose m_glideStart;
    private float m_glideLeft;

    /// <summary>Takes the hand along with the head, with what hangs on it.</summary>
    internal void Follow(Pose before, Pose now)
    {
        m_dragging.Pause();
        Hand.Pose = now.ToWorld(before.ToLocal(Hand.Pose));
    }

    /// <summary>The depth after a turn of the wheel, which goes a long way far off and a short one near by.</summary>
    internal static float Push(float depth, float push) => Math.Clamp(depth * MathF.Exp(push * k_pushStep), k_nearest, k_farthest);

    /// <summary>The hand glides to another place: where its fingertip passes then, nothing is meant to be touched.</summary>
    internal bool IsGliding => m_glideLeft > 0;

    /// <summary>Begins to glide: the hand is at its new place a little later, however that place moves meanwhile.</summary>
    private void Glide() => (m_glideLeft, m_glideStart) = (k_glideTime, Hand.Pose);

    private void BeginTaking(in HandInput input)
    {
        (m_isTaking, m_waited) = (true, 0);
        (m_takenPart, m_takenPoint) = (input.Aim.Hit, input.Aim.Target);
        m_lastPartPlace = m_takenPart!.Transform.Position;
        if (m_stretch == 0)
            return;
        // Stretched out it would cover what it takes.
        m_stretch = 0;
        Glide();
    }

    /// <summary>Follows a thing that rolls or falls until the hand has it.</summary>
    private void FollowPart()
    {
        if (!m_takenPart.IsAlive())
            return;
        m_takenPoint += m_takenPart.Transform.Position - m_lastPartPlace;
        m_lastPartPlace = m_takenPart.Transform.Position;
    }

    private void Turn(in HandInput input)
    {
        if (m_isTaking)
            FollowPart();
        if (!IsReaching && input.HoldsThing)
        {
            m_dragging.Update(input, IsLettingGo);
            return;
        }
        m_dragging.End();
        if (input.Spread != Vector3.Zero && !input.HoldsThing)
            // Two hands go to whatever they are to take.
            m_depth = MathF.Min(DepthUnderMouse(input), k_armLength);
        else if (IsReaching)
            m_depth = Push(m_depth > 0 ? m_depth : MathF.Min(DepthUnderMouse(input), k_armLength), input.Push);
        else if (input.Push != 0)
            m_stretch = Math.Clamp(m_stretched + input.Push * k_pushStep, 0, k_farthest);
        if (input.WristTurn is { } wristTurn)
            m_wrist = wristTurn * m_wrist;
        else if (!IsReaching && !m_wrist.IsIdentity)
        {
            // It points at the mouse again.
            m_wrist = Quaternion.Identity;
            Glide();
        }
    }

    private static float DepthUnderMouse(in HandInput input) =>
        Vector3.Dot(input.Aim.Target - input.Head.Position, input.Head.Forward);

    private void Place(in HandInput input)
    {
        HandInput seen = input;
        if (m_isTaking || m_dragging.Point is not null)
            seen = input with { Aim = input.Aim.At(m_dragging.Point ?? m_takenPoint) };
        if (m_showsMenu != input.ShowsMenu)
        {
            m_showsMenu = input.ShowsMenu;
            Glide();
        }
        Pose goal = IsReaching ? PlaceToReach(seen) : PlaceToAim(seen);
        m_glideLeft = MathF.Max(m_glideLeft - input.Delta, 0);
        Hand.Pose = goal.LerpTo(m_glideStart, m_glideLeft / k_glideTime);
        Hand.Pointer = m_dragging.Point is null && (IsReaching || m_wrist.IsIdentity) ? FindPointer(seen) : null;
    }

    private Pose PlaceToReach(in HandInput input)
    {
        (Aim aim, Pose head) = (input.Aim, input.Head);
        Vector3 turn = s_reachingTurn with { Y = Hand.IsLeft ? -s_reachingTurn.Y : s_reachingTurn.Y };
        Quaternion rotation = Rotation.LookRotation(aim.Ray.Direction, head.Up) * Rotation.FromEuler(turn) * m_wrist;
        if (Hand.IsTouching)
            return new Pose(PlaceToTouch(input, rotation), rotation);
        return new Pose(aim.AtDepth(head, MathF.Min(m_depth, FindDepthOfTouch(input))) + m_wrist.Rotate(input.Spread) - rotation.Rotate(Hand.LocalLead), rotation);
    }

    /// <summary>Depth at which a reaching hand touches something: windows, tables and walls. It does not go through.</summary>
    private static float FindDepthOfTouch(in HandInput input)
    {
        if (input.Aim.IsOnWidget)
            return DepthUnderMouse(input);
        bool isStopped = input.World.Physics.SphereCast(input.Aim.Ray, k_halfHand, k_farthest, out RayHit hit, Layers.k_room, triggers: false);
        return isStopped ? hit.Distance * Vector3.Dot(input.Aim.Ray.Direction, input.Head.Forward) : k_farthest;
    }

    private float SeenCloseness => MathF.Min(float.Lerp(m_closeness, 1, m_beyond), m_room);

    private Pose PlaceToAim(in HandInput input)
    {
        (Aim aim, Pose head) = (input.Aim, input.Head);
        // Who looks from behind a toy points from there, and the hand rests where others expect it.
        bool isAway = GameCamera.IsAway;
        float closeness = isAway ? 1 : Math.Clamp(DepthUnderMouse(input) * k_before / s_side.Z, k_closest, 1);
        m_closeness = Scalar.MoveTowards(m_closeness, closeness, input.Delta / k_glideTime);
        bool isOnButton = aim.IsOnWidget && !m_isTaking && !input.HoldsThing;
        m_beyond = Scalar.MoveTowards(m_beyond, isOnButton ? 1 : 0, input.Delta / k_glideTime);
        Vector2 sway = new Vector2(aim.Mouse.X, MathF.Max(aim.Mouse.Y, k_lowestSway)) * s_sway;
        Vector3 side = input.ShowsMenu ? s_raised : s_side + new Vector3(Hand.IsLeft ? -sway.X : sway.X, sway.Y, 0);
        if (!input.ShowsMenu)
            side = new Vector3(isAway ? side.X : MathF.Max(side.X, FindWayAside(aim, head)), side.Y + s_side.Y * (Lowering - 1), side.Z);
        if (Hand.IsLeft)
            side.X = -side.X;
        m_room = Scalar.MoveTowards(m_room, FindRoom(input, side), input.Delta / k_glideTime);
        Vector3 place = head.ToWorld(side * SeenCloseness);
        m_stretched = MathF.Min(m_stretch, Vector3.Distance(place, aim.Target) - k_nearThing);
        place = place.MoveTowards(aim.Target, m_stretched);
        var target = Vector3.Lerp(aim.Target, aim.Ray.At(k_beyondButtons), m_beyond);
        return new Pose(place, Rotation.LookRotation(target - place, head.Up) * PointPastLead(Vector3.Distance(target, place)) * m_wrist);
    }

    private static float FindRoom(in HandInput input, Vector3 side)
    {
        float length = side.Length();
        var way = new Ray(input.Head.Position, input.Head.Rotation.Rotate(side / length));
        bool isStopped = input.World.Physics.SphereCast(way, k_halfHand, length, out RayHit hit, Layers.k_room, triggers: false);
        return isStopped ? MathF.Max(hit.Distance / length, k_closest) : 1;
    }

    /// <summary>Turn by which what is shown ahead of the real hand, and not straight ahead, points at the target.</summary>
    private Quaternion PointPastLead(float distance)
    {
        Vector3 lead = Hand.LocalLead;
        float aside = lead.X * lead.X + lead.Y * lead.Y;
        return lead == Vector3.Zero || aside >= distance * distance
            ? Quaternion.Identity
            : Rotation.LookRotation(lead with { Z = MathF.Sqrt(distance * distance - aside) }).Inverse();
    }

    /// <summary>How much lower the hand is in an upright picture, which shows more below: it is at the lower edge there, too.</summary>
    private static float Lowering => GameCamera.main.Upright;

    /// <summary>How far the hand goes aside for what lies in the lower part of the view, where it is itself: it would hide that.</summary>
    private float FindWayAside(in Aim aim, Pose head)
    {
        const float apart = 0.13f, height = 0.06f;
        Vector3 seen = head.Rotation.Inverse().Rotate(aim.Ray.Direction);
        seen *= s_side.Z / seen.Z;
        float x = Hand.IsLeft ? -seen.X : seen.X, below = Math.Clamp((k_low * Lowering - seen.Y) / height, 0, 1);
        return (x + apart) * below;
    }

    /// <summary>
    /// Where the hand's ray begins and points. What is under the mouse is hit at once, however the hand still turns.
    /// The eyes look over edges that the hand does not, and through gaps, and a reaching hand points elsewhere: then its
    /// ray begins in the line of sight.
    /// </summary>
    private Pose FindPointer(in HandInput input)
    {
        Aim aim = input.Aim;
        Pose hand = Hand.Seen;
        // On a window's plane, its ray would only graze it.
        var before = Vector3.Lerp(input.Head.Position, hand.Position, MathF.Min(m_closeness / SeenCloseness, 1));
        bool isFree = !IsReaching && aim.Hit.OrNull()?.GetAbove<I_HasGaps>() is null && !aim.IsHiddenFrom(before, input.World);
        Vector3 start = isFree ? before : aim.Ray.At(MathF.Min(s_side.Z, Vector3.Distance(aim.Ray.Origin, aim.Target) / 2));
        return hand.ToLocal(new Pose(start, Rotation.LookRotation(aim.Target - start, input.Head.Up)));
    }
}
