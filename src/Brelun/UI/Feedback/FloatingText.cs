namespace Brelun.UI;

/// <summary>A short text in the room that opens sideways, rises slowly and shrinks away.</summary>
public sealed class FloatingText : Component
{
    /// <summary>At a viewing distance of a metre.</summary>
    private const float k_textSize = 0.0125f, k_textDepth = 0.0075f;

    /// <summary>In heights of a capital. Longer ones, as with the name of a room, have no place beside the menu.</summary>
    private const float k_longestLine = 28;

    private const float k_openingSpeed = 5, k_risingSpeed = 0.025f;

    /// <summary>It starts this much before its place, or what it is about would cover it.</summary>
    private const float k_before = 0.03f;

    private const float k_widthAtFirst = 0.05f, k_sizeAtLast = 0.1f;

    /// <summary>Smaller letters can't be read.</summary>
    private const float k_leastSize = 0.7f;

    /// <summary>Of the ground, in heights of a capital.</summary>
    private const float k_margin = 0.75f, k_radius = 0.8f;

    /// <summary>How many times farther a way up or down counts than one aside: windows leave the text room beside them, at its own height.</summary>
    private const float k_upwards = 10;

    /// <summary>By how much ways to the right are preferred to equal ones to the left.</summary>
    private const float k_toTheRight = 0.001f;

    [Authored] public UIText3D m_myText = null!;
    [Authored] public MeshRenderer m_ground = null!;

    private readonly List<UIWindow3D> m_windows = [];
    private readonly List<UIAttachment> m_attached = [];
    private float m_timeToLive = -1;

    /// <summary>What it takes of the view. Copies of a value take none: they rise from their window.</summary>
    private Vector2 m_room;

    /// <summary>Beside which it stands already.</summary>
    private readonly HashSet<Component> m_met = [];
    private bool m_looksAgain = true;

    /// <summary>It was told where to be, and may hide things there.</summary>
    internal bool HasOwnPlace { get; private set; } = true;

    /// <summary>Whether it rises: nothing stands above it that it would cover.</summary>
    private bool m_rises = true;

    /// <summary>Shows the text for a while. Far texts are larger, but near ones shrink less than they come closer.</summary>
    public void InitializeWith(string text, float timeToLive, float distanceFromViewer, bool hasOwnPlace)
    {
        (m_timeToLive, HasOwnPlace) = (timeToLive, hasOwnPlace);
        if (distanceFromViewer > 0)
        {
            float size = distanceFromViewer > 1 ? distanceFromViewer : MathF.Sqrt(distanceFromViewer);
            size *= distanceFromViewer / GameUtils.FindReadingDistance(distanceFromViewer, k_textSize * size);
            m_myText.m_size = k_textSize * size;
            m_myText.m_depth = k_textDepth * size;
        }
        m_myText.m_lineWidth = k_longestLine * m_myText.m_size;
        m_myText.SetText(text);
        m_myText.Transform.LocalPosition = new Vector3(0, 0, -k_before);
        m_room = FitGround();
        StepAsideOnce();
        m_myText.Transform.LocalScale *= new Vector3(k_widthAtFirst, 1, 1);
    }

    /// <summary>Takes the place and look of another text.</summary>
    public void InitializeWith(UIText3D uiTextToClone, float timeToLive)
    {
        m_timeToLive = timeToLive;
        Transform original = uiTextToClone.Transform;
        Transform.SetPose(original.Position, original.Rotation);
        Transform.LocalScale = original.LocalScale;
        uiTextToClone.Clone(m_myText);
        FitGround();
    }

    protected override void OnFrame()
    {
        float delta = World.Clock.FrameDelta;
        m_timeToLive -= delta;
        Transform text = m_myText.Transform;
        text.LocalScale = text.LocalScale with { X = MathF.Min(text.LocalScale.X + k_openingSpeed * delta, text.LocalScale.Y) };
        if (m_rises)
            Transform.LocalPosition += new Vector3(0, k_risingSpeed * delta, 0);
        StepAsideOnce();
        if (m_timeToLive > 0)
            return;
        float size = Transform.LocalScale.X;
        m_myText.SceneObject.SetActive(size > k_leastSize);
        if (size <= k_sizeAtLast)
        {
            SceneObject.Destroy();
            return;
        }
        // Where it stepped aside it also shrinks, or it would go back onto the window.
        Vector3 place = text.Position;
        Transform.LocalScale = new Vector3(size - delta);
        Transform.Position += place - text.Position;
    }

    /// <summary>Something has come or grown that it may cover.</summary>
    internal void LookAgain() => m_looksAgain = true;

    /// <summary>Steps aside for windows that have opened since the last time, also in place of others.</summary>
    private void StepAsideOnce()
    {
        if (m_room == Vector2.Zero)
            return;
        m_windows.Clear();
        m_attached.Clear();
        World.FindAll(m_windows);
        World.FindAll(m_attached);
        foreach (UIWindow3D window in m_windows)
            m_looksAgain |= m_met.Add(window);
        foreach (UIAttachment window in m_attached)
            m_looksAgain |= m_met.Add(window);
        if (m_looksAgain)
            StepAside();
        m_looksAgain = false;
    }

    /// <summary>Moves the text to where it is whole in the picture, beside windows and below earlier texts, which rise.</summary>
    private void StepAside()
    {
        float distance = GameUtils.Eye.Transform.ToLocalPoint(m_ground.Transform.Position).Z;
        if (distance <= 0)
            return;
        Rect start = Area;
        List<Rect> windows = WindowsInView.FindAreas(WindowsInView.FindBodies(World)),
            things = HasOwnPlace ? [] : WindowsInView.FindAreas(WindowsInView.FindThings(World));
        FloatingText[] earlier = [.. World.FindAll<FloatingText>().TakeWhile(other => other != this).Where(static other => other.m_room != default)];
        Plan plan = WindowsInView.MakePlan(things);
        foreach (Rect area in windows.Concat(earlier.Select(other => FindTakenBy(other, start))))
            plan.Take(area, WindowsInView.k_rather);
        Vector2 place = plan.Find(start.Size, start.Middle + new Vector2(k_toTheRight, 0), HasOwnPlace ? k_upwards : 1);
        if (Vector2.Distance(place, start.Middle) > 2 * k_toTheRight)
            MoveTo(place, distance);
        Rect way = Rect.Around(place, start.Size);
        way = way with { Height = way.Height + k_risingSpeed * MathF.Max(m_timeToLive, 0) / distance };
        m_rises = way.MaxY < WindowsInView.HalfPicture.Y && !windows.Exists(way.Touches) && !things.Exists(way.Touches) && earlier.All(static other => other.m_rises);
    }

    /// <summary>
    /// What an earlier text takes of the view: its own room, and from who would stand in the same column its whole row
    /// and all above.
    /// </summary>
    private static Rect FindTakenBy(FloatingText earlier, Rect start)
    {
        Rect area = earlier.Area;
        Vector2 corner = WindowsInView.HalfPicture;
        return area.X < start.MaxX && start.X < area.MaxX ? Rect.Between(new Vector2(-corner.X, area.Y), corner) : area;
    }

    /// <summary>
    /// Moves the text to a place in the view; nearer, with letters that seem as large, if it would stand behind a wall or
    /// the table's edge.
    /// </summary>
    private void MoveTo(Vector2 place, float distance)
    {
        Transform eye = GameUtils.Eye.Transform, text = m_myText.Transform;
        text.Rotation = eye.Rotation;
        Vector3 way = text.Position + eye.Rotation.Rotate(new Vector3(place - Area.Middle, 0) * distance) - eye.Position;
        float nearer = HasOwnPlace ? 1 : FloatingTextManager.FindFreeLength(eye, way) / way.Length();
        text.Position = eye.Position + way * nearer;
        text.LocalScale *= nearer;
    }

    /// <summary>What it covers a metre ahead once it has opened.</summary>
    private Rect Area
    {
        get
        {
            Vector3 seen = GameUtils.Eye.Transform.ToLocalPoint(m_ground.Transform.Position);
            return Rect.Around(new Vector2(seen.X, seen.Y) / seen.Z, m_room * m_myText.Transform.WorldScale.Y / seen.Z);
        }
    }

    /// <summary>Fits one ground behind all lines and gives its size.</summary>
    private Vector2 FitGround()
    {
        Bounds letters = m_myText.GetTextBoundsUnscaled();
        if (letters.Size.X == 0)
            return Vector2.Zero;
        float capital = m_myText.m_size;
        Vector2 size = new Vector2(letters.Size.X, letters.Size.Y) + new Vector2(2 * k_margin * capital);
        m_ground.Mesh = SlabMesh.Make(new Slab(size.X, size.Y, k_radius * capital) { Thickness = UiStyle.k_plateHeight, Shadow = 0 });
        Vector3 middle = letters.Center + m_myText.GetTextObject()!.Transform.LocalPosition;
        // Their faces stand out a little: deep letters seen from aside would leave it.
        m_ground.Transform.LocalPosition = middle with { Z = letters.Min.Z + UiStyle.k_letterDepth };
        return size;
    }
}
