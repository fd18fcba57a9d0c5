namespace Brelun.Xr;

/// <summary>
/// The pointer of a body part: a ray cast once a frame, with a mark where it ends and a laser that leads there.
/// Distances are metres.
/// </summary>
[FrameOrder(FrameOrder.Cursors)]
public sealed partial class BodyPartCursor : Component
{
    /// <summary>How far away a thing can be that is pointed at.</summary>
    internal const float k_reach = 10;

    [Authored] private int m_raycastLayerMask;
    [Authored] private float m_maxGazeDistance = k_reach;

    private BodyPartCursorConfig m_config = new() { idealUIDistance = 0.8f, idealContextUIDistance = 0.6f, minUIDistance = 0.3f };
    private CursorStabilizer? m_cursorStabilizer;
    private I_CursorCustomRaycast? m_customRaycast;
    private I_UIContextOptionContainer? m_uiContextOptionContainer;

    private Vector3 m_cursorOrigin;
    private Vector3 m_lastCursorOrigin;
    private Vector3 m_cursorDirection = Vector3.UnitZ;
    private Vector3 m_cursorUp = Vector3.UnitY;
    private Vector3 m_cursorPosition;
    private Vector3 m_cursorNormal = Vector3.UnitY;
    private int m_cursorHitLayer;
    private SceneObject? m_cursorHitObject;
    private float m_lastHitDistance = 1;

    /// <summary>The ray is new: where it comes from does not count as motion.</summary>
    private bool m_isRayNew = true;

    private Vector3? m_grabPosition;
    private bool m_initialized;

    /// <summary>The ray that a mouse has chosen, in the frame of this object: it is steady and exact.</summary>
    internal Pose? Pointer { get; set; }

    public Vector3 GetCursorOrigin() => m_cursorOrigin;
    public Vector3 GetCursorDirection() => m_cursorDirection;
    public Vector3 GetCursorUp() => m_cursorUp;

    /// <summary>Where the ray ended in this frame.</summary>
    public Vector3 GetCursorPosition() => m_cursorPosition;

    [Agreed]
    public Vector3 GetCursorNormal() => m_cursorNormal;

    /// <summary>Layer of what the ray ended on; 0 after a miss.</summary>
    public int GetHitLayer() => m_cursorHitLayer;

    /// <summary>What the ray ended on; null after a miss.</summary>
    public SceneObject? GetHitObject() => m_cursorHitObject.OrNull();

    public float GetHitDistance() => m_lastHitDistance;
    public int GetRaycastLayerMask() => m_raycastLayerMask;
    public float GetMinUIDistance() => m_config.minUIDistance;
    public float GetIdealUIDistance() => m_config.idealUIDistance;
    public float GetIdealContextUIDistance() => m_config.idealContextUIDistance;
    public bool GetUsesFingerCursor() => m_config.usesFingerCursor;
    public float GetMinTractorBeamGrabDistance() => m_config.minTractorBeamGrabDistance / GameManager.s_worldScale;
    public float GetBrushDistanceForDrawing() => m_config.brushDistanceForDrawing / GameManager.s_worldScale;
    public bool IsUILayerHit() => (GameManager.Instance.GetAllUILayerMask() & 1 << m_cursorHitLayer) != 0;
    public bool IsInteractibleUILayerHit() => (GameManager.Instance.GetAllInteractibleUILayerMask() & 1 << m_cursorHitLayer) != 0;

    /// <summary>Where the hand holds something: the thing in a tractor beam while there is one, else where the ray ended.</summary>
    public Vector3 GetGrabPosition() => m_grabPosition ?? m_cursorPosition;

    public void SetGrabPosition(Vector3 position) => m_grabPosition = position;
    public void EndGrabPosition() => m_grabPosition = null;

    public void SetCustomRaycaster(I_CursorCustomRaycast? raycaster) => m_customRaycast = raycaster;

    /// <summary>What the pointer rests on may lend a window to a hand menu; null when it has nothing to lend.</summary>
    public I_UIContextOptionContainer? GetCurrentUIContextContainer() => m_uiContextOptionContainer;

    public void SetCurrentUIContextContainer(I_UIContextOptionContainer? container) => m_uiContextOptionContainer = container;

    protected override void OnCreated() => InitializeOnDemand();

    protected override void OnFrame() => UpdateCursor();

    /// <summary>Prepares the cursor when it is first needed, which may be before its own creation.</summary>
    public void InitializeOnDemand()
    {
        if (m_initialized)
            return;
        m_initialized = true;
        m_defaultMaxGazeDistance = m_maxGazeDistance;
        m_cursorVelocityStats.Init(15);
        BuildVisuals();
        InitCursorStabilizer_Internal();
    }

    public void ConfigureWith(BodyPartCursorConfig config)
    {
        m_config = config;
        if (m_initialized)
            InitCursorStabilizer_Internal();
    }

    internal BodyPartCursorConfig Config => m_config;

    /// <summary>Takes over changed smoothing values.</summary>
    public void InitCursorStabilizer_Internal() =>
        m_cursorStabilizer = m_config.cursorNumSamples < 2
            ? null
            : new CursorStabilizer(m_config.cursorNumSamples, m_config.cursorLerpFactor, m_config.cursorLerpBoost);

    /// <summary>Casts the frame's ray, and does all that follows from its end.</summary>
    public void UpdateCursor()
    {
        UpdateRay();
        int hitLayer = CastRay();
        SetCursorPosition(m_cursorPosition, m_cursorNormal, hitLayer);
        UpdateDynamicOrigin();
        UpdateDynamicLength();
        FollowUIScale();
    }

    /// <summary>Keeps the ray current without looking for what it hits.</summary>
    public void UpdateNoRaycast()
    {
        UpdateRay();
        m_cursorHitObject = null;
        m_lastHitDistance = m_maxGazeDistance;
        m_cursorPosition = m_cursorOrigin + m_cursorDirection * m_maxGazeDistance;
        SetCursorPosition(m_cursorPosition, m_cursorNormal, Layers.None);
    }

    private void UpdateRay()
    {
        var hand = new Pose(Transform.Position, Transform.Rotation);
        if (m_cursorStabilizer is { } stabilizer)
        {
            stabilizer.UpdateStability(hand.Position, hand.Rotation);
            if (Pointer is null)
                hand = hand with { Rotation = stabilizer.StableRotation };
        }
        Pose ray = Pointer is { } pointer ? hand.ToWorld(pointer) : hand;
        m_lastCursorOrigin = m_isRayNew ? ray.Position : m_cursorOrigin;
        m_isRayNew = false;
        m_cursorOrigin = ray.Position;
        m_cursorDirection = ray.Forward;
        m_cursorUp = ray.Up;
    }

    /// <summary>Casts the ray and answers the layer of what it hit.</summary>
    private int CastRay()
    {
        bool isHit = PerformRaycast(m_cursorOrigin, m_cursorDirection, m_maxGazeDistance / GameManager.s_worldScale, m_raycastLayerMask,
            out CursorHit hit, out int hitLayer);
        m_cursorPosition = hit.Point;
        m_lastHitDistance = hit.Distance;
        m_cursorHitObject = hit.SceneObject;
        if (!isHit)
            return Layers.None;
        m_cursorNormal = hit.Normal;
        // A hair before the surface, so that the mark does not flicker in it; towards the eyes, which see it at the very point.
        if (m_cursorVisible && !m_cursorInvisibleByOverride)
            m_cursorPosition = m_cursorPosition.MoveTowards(GameCamera.main.Transform.Position, 0.0025f / GameManager.s_worldScale);
        return hitLayer;
    }

    /// <summary>Casts a ray. After a miss the hit describes the ray's end, and the layer is <see cref="Layers.Miss"/>.</summary>
    public bool PerformRaycast(Vector3 origin, Vector3 direction, float maxDistance, int layerMask, out CursorHit hit, out int hitLayer)
    {
        bool isHit = Sight.Raycast(World, new Ray(origin, direction), maxDistance, out RayHit found, layerMask);
        if (isHit)
        {
            hit = new CursorHit(found.Point, found.Normal, found.Distance, found.SceneObject);
            hitLayer = found.SceneObject.Layer;
        }
        else
        {
            hit = new CursorHit(origin + direction * maxDistance, Vector3.UnitY, maxDistance);
            hitLayer = Layers.Miss;
        }
        if (m_customRaycast.OrNull() is not { } custom
            || !custom.CustomRaycast(origin, direction, out CursorHit other, maxDistance, out int otherLayer) || other.Distance >= hit.Distance)
            return isHit;
        hit = other;
        hitLayer = otherLayer;
        return true;
    }
}
