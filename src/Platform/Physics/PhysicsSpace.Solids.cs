using Solid = Jitter2.Dynamics.RigidBody;

namespace Platform.Physics;

/// <summary>Keeps the solver's bodies and shapes in line with the scene's bodies and colliders.</summary>
public sealed partial class PhysicsSpace
{
    private readonly List<RigidBody> m_bodies = [];
    private readonly List<Collider> m_unsettled = [];
    private readonly List<RigidBody> m_changedBodies = [];
    private readonly List<Collider> m_below = [];

    internal Jitter2.World Solver { get; } = new();
    internal LayerTable Layers { get; }
    internal List<RigidBody> Bodies => m_bodies;
    internal Crowd Crowd { get; }
    internal Knots Knots { get; }
    internal Bypasses Bypasses { get; }
    internal FailedThings Failed { get; }
    internal ContactTable Contacts { get; }
    internal TriggerTable Triggers { get; }

    /// <summary>Another number after bodies came or went.</summary>
    public int BodyStamp { get; private set; }

    internal Solid Add(RigidBody body)
    {
        BodyStamp++;
        m_bodies.Add(body);
        NoteRecast(body);
        Solid solid = Solver.CreateRigidBody();
        Contacts.Watch(solid);
        SetSleep(solid);
        NoteChanged(body);
        return solid;
    }

    private void SetSleep(Solid solid)
    {
        solid.DeactivationThreshold = (0.3f, MathF.Sqrt(2 * SleepThreshold) * Units.k_perMetre);
        solid.DeactivationTime = TimeSpan.FromSeconds(0.5);
    }

    internal void Remove(RigidBody body)
    {
        BodyStamp++;
        m_bodies.Remove(body);
        Crowd.Forget(body);
        Knots.Forget(body);
        Bypasses.Forget(body);
        while (body.Carried.Length > 0)
            body.Carried[^1].Lift();
        m_changedBodies.Remove(body);
        NoteRecast(body);
        Solver.Remove(body.Solid!);
    }

    /// <summary>A body became kinematic or ceased to be: all colliders below it may stand on something else now.</summary>
    internal void NoteRecast(RigidBody body)
    {
        Contacts.NoteRecast(body);
        body.LookAnew();
        m_below.Clear();
        body.SceneObject.GetAllBelow(m_below);
        foreach (Collider collider in m_below)
            NoteUnsettled(collider);
    }

    /// <summary>Notes that its mass has to be worked out anew.</summary>
    internal void NoteChanged(RigidBody body)
    {
        if (!m_changedBodies.Contains(body))
            m_changedBodies.Add(body);
    }

    /// <summary>Puts every collider that changed to its place in the solver.</summary>
    internal void SettleColliders()
    {
        if (m_unsettled.Count + m_changedBodies.Count == 0)
            return;
        foreach (Collider collider in m_unsettled)
        {
            collider.Footing.IsQueued = false;
            try
            {
                collider.Footing.Settle();
            }
            catch (Exception e)
            {
                Failed.Note(collider, e);
            }
        }
        m_unsettled.Clear();
        foreach (RigidBody body in m_changedBodies)
            body.RefreshMass();
        m_changedBodies.Clear();
    }

    private void NoteUnsettled(Collider collider)
    {
        if (collider.Footing.IsQueued)
            return;
        collider.Footing.IsQueued = true;
        m_unsettled.Add(collider);
    }
}
