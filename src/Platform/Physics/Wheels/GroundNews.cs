using System.Runtime.InteropServices;
using Jitter2.LinearMath;

namespace Platform.Physics;

/// <summary>Where the ground has changed between the last two steps: what wheels have found elsewhere still stands there.</summary>
internal sealed class GroundNews
{
    /// <summary>Most places that are noted. With more of them it is quicker to look for everything anew.</summary>
    private const int k_mostPlaces = 400;

    private List<JBoundingBox> m_places = [], m_next = [];
    private bool m_isEverywhere, m_nextIsEverywhere = true;

    /// <summary>Notes that something came to this place, or left it.</summary>
    internal void Add(in JBoundingBox place)
    {
        if (m_next.Count == k_mostPlaces)
            m_nextIsEverywhere = true;
        else
            m_next.Add(place);
    }

    /// <summary>Notes that something became solid, or ceased to be.</summary>
    internal void AddEverywhere() => m_nextIsEverywhere = true;

    /// <summary>Makes the changes since the last step those that count, once a step, when the trees are up to date.</summary>
    internal void Turn()
    {
        (m_places, m_next) = (m_next, m_places);
        (m_isEverywhere, m_nextIsEverywhere) = (m_nextIsEverywhere, false);
        m_next.Clear();
    }

    internal bool Concern(Bounds reach)
    {
        if (m_isEverywhere)
            return true;
        JBoundingBox box = reach.ToUnits();
        foreach (ref readonly JBoundingBox place in CollectionsMarshal.AsSpan(m_places))
            if (!JBoundingBox.Disjoint(place, box))
                return true;
        return false;
    }
}
