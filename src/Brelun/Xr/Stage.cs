namespace Brelun.Xr;

/// <summary>
/// The one root of the shared scene. Each peer puts it where it likes in its own room; everything saved or sent is in
/// its space.
/// </summary>
public sealed partial class Stage : NetworkObject, I_PropertyClassComponent
{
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
        base.OnCreated();
    }

    protected override void OnStart()
    {
        base.OnStart();
        PlayerManager.Instance.SpawnLocalPlayer();
    }

    /// <summary>The local player stands and can be shown something.</summary>
    public void LocalPlayerReady() => GameManager.Instance.StageIsReady();

    public void SeeThroughDisplayChanged() { }

    public int GetComponentId() => (int)NETWORK_COMPONENT_ID.STAGE_COMPONENT;
    public int GetDataModelVersion() => 1;
    public PROPERTY_METADATA GetMetadataFlagsFor(string propertyKey) => PROPERTY_METADATA.NONE;
    public void OnPropertiesChanged(PropertyTable propertiesThatChanged) { }
    public PropertyTable? PerformDataModelConversion(int oldVersion, PropertyTable oldProperties) => oldProperties;
}
