using System.Runtime.InteropServices;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Platform.Physics;

public sealed partial class RigidBody
{
    /// <summary>The solver can't tell anything lighter from nothing.</summary>
    private const float k_leastMass = 1e-6f;
    private const float k_mostMass = 1e9f;

    private readonly List<Footing> m_carried = [];
    private Vector3 m_center;
    private Vector3? m_ownCenter;
    private Vector3? m_ownTensor;
    private Vector3 m_tensor = Vector3.One;

    /// <summary>Radius about the centre of mass, and the least thickness of any part: they tell when it moves fast.</summary>
    private float m_reach;
    private float m_thickness;

    public float Mass
    {
        get;
        set
        {
            if (!this.Accepts(value))
                return;
            field = Math.Clamp(value, k_leastMass, k_mostMass);
            RefreshMass();
        }
    } = 1;

    /// <summary>Centre of mass in the object's axes, in metres; the scale does not count. Moving it leaves the object where it is.</summary>
    public Vector3 CenterOfMass
    {
        get
        {
            Space.SettleColliders();
            return m_center;
        }
        set
        {
            if (!this.AcceptsPlace(value))
                return;
            m_ownCenter = value;
            RefreshMass();
        }
    }

    public Vector3 WorldCenterOfMass => m_position + m_rotation.Rotate(CenterOfMass);

    /// <summary>Puts the centre of mass back to the middle of the colliders' volume.</summary>
    public void ResetCenterOfMass()
    {
        m_ownCenter = null;
        RefreshMass();
    }

    /// <summary>
    /// Diagonal, in the object's axes. It follows mass and colliders until it is set; from then on it stays.
    /// </summary>
    public Vector3 InertiaTensor
    {
        get
        {
            Space.SettleColliders();
            return m_ownTensor ?? m_tensor;
        }
        set
        {
            if (!this.Accepts(value))
                return;
            m_ownTensor = Vector3.Clamp(value, new Vector3(1e-12f), new Vector3(1e12f));
            RefreshMass();
        }
    }

    public void ResetInertiaTensor()
    {
        m_ownTensor = null;
        RefreshMass();
    }

    /// <summary>The solid colliders that belong to it.</summary>
    internal ReadOnlySpan<Footing> Carried => CollectionsMarshal.AsSpan(m_carried);

    /// <summary>The centre that the solver works with at this moment.</summary>
    internal Vector3 CenterNow => m_center;

    internal Collider? FindCarried(ulong shapeId)
    {
        foreach (Footing footing in m_carried)
            if (Array.Exists(footing.Parts, part => part.ShapeId == shapeId) || footing.Mesh?.Owns(shapeId) == true)
                return footing.Collider;
        return null;
    }

    internal void Carry(Footing footing)
    {
        m_carried.Add(footing);
        LookAnew();
        if (footing.Parts is [])
            return;
        foreach (SolidPart part in footing.Parts)
            part.Shift(m_center);
        if (IsSolid)
            Show(footing, isSolid: true);
        Space.NoteChanged(this);
    }

    internal void Drop(Footing footing)
    {
        m_carried.Remove(footing);
        if (footing.Parts is [])
            return;
        if (IsSolid)
            Show(footing, isSolid: false);
        Space.NoteChanged(this);
    }

    /// <summary>Works out centre, tensor and size anew from the parts as they are now.</summary>
    internal void RefreshMass()
    {
        if (m_solid is null)
            return;
        Vector3 center = Measure(out JSymmetricMatrix tensor);
        MoveCenter(m_ownCenter ?? center);
        m_solid.SetMassInertia(Inverse(tensor), 1 / Mass, setAsInverse: true);
        NoteLoads();
    }

    private JSymmetricMatrix Inverse(in JSymmetricMatrix tensor)
    {
        if (m_ownTensor is null && JSymmetricMatrix.Inverse(tensor, out JSymmetricMatrix inverse))
            return inverse;
        // For parts too thin or too far apart to reckon with, a ball of the same reach stands in.
        float reach = MathF.Max(m_reach, Collider.k_thinnest);
        Vector3 diagonal = m_ownTensor ?? new Vector3(0.4f * Mass * reach * reach);
        return JSymmetricMatrix.CreateScale((Vector3.One / (diagonal * (Units.k_perMetre * Units.k_perMetre))).ToJitter());
    }

    /// <summary>The centre that the parts give, and their tensor about the centre that counts.</summary>
    private Vector3 Measure(out JSymmetricMatrix tensor)
    {
        float volume = 0;
        JVector moment = default;
        JSymmetricMatrix atOrigin = default;
        m_reach = 0;
        m_thickness = float.PositiveInfinity;
        foreach (Footing footing in m_carried)
            foreach (SolidPart part in footing.Parts)
            {
                part.Measure(out JSymmetricMatrix inertia, out JVector middle, out float size);
                volume += size;
                moment += middle * size;
                atOrigin = JSymmetricMatrix.Add(atOrigin, inertia);
                m_thickness = MathF.Min(m_thickness, part.Thickness);
            }
        Vector3 center = volume > 0 ? (moment * (1 / volume)).ToMetres() : Vector3.Zero;
        Vector3 about = m_ownCenter ?? center;
        foreach (Footing footing in m_carried)
            foreach (SolidPart part in footing.Parts)
                m_reach = MathF.Max(m_reach, part.ReachFrom(about));
        if (volume <= 0)
        {
            m_tensor = Vector3.One;
            tensor = JSymmetricMatrix.CreateScale(new JVector(Units.k_perMetre * Units.k_perMetre));
            return center;
        }
        // Parallel axes: from the origin to the parts' own centre, and out again to where the body turns.
        JSymmetricMatrix own = JSymmetricMatrix.Subtract(atOrigin, PointMass(center, volume));
        tensor = JSymmetricMatrix.Multiply(JSymmetricMatrix.Add(own, PointMass(about - center, volume)), Mass / volume);
        m_tensor = new Vector3(tensor.M11, tensor.M22, tensor.M33) / (Units.k_perMetre * Units.k_perMetre);
        return center;
    }

    private static JSymmetricMatrix PointMass(Vector3 place, float mass)
    {
        Vector3 p = place * Units.k_perMetre;
        return new JSymmetricMatrix(
            mass * (p.Y * p.Y + p.Z * p.Z), -mass * p.X * p.Y, -mass * p.X * p.Z,
            mass * (p.X * p.X + p.Z * p.Z), -mass * p.Y * p.Z,
            mass * (p.X * p.X + p.Y * p.Y));
    }

    private void MoveCenter(Vector3 center)
    {
        if (center == m_center)
            return;
        Vector3 shift = m_rotation.Rotate(center - m_center);
        m_center = center;
        foreach (Footing footing in m_carried)
            foreach (SolidPart part in footing.Parts)
                part.Shift(center);
        if (!m_isKinematic && !IsSleeping)
            m_solid!.Velocity = Limit(m_solid.Velocity + Vector3.Cross(AngularVelocity, shift).ToUnits());
        PlaceSolid();
    }
}
