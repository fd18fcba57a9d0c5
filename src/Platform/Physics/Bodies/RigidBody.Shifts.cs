using Jitter2.Dynamics;

namespace Platform.Physics;

/// <summary>
/// The solver spends most of its time on looking where things touch. Between two that lie still it keeps the contacts that it
/// has, so it needn't look again.
/// </summary>
public sealed partial class RigidBody
{
    /// <summary>Where it was when its contacts were looked for last.</summary>
    private (Vector3 Place, Quaternion Turn) m_touchedAt;
    private bool m_isAnother = true;

    /// <summary>It was shifted in this run of the solver, so its contacts are looked for, whatever the others do.</summary>
    internal bool HasShifted { get; private set; }

    /// <summary>Has its contacts looked for anew, after it was set somewhere or may touch others than before where it is.</summary>
    internal void LookAnew() => m_isAnother = true;

    /// <summary>Has the solver find out, in its next run, what is near enough to be watched: it does so for whatever becomes active.</summary>
    private void FindPairs()
    {
        if (!IsSolid)
            return;
        foreach (Footing footing in m_carried)
            foreach (SolidPart part in footing.Parts)
            {
                Space.Solver.DynamicTree.DeactivateProxy(part);
                Space.Solver.DynamicTree.ActivateProxy(part);
            }
    }

    private void NoteShift()
    {
        HasShifted = m_isAnother;
        if (IsSleeping && !m_isAnother)
            return;
        ref RigidBodyData data = ref m_solid!.Data;
        (Vector3 place, Quaternion turn) = (data.Position.ToMetres(), data.Orientation.Plain());
        HasShifted |= WayBetween(place, turn, m_touchedAt.Place, m_touchedAt.Turn) > k_hair;
        m_isAnother = false;
        if (HasShifted)
            m_touchedAt = (place, turn);
    }
}
