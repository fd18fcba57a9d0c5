namespace Brelun.Manipulation;

/// <summary>
/// Petals lie on a circle around the disc at equal steps, the other way round on the left hand. A page can have them once
/// it has its body part: a page that makes its own is stored inactive.
/// </summary>
public partial class HandUIPage
{
    private const int k_petalTheme = 3;

    /// <summary>Petals begin under the ring, where the thumb can reach them.</summary>
    private const float k_underRing = 0.0015f;

    /// <summary>Way from one petal to the next, in petal radii.</summary>
    private const float k_chord = 1.6f;

    private const float k_firstAngle = 45;
    private const float k_distanceOfDiscs = 0.01f;

    /// <summary>Metres that petals lie above the lower side of the disc.</summary>
    private const float k_lift = 0.0005f;

    [Authored(optional: true)] public float m_petalRadius = 0.01f;

    /// <summary>Radius of petals that are whole discs.</summary>
    [Authored(optional: true)] public float m_circlePetalRadius = 0.0075f;

    [Authored(optional: true)] public float m_petalWidth = 0.0025f;

    /// <summary>How many times as long as wide petals are, unless they are discs.</summary>
    [Authored(optional: true)] public float m_petalStretch = 1.618f;

    private readonly List<UIElement3D> m_activePetalElements = [];

    /// <summary>Shape, size and place of petals as the kind of input wants them, in degrees and metres.</summary>
    public void GetPetalConfig(out bool isCircle, out float extraStartDistance, out float petalRadius, out float angleOfFirstElement)
    {
        isCircle = m_bodyPartInputType != BPInputType.MotionControl;
        extraStartDistance = isCircle ? k_distanceOfDiscs : 0;
        petalRadius = isCircle ? m_circlePetalRadius : m_petalRadius;
        angleOfFirstElement = m_bodyPartInputType is BPInputType.Hand or BPInputType.MotionControl ? k_firstAngle : 0;
    }

    /// <summary>How far from the middle the thumb moves the pointer: the rim of the touchpad is where the petals are.</summary>
    private float FindReachOfThumb()
    {
        GetPetalConfig(out _, out float extraDistance, out _, out _);
        return m_activePetalElements.Count > 0 ? m_cursorDiskRadius + extraDistance : m_cursorDiskRadius;
    }

    /// <summary>Whether the thumb points at a petal. All else below it counts as the disc.</summary>
    private protected bool IsThumbAtRim(BodyPart hand)
    {
        BPNode thumb = hand.m_bodyPartNode == BPNode.LeftHand ? BPNode.LeftTouchpadCursor : BPNode.RightTouchpadCursor;
        return UIInputManager.Instance.GetFocusedElement(thumb) is { } pointedAt && IsAtRim(pointedAt);
    }

    private protected virtual bool IsAtRim(SceneObject part) => m_activePetalElements.Exists(petal => part.IsBelow(petal.SceneObject));

    public float GetPetalStartDistance() => m_cursorDiskRadius - k_underRing;

    /// <summary>Radians from one petal to the next.</summary>
    public float GetPetalDeltaAngle(float petalRadius)
    {
        float distance = GetPetalStartDistance(), chord = k_chord * petalRadius;
        return MathF.Acos(1 - chord * chord / (2 * distance * distance));
    }

    [Agreed]
    public int GetMaximumPetalIndex()
    {
        GetPetalConfig(out _, out _, out float petalRadius, out _);
        return (int)(360 / DegreesBetween(petalRadius)) - 1;
    }

    public int GetPetalIndexForAnglePlacement(float aproxAngle)
    {
        GetPetalConfig(out _, out _, out float petalRadius, out float firstAngle);
        return (int)MathF.Abs((aproxAngle - firstAngle) / DegreesBetween(petalRadius));
    }

    /// <param name="positionIndex">Negative for the place after the last one.</param>
    public UIButton3D AddPetalButton(string title, Template? icon, float depthOffset, int positionIndex) =>
        AddPetal(OptionsMenuGenerator.Instance.CreateCHUIPetalButton, title, icon, depthOffset, positionIndex);

    public UIToggle3D AddPetalToggle(string title, Template? icon, float depthOffset, int positionIndex) =>
        AddPetal(OptionsMenuGenerator.Instance.CreateCHUIPetalToggle, title, icon, depthOffset, positionIndex);

    public void RemovePetal(UIElement3D petal)
    {
        if (!m_activePetalElements.Remove(petal))
            Log.Error("didn't have that petal button");
        petal.SceneObject.Destroy();
    }

    private T AddPetal<T>(Func<Petal, T> make, string title, Template? icon, float depthOffset, int positionIndex) where T : UIElement3D
    {
        GetPetalConfig(out bool isCircle, out float extraDistance, out float radius, out float firstAngle);
        int index = positionIndex < 0 ? m_activePetalElements.Count : positionIndex;
        float angle = DegreesBetween(radius) * index + firstAngle;
        T element = make(new Petal
        {
            IsCircle = isCircle,
            Title = title,
            Icon = icon,
            Radius = radius,
            Width = isCircle ? 2 * m_petalWidth : m_petalWidth,
            Stretch = m_petalStretch,
            Angle = GetBodyPart()?.m_bodyPartNode == BPNode.LeftHand ? angle : -angle,
            StartDistance = GetPetalStartDistance() + extraDistance + (isCircle ? radius : 0),
            Depth = (m_petalWidth - m_cursorDiskHeight) / 2 + k_lift + depthOffset,
            Parent = SceneObject,
            Theme = WindowThemeManager.Instance.GetWindowTheme(k_petalTheme),
        });
        element.Transform.LocalEuler = new Vector3(90, 0, 0);
        m_activePetalElements.Add(element);
        return element;
    }

    private float DegreesBetween(float petalRadius) => GetPetalDeltaAngle(petalRadius) * Scalar.k_radToDeg;
}
