/*
 * Compares the overlaps found now with those of the previous call, and turns the difference into
 * begin, stay and end calls. Tell has Look fill m_now for each enabled listener, calls the
 * listeners, then swaps the two sets so that m_now becomes the next m_before. The lists only hold
 * working data and are refilled before use.
 */
namespace Platform.Physics;

/// <summary>
/// What is inside of what, looked up after each step for the few components that want to know. One of the two
/// colliders is a trigger, and one of them belongs to a body.
/// </summary>
internal sealed class TriggerTable(PhysicsSpace space)
{
    private readonly List<I_TriggerListener> m_listeners = [];
    private readonly List<Collider> m_own = [];
    private readonly List<Collider> m_found = [];
    private HashSet<Overlap> m_before = [];
    private HashSet<Overlap> m_now = [];

    internal void Tell()
    {
        m_listeners.Clear();
        space.World.FindAll(m_listeners);
        // Without listeners the old pairs must still be worked off, or they would stay in
        // m_before.
        if (m_listeners.Count + m_before.Count == 0)
            return;
        m_now.Clear();
        // A disabled listener adds no pairs, so those it had before end now.
        foreach (I_TriggerListener listener in m_listeners)
            if (((Component)listener).IsActiveAndEnabled)
                Look(listener);
        // A new pair gets its begin here and its stay in the next loop, within the same call.
        foreach (Overlap overlap in m_now)
            if (!m_before.Contains(overlap))
                Call(overlap, static o => o.Listener.OnTriggerBegin(o.Own, o.Other));
        foreach (Overlap overlap in m_now)
            Call(overlap, static o => o.Listener.OnTriggerStay(o.Own, o.Other));
        foreach (Overlap overlap in m_before)
            if (!m_now.Contains(overlap))
                Call(overlap, static o => o.Listener.OnTriggerEnd(o.Own, o.Other));
        (m_before, m_now) = (m_now, m_before);
    }

    private void Look(I_TriggerListener listener)
    {
        SceneObject sceneObject = ((Component)listener).SceneObject;
        m_own.Clear();
        if (sceneObject.Get<RigidBody>() is { } body)
            AddBelow(sceneObject, body);
        else
            sceneObject.GetAll(m_own);
        foreach (Collider own in m_own)
        {
            if (!own.IsActing)
                continue;
            m_found.Clear();
            space.OverlapCollider(own, m_found);
            // Two colliders without a body compare as equal here and are left out, as are two of
            // the same body.
            foreach (Collider other in m_found)
                if ((own.IsTrigger || other.IsTrigger) && own.Body != other.Body)
                    m_now.Add(new Overlap(listener, own, other));
        }
    }

    private void AddBelow(SceneObject sceneObject, RigidBody body)
    {
        sceneObject.GetAllBelow(m_own);
        // Objects further down can have bodies of their own, whose colliders don't count for this
        // one.
        m_own.RemoveAll(collider => collider.Body != body);
    }

    private static void Call(Overlap overlap, Action<Overlap> call)
    {
        // Asked before every call, since an earlier listener may have destroyed this one.
        if (!overlap.Listener.IsAlive())
            return;
        // An exception that got out would skip the swap in Tell, and the same begins would be told
        // again.
        try
        {
            call(overlap);
        }
        catch (Exception e)
        {
            Log.Error($"{overlap.Listener} failed in a trigger", e);
        }
    }

    /// <summary>
    /// Compared by value, which lets the sets recognise a pair from one call to the next.
    /// </summary>
    private readonly record struct Overlap(I_TriggerListener Listener, Collider Own, Collider Other);
}
