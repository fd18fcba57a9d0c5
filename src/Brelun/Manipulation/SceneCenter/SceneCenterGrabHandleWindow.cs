namespace Brelun.Manipulation;

/// <summary>
/// A handle over the centre of the scene, or over its table, where the user can see it. Where it is let go, the scene comes
/// to stand on what lies below. At first it can look for the floor by itself.
/// </summary>
public sealed partial class SceneCenterGrabHandleWindow : UIWindow3D, I_InteractibleExtension
{
    private const float k_defaultDistanceFromMarker = 0.45f;
    private const float k_aboveTable = 0.3f;
    private const float k_deepestFloor = 2;

    /// <summary>The marker lies this much above the ground, so that it doesn't flicker in it.</summary>
    private const float k_aboveGround = 0.002f;
    private const float k_timeToForcedSearch = 4;

    private readonly Cooldown m_forceSearchCooldown = new();
    private Predicate<Collider> m_isOfRoom = _ => true;
    private Stage? m_theStage;
    private bool m_forceSearchingForFloor;
    private float m_defaultDistance = k_defaultDistanceFromMarker;
    private float m_distanceFromMarker = k_defaultDistanceFromMarker;

    /// <summary>What the handle is over, within the scene.</summary>
    private Vector3 m_foot;

    [Authored] private LaserPointerArrow m_arrowPointer = null!;
    [Authored] private Interactible m_myHandleInteractible = null!;
    [Authored] private SceneObject m_previewMarker = null!;

    public bool m_beingInteractedWith;

    [Agreed]
    public bool IsBeingInteractedWith() => m_beingInteractedWith;

    public void ConfigureWith(Stage theStage, bool searchForFloorAtStart)
    {
        m_theStage = theStage;
        // The scene has a floor of its own that goes along with it.
        HomeRoom? home = World.Find<HomeRoom>();
        m_isOfRoom = collider => !collider.SceneObject.IsBelow(theStage.SceneObject) && home?.CarriesScene(collider) != false;
        if (home is not null)
        {
            m_foot = HomeRoom.TableTop with { Y = 0 };
            m_distanceFromMarker = m_defaultDistance = HomeRoom.TableTop.Y + k_aboveTable;
        }
        m_forceSearchingForFloor = searchForFloorAtStart;
        if (searchForFloorAtStart)
            m_forceSearchCooldown.StartCooldown(k_timeToForcedSearch);
        AlignToStage();
    }

    public void AlignToStage()
    {
        if (m_theStage.OrNull()?.Transform is not { } stage)
            return;
        Transform.SetPose(stage.ToWorldPoint(m_foot) + new Vector3(0, m_distanceFromMarker, 0), Heading(stage));
        PlacePreviewMarker();
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        m_myHandleInteractible.RegisterExtension(this);
    }

    protected override void OnFrame()
    {
        bool isSearching = m_forceSearchingForFloor && !m_forceSearchCooldown.IsOnCooldown();
        bool isFound = (m_beingInteractedWith || isSearching) && FindGround();
        PlacePreviewMarker();
        m_arrowPointer.PointAt(FindSeenFoot());
        if (!isFound || !isSearching)
            return;
        m_forceSearchingForFloor = false;
        if (!m_beingInteractedWith)
            SyncStateToPreviewMarker();
    }

    void I_InteractibleExtension.OnInteractionBegin() => m_beingInteractedWith = true;

    void I_InteractibleExtension.OnInteractionEnd()
    {
        SyncStateToPreviewMarker();
        m_beingInteractedWith = m_forceSearchingForFloor = false;
    }

    private bool FindGround()
    {
        if (World.Physics.Raycast(new Ray(Transform.Position, -Vector3.UnitY), k_deepestFloor, out RayHit ground, Layers.k_room, triggers: false, m_isOfRoom))
        {
            m_distanceFromMarker = MathF.Max(ground.Distance - k_aboveGround, 0);
            return true;
        }
        if (!m_forceSearchingForFloor)
            m_distanceFromMarker = m_defaultDistance;
        return false;
    }

    /// <summary>The place below the handle to which its line goes: the marker itself may lie below a table, where the line would come out again.</summary>
    private Vector3 FindSeenFoot() =>
        World.Physics.Raycast(new Ray(Transform.Position, -Vector3.UnitY), m_distanceFromMarker, out RayHit above, Layers.k_room, triggers: false)
            ? above.Point : m_previewMarker.Transform.Position;

    private void PlacePreviewMarker() =>
        m_previewMarker.Transform.SetPose(Transform.Position - new Vector3(0, m_distanceFromMarker, 0), Heading(Transform));

    private void SyncStateToPreviewMarker()
    {
        Transform marker = m_previewMarker.Transform;
        m_theStage.OrNull()?.MoveMarkerTo(marker.Position - marker.Rotation.Rotate(m_foot), manualRotation: true, marker.Rotation);
    }

    private static Quaternion Heading(Transform transform) => Rotation.FromEuler(0, transform.Euler.Y, 0);
}
