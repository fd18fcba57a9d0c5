using System.Runtime.CompilerServices;

namespace Platform.Physics;

/// <summary>
/// A sprung wheel of the rigid body above it. It hangs down along its object's y axis from where it is pressed in
/// fully, rolls along z, and carries the body on whatever solid is below. All lengths follow the world scale.
/// </summary>
public sealed partial class WheelCollider : Component
{
    public Vector3 Center
    {
        get;
        set
        {
            field = value;
            m_body?.Unseat();
        }
    }

    public float Radius { get; set => Take(ref field, value, least: 1e-4f); } = 0.5f;
    public float Mass { get; set => Take(ref field, value, least: 1e-4f); } = 20;

    /// <summary>How far it can hang down.</summary>
    public float SuspensionDistance { get; set => Take(ref field, value, least: 0); } = 0.3f;

    public float Spring { get; set => Take(ref field, value, least: 0); } = 35000;
    public float Damper { get; set => Take(ref field, value, least: 0); } = 4500;

    /// <summary>Share of that way by which the body's weight presses it in: 0 hangs, 1 is pressed in fully.</summary>
    public float TargetPosition { get; set => Take(ref field, value); } = 0.5f;

    /// <summary>How far above the ground the tyre's forces act. Near the centre of mass the body doesn't lean.</summary>
    public float ForceApplicationPointDistance { get; set => Take(ref field, value); }

    public WheelFriction ForwardFriction { get; set; } = WheelFriction.Forward;
    public WheelFriction SidewaysFriction { get; set; } = WheelFriction.Sideways;

    /// <summary>Newton metres that turn the wheel.</summary>
    public float MotorTorque { get; set => Take(ref field, value); }

    public float BrakeTorque { get; set => Take(ref field, value); }

    /// <summary>Degrees about its y axis, on top of the object's own turn.</summary>
    public float SteerAngle { get; set => Take(ref field, value); }

    public bool IsGrounded { get; private set; }

    /// <summary>What it stands on.</summary>
    public Collider? Ground { get; private set; }

    public float Rpm => m_spin * 60 / MathF.Tau;

    /// <summary>The part of the body's mass that it carries, from where the wheels sit.</summary>
    public float SprungMass
    {
        get
        {
            m_body?.SeatWheels();
            return Load;
        }
    }

    /// <summary>The mass that it carries as the body has shared it out last: it doesn't change through a step.</summary>
    internal float Load { get; set; }

    /// <summary>World box of the wheel where it hangs now.</summary>
    public Bounds WorldBounds
    {
        get
        {
            GetWorldPose(out Vector3 position, out _);
            return new Bounds(position, new Vector3(WorldRadius));
        }
    }

    private float WorldRadius => MathF.Abs(Radius) * Vector3.Abs(Transform.WorldScale).LargestComponent();

    public void GetWorldPose(out Vector3 position, out Quaternion rotation) =>
        (position, rotation) = (Transform.ToWorldPoint(Middle), Transform.Rotation * Turned);

    /// <summary>Finds the pose for the wheel that is seen, whose object has the same parent.</summary>
    public void GetLocalPose(out Vector3 position, out Quaternion rotation)
    {
        Quaternion turn = Transform.LocalRotation;
        (position, rotation) = (Transform.LocalPosition + turn.Rotate(Middle * Transform.LocalScale), turn * Turned);
    }

    private Vector3 Middle => Center - Vector3.UnitY * (m_hang * SuspensionDistance);

    private Quaternion Turned => Rotation.FromEuler(0, SteerAngle, 0) * Rotation.AngleAxis(m_roll * Scalar.k_radToDeg, Vector3.UnitX);

    protected override void OnEnabled()
    {
        m_body = SceneObject.GetAbove<RigidBody>();
        m_body?.Mount(this);
        m_hang = 1;
    }

    protected override void OnDisabled()
    {
        m_body?.Unmount(this);
        m_body = null;
        (IsGrounded, Ground, m_spin, Load) = (false, null, 0, 0);
    }

    internal void Halt() => m_spin = 0;

    protected override void CloneFrom(Component source, CloneMap copies)
    {
        base.CloneFrom(source, copies);
        var original = (WheelCollider)source;
        (Center, Radius, Mass) = (original.Center, original.Radius, original.Mass);
        (SuspensionDistance, Spring, Damper, TargetPosition) = (original.SuspensionDistance, original.Spring, original.Damper, original.TargetPosition);
        (ForceApplicationPointDistance, ForwardFriction, SidewaysFriction) =
            (original.ForceApplicationPointDistance, original.ForwardFriction, original.SidewaysFriction);
    }

    /// <summary>Takes over a setting if it is sound. A new one wakes a parked car.</summary>
    private void Take(ref float field, float value, float least = float.MinValue, [CallerMemberName] string what = "")
    {
        if (field == value || !this.Accepts(value, what))
            return;
        field = MathF.Max(value, least);
        m_body?.Unseat();
        m_body?.WakeUp();
    }
}
