namespace Brelun.Controls;

/// <summary>
/// Where a held thing has room, looked for again and again, a little in each frame: of a crowded place thousands of spots are asked.
/// </summary>
internal sealed class SpotSearch
{
    private const int k_stepsInFrame = 150;

    /// <summary>From there on another point has an answer of its own.</summary>
    private const float k_near = 0.01f;

    private SceneObject? m_thing;
    private IEnumerator<Vector3?>? m_search;
    private Vector3 m_point, m_answered;
    private Vector3? m_found;

    /// <summary>It goes on for the point of this frame.</summary>
    internal bool IsUnderWay { get; private set; }

    /// <summary>Nobody asks in this frame, unless <see cref="Find"/> is called.</summary>
    internal void Rest() => IsUnderWay = false;

    /// <summary>What was found last: while the thing moves, for a point that it has just left.</summary>
    /// <param name="half">Of its box.</param>
    /// <param name="point">Where the middle of that is wanted.</param>
    internal Vector3? Find(SceneObject thing, Vector3 half, Vector3 point)
    {
        if (thing != m_thing)
            (m_thing, m_search, m_found, m_answered) = (thing, null, null, new Vector3(float.PositiveInfinity));
        if (m_search is null)
            (m_point, m_search) = (point, new FreeSpot(thing.World, thing, half, Quaternion.Identity).Search(point).GetEnumerator());
        for (int i = 0; i < k_stepsInFrame && m_search is not null; i++)
        {
            bool isOver = !m_search.MoveNext();
            if (isOver || m_search.Current is not null)
                (m_answered, m_found, m_search) = (m_point, isOver ? null : m_search.Current, null);
        }
        IsUnderWay = Vector3.Distance(m_answered, point) > k_near;
        return m_found;
    }
}
