using Jitter2.LinearMath;

namespace Platform.Physics;

public sealed partial class RigidBody
{
    /// <summary>
    /// Metres that nobody sees a body move, and the shortest arm at which its turns count. In a heap most things stir less than that in a step, and are shown
    /// once they have come so far.
    /// </summary>
    private const float k_hair = 1e-5f, k_arm = 0.1f;

    /// <summary>Metres: whoever comes farther in a step is shown between two steps, or one would see it jump.</summary>
    private const float k_jerk = 1e-4f;

    /// <summary>Metres a second: what is faster than the first flies, what is slower than the second has landed.</summary>
    private const float k_flying = 0.2f, k_settled = 0.05f;

    /// <summary>Radians a second that a hand turns though it means to keep still.</summary>
    private const float k_tremble = 0.25f;

    private Vector3 m_position;
    private Quaternion m_rotation = Quaternion.Identity;
    private Vector3 m_positionBefore;
    private Quaternion m_rotationBefore = Quaternion.Identity;

    /// <summary>The transform's stamp when the body last wrote to it or read it.</summary>
    private uint m_stamp;
    private bool m_isBlended;

    /// <summary>Whether it was placed in this step by <see cref="MovePosition"/>, and has moved so far that one sees it.</summary>
    private bool m_isPlaced, m_hasMoved;

    /// <summary>It goes so fast that something may slide on it, now or in the step before.</summary>
    private bool m_slides, m_stirsContacts;

    /// <summary>It flew, so the solver keeps larger boxes around it, and it has landed since: see <see cref="FitBoxes"/>.</summary>
    private bool m_hasLooseBoxes, m_settles;

    /// <summary>Velocities that it has again once the space is no longer held.</summary>
    private (JVector Velocity, JVector Spin) m_held;
    private (JVector Place, JQuaternion Turn) m_heldPose;

    private Vector3? m_moveTo;
    private Quaternion? m_turnTo;

    /// <summary>Whether the transform still has what was written here: nobody else has changed it since.</summary>
    private bool IsTransformOurs => Transform.Stamp == m_stamp;

    /// <summary>Where the body truly is, also while the transform shows it a little behind.</summary>
    public Vector3 Position => IsWhereShown ? Transform.Position : m_position;

    public Quaternion Rotation => IsWhereShown ? Transform.Rotation : m_rotation;

    /// <summary>Its transform says where it is, also once somebody has put the object elsewhere: the body goes there before it does anything else.</summary>
    private bool IsWhereShown => m_solid is null || !IsTransformOurs;

    /// <summary>
    /// Goes there in the next physics step. A kinematic body takes the velocity that this needs and pushes what is in
    /// its way; any other is set there and keeps its velocity.
    /// </summary>
    public void MovePosition(Vector3 position)
    {
        if (this.AcceptsPlace(position))
            m_moveTo = position;
    }

    public void MoveRotation(Quaternion rotation)
    {
        if (rotation.IsFinite() || this.Refuses(nameof(MoveRotation)))
            m_turnTo = rotation.Sane();
    }

    /// <summary>Puts a body there at once and lets it sleep, also where it leans on something or is pushed.</summary>
    public void LieDown(Vector3 position, Quaternion rotation)
    {
        if (!this.AcceptsPlace(position))
            return;
        Transform.SetPose(position, rotation);
        if (m_solid is null)
            return;
        TakePose();
        // Who leaned on it where it was mustn't fall asleep with it.
        DropContacts();
        Sleep();
    }

    /// <summary>
    /// Where a place in an object below is in this one, in world size. Worked out from the local poses between them, so it
    /// stays the same to the last digit while the two move together.
    /// </summary>
    internal (Vector3 Place, Quaternion Turn) PlaceOf(Transform part, Vector3 place)
    {
        Quaternion turn = Quaternion.Identity;
        for (Transform t = part; t != Transform; t = t.Parent!)
        {
            place = t.LocalPosition + t.LocalRotation.Rotate(place * t.LocalScale);
            turn = t.LocalRotation * turn;
        }
        return (place * Transform.WorldScale, turn);
    }

    internal bool IsBelowAnother => SceneObject.Parent?.GetAbove<RigidBody>() is not null;

    /// <summary>Shows the true pose before the hooks of a step, unless somebody wrote to the transform.</summary>
    internal void ShowTruePose(List<Collider>? moved = null)
    {
        if (!m_isBlended)
            return;
        m_isBlended = false;
        if (IsTransformOurs)
            Show(m_position, m_rotation, moved);
    }

    internal void BeginStep(float time, int parts)
    {
        if (!IsTransformOurs)
            FollowTransform();
        (m_positionBefore, m_rotationBefore) = (m_position, m_rotation);
        if (IsStillLed())
            (m_moveTo, m_turnTo) = (null, null);
        else if (m_isKinematic)
            AimAtTarget(time);
        else if (m_moveTo is not null || m_turnTo is not null)
            SetPose(m_moveTo ?? m_position, m_turnTo ?? m_rotation);
        m_moveTo = null;
        m_turnTo = null;
        if (Space.IsHeld)
            Hold();
        else
            ApplyImpulses(time, parts);
    }

    private void Hold()
    {
        m_held = IsSleeping ? default : (m_solid!.Velocity, m_solid.AngularVelocity);
        m_heldPose = (m_solid!.Position, m_solid.Orientation);
        // It must not fall asleep in the air.
        if (!IsSleeping && !m_isKinematic)
            m_solid!.SetActivationState(true);
    }

    /// <summary>Takes over where the solver has brought it. Answers whether one sees that on the body or on its wheels.</summary>
    internal bool EndStep()
    {
        ref Jitter2.Dynamics.RigidBodyData data = ref m_solid!.Data;
        if (Space.IsHeld && !m_isKinematic)
            // What stands in each other would push already.
            (data.Velocity, data.AngularVelocity, data.Position, data.Orientation) = (m_held.Velocity, m_held.Spin, m_heldPose.Place, m_heldPose.Turn);
        Quaternion rotation = data.Orientation.Plain();
        Vector3 position = data.Position.ToMetres() - rotation.Rotate(m_center);
        m_isWoken = false;
        DropForces();
        m_hasMoved = m_isPlaced || WayBetween(position, rotation, m_position, m_rotation) > (m_isKinematic ? 0 : k_hair);
        m_isPlaced = false;
        float speed = data.Velocity.Length() / Units.k_perMetre;
        m_hasLooseBoxes |= speed > k_flying;
        m_settles = m_hasLooseBoxes && speed < k_settled;
        bool slid = m_slides;
        m_slides = speed + data.AngularVelocity.Length() * m_reach > Surfaces.k_slideSpeed / 2;
        m_stirsContacts = slid || m_slides;
        if (m_hasMoved)
            (m_position, m_rotation) = (position, rotation);
        return HaveWheelsMoved() || m_hasMoved;
    }

    /// <summary>
    /// Has the solver keep larger boxes around what flies, but not around what has landed: in a heap everything would be looked at as if it touched half of the
    /// others.
    /// </summary>
    internal void FitBoxes()
    {
        if (!m_settles || !IsSolid)
            return;
        (m_settles, m_hasLooseBoxes) = (false, false);
        FindPairs();
    }

    internal void ShowPose(List<Collider> moved)
    {
        if (m_hasMoved)
            Show(m_position, m_rotation, moved);
    }

    /// <summary>How far a body has come between two poses: at least as far as any of its points.</summary>
    private float WayBetween(Vector3 place, Quaternion turn, Vector3 placeBefore, Quaternion turnBefore) =>
        Vector3.Distance(place, placeBefore) + 2 * (turn - turnBefore).Length() * MathF.Max(m_reach, k_arm);

    /// <summary>The pose between the last two steps.</summary>
    internal void ShowBetween(float fraction, List<Collider>? moved)
    {
        if (!IsInterpolated || !IsTransformOurs)
            return;
        if (!m_isBlended && WayBetween(m_position, m_rotation, m_positionBefore, m_rotationBefore) < k_jerk)
            return;
        m_isBlended = true;
        Show(Vector3.Lerp(m_positionBefore, m_position, fraction), m_rotationBefore.LerpTo(m_rotation, fraction), moved);
    }

    /// <summary>Shows it once more if another body above it moved it along after it had been shown.</summary>
    internal void ShowAgainIfMoved()
    {
        if (!IsTransformOurs)
            Show(m_position, m_rotation);
    }

    private void Show(Vector3 position, Quaternion rotation, List<Collider>? moved = null)
    {
        Transform.SetPose(position, rotation, moved);
        m_stamp = Transform.Stamp;
        // Read now, so that the next change to any of them is noticed.
        foreach (Footing footing in Carried)
            _ = footing.Collider.Transform.Stamp;
    }

    private void TakePose()
    {
        (m_position, m_rotation) = (Transform.Position, Transform.Rotation);
        (m_positionBefore, m_rotationBefore) = (m_position, m_rotation);
        m_stamp = Transform.Stamp;
        m_isBlended = false;
        PlaceSolid();
        Space.Crowd.Note(this);
    }

    private void FollowTransform()
    {
        Vector3 position = Transform.Position;
        Quaternion rotation = Transform.Rotation;
        if (!this.AcceptsPlace(position, "pose"))
        {
            Show(m_position, m_rotation);
            return;
        }
        // Every real change costs the solver its contacts, so rounding must not count as one.
        bool isSamePlace = Vector3.DistanceSquared(position, m_position) <= 1e-10f, isSameTurn = MathF.Abs(Quaternion.Dot(rotation, m_rotation)) >= 1 - 1e-7f;
        if (!isSamePlace || !isSameTurn)
            TakePose();
        m_stamp = Transform.Stamp;
    }

    private void SetPose(Vector3 position, Quaternion rotation)
    {
        if (position == m_position && rotation == m_rotation)
            return;
        (m_position, m_rotation, m_isPlaced) = (position, rotation, true);
        PlaceSolid();
    }

    private void PlaceSolid()
    {
        LookAnew();
        m_solid!.Orientation = m_rotation.ToJitter();
        m_solid.Position = (m_position + m_rotation.Rotate(m_center)).ToUnits();
    }

    /// <summary>Metres below everything. Farther down it would only get faster, and cost all the more.</summary>
    private const float k_bottom = -500;

    /// <summary>It has fallen out of the world, or the solver no longer knows where it is.</summary>
    internal bool IsLost => !m_solid!.Data.Position.ToMetres().IsInReach() || !m_solid.Data.Orientation.Plain().IsFinite() || HasFallenOut;

    private bool HasFallenOut => !m_isKinematic && m_position.Y > k_bottom && m_solid!.Data.Position.Y < k_bottom * Units.k_perMetre;

    /// <summary>Keeps the body in the world: whatever falls for ever comes to rest at its end, and what the solver has lost comes back.</summary>
    internal void StayInWorld()
    {
        if (!IsLost)
            return;
        Vector3 center = m_solid!.Data.Position.ToMetres();
        (m_solid.Velocity, m_solid.AngularVelocity) = (default, default);
        PlaceSolid();
        if (center.IsFinite())
            Sleep();
    }

    private void AimAtTarget(float time)
    {
        Vector3 position = m_moveTo ?? m_position;
        Quaternion rotation = m_turnTo ?? m_rotation;
        Vector3 way = position + rotation.Rotate(m_center) - m_position - m_rotation.Rotate(m_center);
        Vector3 turn = TurnBetween(m_rotation, rotation);
        // It never arrives to the last digit.
        if (way.Length() + turn.Length() * MathF.Max(m_reach, k_arm) < k_hair)
            (way, turn) = (default, default);
        m_track.Add(time, way, turn);
        // Turned rather than moved: its outside goes farther than its middle.
        float spinNow = m_track.AngularVelocity.Length();
        if (IsInHand && spinNow > k_tremble && spinNow * m_reach > m_track.Velocity.Length())
            Space.Bypasses.Note(this);
        JVector velocity = (way / time).ToUnits(), spin = (turn / time).ToJitter();
        // Writing wakes it and all it touches.
        if (velocity != m_solid!.Velocity)
            m_solid.Velocity = velocity;
        if (spin != m_solid.AngularVelocity)
            m_solid.AngularVelocity = spin;
    }

    /// <summary>The turn from one rotation to another, as its axis times radians.</summary>
    private static Vector3 TurnBetween(Quaternion from, Quaternion to)
    {
        Quaternion turn = to * from.Inverse();
        if (turn.W < 0)
            turn = -turn;
        var axis = new Vector3(turn.X, turn.Y, turn.Z);
        float sine = axis.Length();
        return sine < 1e-7f ? axis * 2 : axis * (2 * MathF.Atan2(sine, turn.W) / sine);
    }
}
