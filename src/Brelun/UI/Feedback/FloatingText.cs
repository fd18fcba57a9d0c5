namespace Brelun.UI;

/// <summary>Opens sideways, rises slowly and shrinks away.</summary>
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

    [Authored] public UIText3D m_myText = null!;
    [Authored] public MeshRenderer m_ground = null!;

    private readonly List<UIWindow3D> m_windows = [];
    private readonly List<UIAttachment> m_attached = [];
    private readonly List<(Transform Part, Vector2 Size)> m_earlier = [];
    private float m_timeToLive = -1;

    /// <summary>What it takes of the view. Copies of a value take none: they rise from their window.</summary>
    private Vector2 m_room;
    private int m_windowsMet = -1;

    /// <summary>It found room beside windows, and would rise onto what stands above.</summary>
    private bool m_standsStill;

    /// <summary>Far texts are larger, but near ones shrink less than they come closer.</summary>
    public void InitializeWith(string text, float timeToLive, float distanceFromViewer)
    {
        m_timeToLive = timeToLive;
        if (distanceFromViewer > 0)
        {
            float size = distanceFromViewer > 1 ? distanceFromViewer : MathF.Sqrt(distanceFromViewer);
            m_myText.m_size = k_textSize * size;
            m_myText.m_depth = k_textDepth * size;
        }
        m_myText.m_lineWidth = k_longestLine * m_myText.m_size;
        m_myText.SetText(text);
        m_myText.Transform.LocalPosition = new Vector3(0, 0, -k_before);
        m_room = FitGround();
        StepAsideOnce();
        m_myText.Transform.LocalScale = new Vector3(k_widthAtFirst, 1, 1);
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
        if (text.LocalScale.X < 1)
            text.LocalScale += new Vector3(k_openingSpeed * delta, 0, 0);
        if (!m_standsStill)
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

    /// <summary>Also for a window that opens after it.</summary>
    private void StepAsideOnce()
    {
        if (m_room == Vector2.Zero)
            return;
        m_windows.Clear();
        m_attached.Clear();
        World.FindAll(m_windows);
        World.FindAll(m_attached);
        int windows = m_windows.Count + m_attached.Count;
        if (windows > m_windowsMet)
            m_standsStill |= WindowsInView.StepAside(m_myText.Transform, RoomInWorld, k_risingSpeed * MathF.Max(m_timeToLive, 0));
        if (windows != m_windowsMet)
            StandBelowEarlierOnes();
        m_windowsMet = windows;
    }

    private Vector2 RoomInWorld => m_room * Transform.WorldScale.X;

    private void StandBelowEarlierOnes()
    {
        m_earlier.Clear();
        foreach (FloatingText other in World.FindAll<FloatingText>())
        {
            if (other == this)
                break;
            if (other.m_room == Vector2.Zero)
                continue;
            m_earlier.Add((other.m_myText.Transform, other.RoomInWorld));
            m_standsStill |= other.m_standsStill;
        }
        WindowsInView.StepBelow(m_myText.Transform, RoomInWorld, m_earlier);
    }

    /// <summary>One behind all lines.</summary>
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
