namespace Brelun.Xr;

/// <summary>Finds from where a thing is seen best that stands among others: none hides it, and none is so near that it fills the view.</summary>
internal sealed class ClearView(SceneObject followed)
{
    /// <summary>Seconds from one choice of a view to the next, and the share of the way there that the camera goes in a second.</summary>
    private const float k_pause = 0.2f, k_going = 3;

    /// <summary>Width by height of the widest picture that counts: what wider ones show at their sides is in nobody's way.</summary>
    private const float k_widest = 1.35f;

    /// <summary>
    /// What is paid for a view, in parts of it that others may cover instead: for all of the thing hidden, for 45
    /// degrees to the side or up, and for any change.
    /// </summary>
    private const float k_priceOfHiding = 2.5f, k_priceOfSide = 0.09f, k_priceOfRise = 0.34f, k_priceOfChange = 0.01f;

    /// <summary>Others that far from the thing may be in the way, in distances of the camera.</summary>
    private const float k_around = 1.3f;

    /// <summary>Metres: nearer to things, a camera would look into them. And half the size of a thing without a body.</summary>
    private const float k_nearestThing = 0.05f, k_smallestThing = 0.001f;

    /// <summary>Ways for the camera to evade: degrees to the side and up, the cheapest first.</summary>
    private static readonly (Vector2 Way, float Price)[] s_ways =
    [
        .. from side in (float[])[0, -15, 15, -30, 30, -45, 45]
           from rise in (float[])[0, 15, 30]
           let price = (side * side * k_priceOfSide + rise * rise * k_priceOfRise) / (45 * 45)
           orderby price
           select (new Vector2(side, rise), price),
    ];

    private readonly Collider?[] m_found = new Collider?[128];
    private readonly List<Bounds> m_others = [];
    private Bounds m_own;

    private Vector2 m_goal;
    private float m_untilNext;

    /// <summary>Degrees to the side and up, from where it is seen without others.</summary>
    internal Vector2 Way { get; private set; }

    /// <summary>Goes softly to where the view is best now.</summary>
    /// <param name="seen">What the camera looks at.</param>
    /// <param name="turn">Of the camera there, in degrees: around and down.</param>
    /// <param name="delta">Infinite to be there at once.</param>
    internal void Update(Vector3 seen, Vector2 turn, float distance, float delta)
    {
        m_untilNext -= delta;
        if (m_untilNext < 0)
        {
            FindOthers(distance);
            m_goal = Choose(seen, turn, distance);
            m_untilNext = k_pause;
        }
        Way = Vector2.Lerp(Way, m_goal, 1 - MathF.Exp(-k_going * delta));
    }

    private Vector2 Choose(Vector3 seen, Vector2 turn, float distance)
    {
        (Vector2 best, float least) = (m_goal, float.MaxValue);
        foreach ((Vector2 way, float price) in s_ways)
        {
            if (price >= least)
                break;
            Quaternion direction = Rotation.FromEuler(turn.Y + way.Y, turn.X + way.X, 0);
            float whole = price + (way == m_goal ? 0 : k_priceOfChange) + FindCovered(new Pose(seen - direction.Rotate(Vector3.UnitZ) * distance, direction));
            if (whole < least)
                (best, least) = (way, whole);
        }
        return best;
    }

    private void FindOthers(float distance)
    {
        m_others.Clear();
        m_own = new Bounds(followed.Transform.Position, new Vector3(k_smallestThing));
        int count = World.Current.Physics.OverlapSphere(m_own.Center, distance * k_around, m_found, Layers.k_things, triggers: false);
        ReadOnlySpan<Collider?> parts = m_found.AsSpan(0, count);
        foreach (Collider? part in parts)
            if (part!.SceneObject.IsBelow(followed))
                m_own = m_own.With(part.WorldBounds);
        foreach (Collider? part in parts)
            // What is lower hides nothing, and what is all around is so from everywhere.
            if (part!.WorldBounds is var other && other.Max.Y > m_own.Center.Y && !other.Contains(m_own.Center) && !part.SceneObject.IsBelow(followed))
                m_others.Add(other);
    }

    /// <summary>What part of the view others cover that stand before the thing.</summary>
    private float FindCovered(in Pose eye)
    {
        Camera camera = GameCamera.main;
        Vector2 half = new Vector2(MathF.Min(camera.Aspect, k_widest), 1) * camera.HalfHeight;
        Rect view = Rect.Between(-half, half), own = WindowsInView.AreaSeenFrom(eye, m_own);
        float depth = eye.ToLocal(m_own.Center).Z, covered = 0;
        foreach (Bounds other in m_others)
            if (other.Grown(k_nearestThing).Contains(eye.Position))
                covered++;
            else if (eye.ToLocal(other.Center).Z is var away && away > 0 && away < depth && WindowsInView.AreaSeenFrom(eye, other) is var area)
                covered += PartOf(view, area) + k_priceOfHiding * PartOf(own, area);
        return covered;

        static float PartOf(Rect whole, Rect area) => area.SharedWith(whole) / whole.Surface;
    }
}
