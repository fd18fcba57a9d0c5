namespace Platform.Maths;

/// <summary>An area with rectangles that are taken, which finds the nearest free place for one more. Places are those of its middle.</summary>
/// <remarks>That place is where it is wanted, or at edges of the area or of what is taken: nothing else needs to be tried.</remarks>
/// <param name="gap">Left beside what is taken.</param>
public sealed class Plan(Rect area, float gap = 0)
{
    /// <summary>So far rectangles may touch, and covering differs by no more where it is the same.</summary>
    private const float k_slack = 1e-5f, k_same = 1e-4f;

    private readonly List<(Rect Room, float Weight)> m_taken = [];
    private readonly List<Edge> m_columns = [], m_rows = [];
    private readonly List<Vector2> m_places = [];
    private readonly PriorityQueue<Vector2, float> m_nearest = new();

    /// <summary>Begins anew with another area, in which nothing is taken.</summary>
    public void Begin(Rect newArea, float newGap)
    {
        (area, gap) = (newArea, newGap);
        m_taken.Clear();
    }

    /// <param name="weight">How bad it is to cover this. What weighs nothing is free, and has places beside it all the same.</param>
    public void Take(Rect room, float weight = 1) => m_taken.Add((room.GrownBy(gap), weight));

    /// <summary>Where it covers least of what is taken, and of those places the nearest. What is larger than the area lies across its middle.</summary>
    /// <param name="upwards">How much farther it is up and down than to the sides.</param>
    public Vector2 Find(Vector2 size, Vector2 wanted, float upwards = 1)
    {
        FindPlaces(size, wanted, Vector2.Zero, mayCover: true);
        (Vector2 best, float least, float nearest) = (wanted, float.PositiveInfinity, float.PositiveInfinity);
        foreach (Vector2 place in m_places)
        {
            float covered = Cover(size, place), distance = ((place - wanted) * new Vector2(1, upwards)).LengthSquared();
            if (covered < least * (1 - k_same) || covered <= least * (1 + k_same) && distance < nearest)
                (best, least, nearest) = (place, covered, distance);
        }
        return best;
    }

    /// <summary>Where it is good and touches nothing that is taken; null if there is no such place.</summary>
    /// <param name="lean">In this direction nothing is far: the part of a line of sight, one unit long, that lies in the plan.</param>
    /// <param name="measure">How far a place is from the wanted one.</param>
    /// <param name="isGood">Asked about the nearest places first, and about none after the first good one.</param>
    public Vector2? FindNearest(Vector2 size, Vector2 wanted, Vector2 lean, Func<Vector2, float> measure, Predicate<Vector2> isGood)
    {
        if (size.X > area.Width + k_slack || size.Y > area.Height + k_slack)
            return null;
        FindPlaces(size, wanted, lean, mayCover: false);
        m_nearest.Clear();
        foreach (Vector2 place in m_places)
            m_nearest.Enqueue(place, measure(place));
        Vector2? last = null;
        while (m_nearest.TryDequeue(out Vector2 place, out _))
        {
            // Those that stand in a row have the same places beside them.
            if ((last is not { } asked || Vector2.DistanceSquared(asked, place) > k_slack * k_slack) && IsFree(size, place) && isGood(place))
                return place;
            last = place;
        }
        return null;
    }

    private void FindPlaces(Vector2 size, Vector2 wanted, Vector2 lean, bool mayCover)
    {
        Vector2 room = Vector2.Max(new Vector2(area.Width, area.Height) - size, Vector2.Zero) / 2, least = area.Middle - room, most = area.Middle + room;
        m_columns.Clear();
        m_rows.Clear();
        m_places.Clear();
        AddEdges(Rect.Between(least, most));
        foreach ((Rect taken, _) in m_taken)
            AddEdges(Rect.Around(taken.Middle, new Vector2(taken.Width, taken.Height) + size));
        AddPlace(wanted);
        // Among hundreds nearly all edges are, and each has a corner with most others.
        for (int i = m_columns.Count - 1; i >= 0 && !mayCover; i--)
            if (IsCovered(m_columns[i], size))
                m_columns.RemoveAt(i);
        // On each edge the point nearest to the line of sight, and all corners.
        Vector2 along = new Vector2(lean.X * lean.Y) / Vector2.Max(Vector2.One - lean * lean, new Vector2(k_slack));
        foreach (Edge column in m_columns)
            AddPlace(new Vector2(column.At, wanted.Y + (column.At - wanted.X) * along.Y));
        foreach (Edge row in m_rows)
            AddPlace(new Vector2(wanted.X + (row.At - wanted.Y) * along.X, row.At));
        foreach (Edge column in m_columns)
            foreach (Edge row in m_rows)
                if (column.Has(row.At) && row.Has(column.At))
                    m_places.Add(new Vector2(column.At, row.At));

        void AddEdges(Rect edges)
        {
            AddEdge(m_columns, new Edge(edges.X, edges.Y, edges.MaxY), least.X, most.X);
            AddEdge(m_columns, new Edge(edges.MaxX, edges.Y, edges.MaxY), least.X, most.X);
            AddEdge(m_rows, new Edge(edges.Y, edges.X, edges.MaxX), least.Y, most.Y);
            AddEdge(m_rows, new Edge(edges.MaxY, edges.X, edges.MaxX), least.Y, most.Y);
        }

        void AddPlace(Vector2 place)
        {
            if (IsWithin(place.X, least.X, most.X) && IsWithin(place.Y, least.Y, most.Y))
                m_places.Add(place);
        }
    }

    private static void AddEdge(List<Edge> edges, Edge edge, float least, float most)
    {
        if (IsWithin(edge.At, least, most))
            edges.Add(edge);
    }

    /// <summary>The edges of the area itself are within it, however they were rounded.</summary>
    private static bool IsWithin(float at, float least, float most) => at >= least - k_slack && at <= most + k_slack;

    /// <summary>Whether a rectangle would touch something wherever its middle lies on this upright edge.</summary>
    private bool IsCovered(Edge column, Vector2 size)
    {
        float at = column.From;
        while (at <= column.To)
        {
            float end = at;
            foreach ((Rect taken, float weight) in m_taken)
                if (weight > 0 && MathF.Abs(column.At - taken.Middle.X) < (taken.Width + size.X) / 2 - k_slack && at > taken.Y - size.Y / 2 + k_slack)
                    end = MathF.Max(end, taken.MaxY + size.Y / 2 - k_slack);
            if (end <= at)
                return false;
            at = end;
        }
        return true;
    }

    private bool IsFree(Vector2 size, Vector2 place)
    {
        Rect there = Rect.Around(place, size).GrownBy(-k_slack);
        foreach ((Rect taken, float weight) in m_taken)
            if (weight > 0 && taken.Touches(there))
                return false;
        return true;
    }

    /// <summary>How much of what is taken would lie under one there, each part multiplied by its weight.</summary>
    public float Cover(Vector2 size, Vector2 place)
    {
        Rect there = Rect.Around(place, size).GrownBy(-k_slack);
        float covered = 0;
        foreach ((Rect taken, float weight) in m_taken)
            covered += weight * taken.SharedWith(there);
        return covered;
    }

    /// <summary>A line on which the middle of a rectangle may lie so that it touches something, and from where to where it does.</summary>
    private readonly record struct Edge(float At, float From, float To)
    {
        internal bool Has(float place) => place >= From - k_slack && place <= To + k_slack;
    }
}
