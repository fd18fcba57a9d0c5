using Brelun.Physics;

namespace Brelun.Xr;

/// <summary>
/// The one root of the shared scene. Each peer puts it where it likes in its own room; everything saved or sent is in
/// its space.
/// </summary>
public sealed partial class Stage : NetworkObject, I_PropertyClassComponent
{
    private const string k_boundarySizeKey = "BS";

    /// <summary>Below the floor, until a place is known.</summary>
    private static readonly Vector3 s_creationPosition = new(0, -1.5f, 0);

    private PropertyClass m_myProperties = null!;

    /// <summary>All players hang below it.</summary>
    [Authored] private SceneObject m_playersContainer = null!;

    protected override void OnCreated()
    {
        GameManager.Instance.m_stage = this;
        PlayerManager.Instance.m_playersParent = m_playersContainer;
        if (Get<PropertyClass>() is not { } properties)
        {
            Log.Error("ERROR: Stage missing propertyclass");
            return;
        }
        m_myProperties = properties;
        m_myProperties.RegisterComponent(this);
        Transform.Position = s_creationPosition;
        m_centerMarker.SetOwner(this);
        SetBoundaryVisibility(false);
        SetFloorGridVisibility(false);
        SeeThroughDisplayChanged();
        base.OnCreated();
    }

    protected override void OnStart()
    {
        base.OnStart();
        if (m_networkView!.IsMasterOfView() && !m_myProperties.HasInitializedValues(this))
            m_myProperties.SetProperties(this, new PropertyTable { [k_boundarySizeKey] = GetBoundarySize() });
        After(0, LockMarker);
        TryAndLoadSpatialAnchor();
        PlayerManager.Instance.SpawnLocalPlayer();
    }

    protected override void OnFrame() => FollowAnchor();

    /// <summary>The local player stands and can be shown something.</summary>
    public void LocalPlayerReady()
    {
        TryAndLoadSpatialAnchor();
        GameManager.Instance.StageIsReady();
    }

    /// <summary>Placed things, without the players.</summary>
    public int GetItemCount() => GetChildrenCount() - m_playersContainer.GetAllBelow<NetworkObject>().Count;

    public int GetComponentId() => (int)NETWORK_COMPONENT_ID.STAGE_COMPONENT;
    public int GetDataModelVersion() => 1;
    public PROPERTY_METADATA GetMetadataFlagsFor(string propertyKey) => PROPERTY_METADATA.NONE;

    public void OnPropertiesChanged(PropertyTable propertiesThatChanged)
    {
        if (propertiesThatChanged.GetValueOrDefault(k_boundarySizeKey) is Vector3 size && size.IsFinite())
            m_stageBoundary.SetBoundarySize(size);
    }

    public PropertyTable? PerformDataModelConversion(int oldVersion, PropertyTable oldProperties)
    {
        // Scenes of that time were made for thicker contacts.
        if (oldVersion == 0)
            PhysicsManager.Instance.OrNull()?.SetContactOffset(0.01f);
        return new PropertyTable(oldProperties);
    }
}
