namespace Brelun.Sharing;

/// <summary>
/// Keeps the driver from losing sight of the toy: an arrow shows the way while it is out of view, and things in the way
/// are seen through.
/// </summary>
public sealed partial class MainToyFinder : Singleton<MainToyFinder>
{
    private const float k_xRayTime = 1;

    private Beacon? m_trackedBeacon;
    private Renderer m_directionIndicatorRenderer = null!;
    private Quaternion m_directionIndicatorDefaultRotation;

    /// <summary>Makes the arrow, which points along its z axis.</summary>
    [Authored] public Template DirectionIndicatorObject = s_arrow;

    [Authored] public Colour DirectionIndicatorColor = UiStyle.s_periwinkle;

    /// <summary>This much of each edge of the view counts as outside.</summary>
    [Authored] public float VisibilitySafeFactor = 0.1f;

    /// <summary>The arrow's distance from the middle of the view.</summary>
    [Authored] public float MetersFromCursor = 0.3f;

    [Authored] public int m_obstructionLayerMask = Layers.Mask(Layers.Floor, Layers.SpatialMapping, Layers.StaticObj, Layers.DynamicObj);

    public void TrackBeacon(Beacon? beacon) => m_trackedBeacon = beacon;

    protected override void OnCreated()
    {
        SceneObject arrow = World.Instantiate(DirectionIndicatorObject, SceneObject);
        m_directionIndicatorDefaultRotation = arrow.Transform.Rotation;
        m_directionIndicatorRenderer = arrow.GetBelow<Renderer>()!;
        m_directionIndicatorRenderer.IsEnabled = false;
        m_directionIndicatorRenderer.Material!.Colour = DirectionIndicatorColor;
    }

    protected override void OnFrame()
    {
        if (m_trackedBeacon.OrNull() is not { } beacon)
        {
            m_directionIndicatorRenderer.IsEnabled = false;
            return;
        }
        Vector3 toy = beacon.Transform.Position;
        bool isInView = GameUtils.IsInCameraView(toy, GameCamera.main, -VisibilitySafeFactor);
        m_directionIndicatorRenderer.IsEnabled = !isInView;
        if (isInView)
            SeeThroughObstacles(beacon);
        else
            PointTo(toy);
    }

    private void SeeThroughObstacles(Beacon beacon)
    {
        Vector3 eye = GameCamera.main.Transform.Position, way = beacon.Transform.Position - eye;
        // Triggers can't be seen, and wheels or wings may stick out of the toy's box.
        if (World.Physics.Raycast(new Ray(eye, way.NormalisedOrZero()), way.Length(), out RayHit hit, m_obstructionLayerMask, triggers: false,
            collider => beacon.GetOwner() is not { } toy || !collider.SceneObject.IsBelow(toy)) && !beacon.IsPointWithinBounds(hit.Point))
            beacon.BeginXRayView(k_xRayTime);
    }

    private void PointTo(Vector3 toy)
    {
        Transform eye = GameCamera.main.Transform;
        Vector3 side = (toy - eye.Position).ProjectOnPlane(eye.Forward).NormalisedOrZero();
        if (side == Vector3.Zero)
            side = eye.Right;
        Vector3 place = eye.Position + eye.Forward + side * MetersFromCursor;
        Quaternion rotation = Rotation.LookRotation(toy - place, eye.Position - place) * m_directionIndicatorDefaultRotation;
        m_directionIndicatorRenderer.Transform.SetPose(place, rotation);
    }
}
