using Jitter2.Collision;
using Jitter2.Dynamics;
using Solid = Jitter2.Dynamics.RigidBody;

namespace Platform.Physics;

/// <summary>Which layers touch each other. The solver asks it from several threads, always between two changes.</summary>
internal sealed class LayerTable(Knots knots, Bypasses bypasses, FailedThings failed) : IBroadPhaseFilter
{
    private readonly int[] m_masks = new int[32];

    internal bool TouchesAny(int layer) => m_masks[layer] != 0;

    internal int TouchedBy(int layer) => m_masks[layer];

    internal bool Touch(int a, int b) => (m_masks[a] >> b & 1) != 0;

    internal void Set(int a, int b, bool collide)
    {
        m_masks[a] = collide ? m_masks[a] | 1 << b : m_masks[a] & ~(1 << b);
        m_masks[b] = collide ? m_masks[b] | 1 << a : m_masks[b] & ~(1 << a);
    }

    /// <summary>
    /// Whether one of two things moves by itself. The solver notes all such pairs that are near each other, which would take seconds for hundreds of fixed
    /// things in one place. Whoever begins to move by itself has to be looked at anew: see <see cref="RigidBody.FindPairs"/>.
    /// </summary>
    internal static bool CanMeet(IDynamicTreeProxy a, IDynamicTreeProxy b)
    {
        Solid first = BodyOf(a), second = BodyOf(b);
        return first != second && (first.MotionType == MotionType.Dynamic || second.MotionType == MotionType.Dynamic);
    }

    private static Solid BodyOf(IDynamicTreeProxy proxy) => proxy is SolidPart part ? part.RigidBody! : ((SolidMesh)proxy).Body;

    public bool Filter(IDynamicTreeProxy proxyA, IDynamicTreeProxy proxyB)
    {
        if (proxyA is SolidPart a)
            return proxyB is SolidPart b ? Meet(a, b) : Meet((SolidMesh)proxyB, a);
        return proxyB is SolidPart part && Meet((SolidMesh)proxyA, part);
    }

    private bool Meet(SolidPart a, SolidPart b) =>
        Touch(a.Layer, b.Layer) && HaveShifted(a.RigidBody!, b.RigidBody!) && !knots.Passes(a, b) && !bypasses.Passes(a, b) && !DeepBalls.Touch(a, b);

    /// <summary>Whether contacts between two bodies have to be looked for. Between others the solver keeps those that it has.</summary>
    private static bool HaveShifted(Solid a, Solid b) => HasShifted(a) || HasShifted(b);

    private static bool HasShifted(Solid solid) => solid.Tag is RigidBody body ? body.HasShifted : ((Collider)solid.Tag!).Footing.HasShifted;

    /// <summary>Has a mesh find its own contacts with a part, so the solver is told to look no further.</summary>
    private bool Meet(SolidMesh mesh, SolidPart part)
    {
        try
        {
            if (Touch(mesh.Layer, part.Layer) && HaveShifted(mesh.Body, part.RigidBody!))
                mesh.Touch(part);
        }
        catch (Exception e)
        {
            failed.Note(mesh.Collider, e);
        }
        return false;
    }
}
