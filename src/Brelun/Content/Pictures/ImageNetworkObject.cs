using Brelun.Content.Cloud;
using Mode = Brelun.Content.BrelunModel.CollisionMode;

namespace Brelun.Content;

/// <summary>
/// A picture or GIF that everybody in the room sees. Peers share its address only: each finds the file in its own cache or
/// fetches it, once for all objects that show the same.
/// </summary>
public sealed partial class ImageNetworkObject : ContentNetworkObject, I_PropertyClassComponent
{
    private readonly SharedValues m_shared;
    private readonly SharedValue<string> m_imageURL;
    private readonly SharedValue<Mode> m_collisionMode;

    /// <summary>It was made here and now: its first size is up to this program.</summary>
    private bool m_isNew;

    public ImageNetworkObject()
    {
        m_shared = new SharedValues(this);
        m_imageURL = m_shared.Add("I_URL", "", BeginLoading);
        m_collisionMode = m_shared.Add("I_CO", Mode.None, _ => MakeColliders());
    }

    public override bool ModelIsReady => m_currentState == ObjectState.SUCCESS;
    public override int GetTriangleCount() => 2;
    protected override string? FileAddress => m_imageURL.Value;

    public override long GetMemoryUse()
    {
        if (m_myBrelunModel.OrNull() is { } model)
            return model.GetMemoryUse();
        Log.Error("can't give you memory use without a model");
        return 0;
    }

    /// <summary>Before the object first runs.</summary>
    public void InitializeWith(string url) => m_imageURL.Set(url);

    public void LocalSetCollisionMode(Mode mode) => m_collisionMode.Set(mode);

    protected override void OnCreated()
    {
        base.OnCreated();
        if (!m_shared.Join())
            Log.Error("ERROR: Image network object missing propertyclass");
    }

    protected override void OnStart()
    {
        base.OnStart();
        Get<Interactible>()!.GetBeacon()!.AddOperationSupport(Beacon.SUPPORTED_OPERATIONS.EDIT_3D_MODEL);
        m_isNew = IsNetworkViewMine && !m_shared.AreShared;
        ShowFrame();
        if (m_isNew && m_imageURL.Value.Length == 0)
            Log.Error("Image network object was never initialized!");
        else
            m_shared.ShareFirst();
    }

    protected override void OnDestroyed()
    {
        m_shared.Leave();
        CloudManager.Instance.OrNull()?.CancelCloudRequest(m_currentDownloadImageRequest);
        if (!LeaveDirector())
            m_myBrelunModel?.ReleaseResources();
        base.OnDestroyed();
    }

    public int GetComponentId() => (int)NETWORK_COMPONENT_ID.IMAGE_MODEL;
    public int GetDataModelVersion() => 0;
    public PROPERTY_METADATA GetMetadataFlagsFor(string propertyKey) => PROPERTY_METADATA.NONE;
    public void OnPropertiesChanged(PropertyTable propertiesThatChanged) => m_shared.Take(propertiesThatChanged);
    public PropertyTable? PerformDataModelConversion(int oldVersion, PropertyTable oldProperties) => oldProperties;
}
