using System.Collections.Concurrent;
using Jitter2.LinearMath;

namespace Platform.Physics;

/// <summary>
/// What made a step fail, as a mesh of numbers that nobody thought of may. It is taken out, so that everything else goes on.
/// </summary>
internal sealed class FailedThings(PhysicsSpace space)
{
    private readonly ConcurrentDictionary<Component, Exception> m_found = new();

    /// <summary>Remembers a thing that can't be worked out; the first reason counts.</summary>
    [AnyThread]
    internal void Note(Component thing, Exception reason) => m_found.TryAdd(thing, reason);

    /// <summary>Takes out all that was noted. False when there was nothing.</summary>
    internal bool TakeOut()
    {
        if (m_found.IsEmpty)
            return false;
        foreach ((Component thing, Exception reason) in m_found)
        {
            Log.Error($"{thing} is left out of physics, because it can't be worked out", reason);
            if (thing is Collider collider)
                collider.Dissolve();
            else
                thing.IsEnabled = false;
        }
        m_found.Clear();
        return true;
    }

    /// <summary>Finds out what made the solver itself fail: whoever can't even tell its own outline.</summary>
    internal void Search()
    {
        foreach (Collider collider in space.World.FindAll<Collider>())
        {
            try
            {
                foreach (SolidPart part in collider.Footing.Parts)
                    part.CalculateBoundingBox(JQuaternion.Identity, default, out _);
            }
            catch (Exception e)
            {
                Note(collider, e);
            }
        }
    }
}
