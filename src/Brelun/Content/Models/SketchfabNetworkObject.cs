using Mode = Brelun.Content.BrelunModel.CollisionMode;

namespace Brelun.Content;

/// <summary>
/// A 3D model that everybody in the room sees. Peers share its id only: each finds the model in its own cache or fetches it,
/// once for all objects that show the same.
/// </summary>
public sealed partial class SketchfabNetworkObject : ContentNetworkObject, I_PropertyClassComponent
{
    private const int k_dataModelVersion = 2;
    internal const string k_modelKey = "S_UID";
    private const string k_animationKey = "S_PA", k_collisionKey = "S_CO";

    private readonly SharedValues m_shared;
    private readonly SharedValue<string> m_sketchfabModelId;
    private readonly SharedValue<bool> m_isPlayingAnimation;
    private readonly SharedValue<Mode> m_collisionMode;

    /// <summary>It was made here and now: its first size is up to this program.</summary>
    private bool m_isNew;

    public SketchfabNetworkObject()
    {
        m_shared = new SharedValues(this);
        m_sketchfabModelId = m_shared.Add(k_modelKey, "", BeginLoading);
        m_isPlayingAnimation = m_shared.Add(k_animationKey, false, PlayOrStop);
        m_collisionMode = m_shared.Add(k_collisionKey, Mode.None, _ => MakeColliders());
    }

    public override bool ModelIsReady => m_currentState == ObjectState.SUCCESS;
    public override bool UsesExternalDataProviders => true;
    protected override string? FileAddress => DroppedModels.IsId(GetModelId()) ? DroppedModels.AddressOf(GetModelId()) : null;

    /// <summary>Before the object first runs.</summary>
    public void InitializeWith(string sketchfabId) => m_sketchfabModelId.Set(sketchfabId);

    public void LocalPlayAnimation(bool doPlay) => m_isPlayingAnimation.Set(doPlay);
    public void LocalSetCollisionMode(Mode aMode) => m_collisionMode.Set(aMode);

    public string GetModelId() => m_sketchfabModelId.Value;
    public bool IsPlayingAnimation() => m_isPlayingAnimation.Value;
    public Mode GetCollisionMode() => m_collisionMode.Value;

    protected override void OnCreated()
    {
        base.OnCreated();
        if (!m_shared.Join())
            Log.Error("ERROR: Sketchfab network object missing propertyclass");
    }

    protected override void OnStart()
    {
        base.OnStart();
        Get<Interactible>()!.GetBeacon()!.AddOperationSupport(Beacon.SUPPORTED_OPERATIONS.EDIT_3D_MODEL);
        m_isNew = IsNetworkViewMine && !m_shared.AreShared;
        ShowFrame();
        if (m_isNew && GetModelId().Length == 0)
        {
            Log.Error("Sketchfab network object was never initialized!");
            m_shared.SendNow([]);
        }
        else
            m_shared.ShareFirst();
    }

    protected override void OnDestroyed()
    {
        m_shared.Leave();
        EndLoading();
        base.OnDestroyed();
    }

    public int GetComponentId() => (int)NETWORK_COMPONENT_ID.SKETCHFAB_MODEL;
    public int GetDataModelVersion() => k_dataModelVersion;
    public PROPERTY_METADATA GetMetadataFlagsFor(string propertyKey) => PROPERTY_METADATA.NONE;
    public void OnPropertiesChanged(PropertyTable propertiesThatChanged) => m_shared.Take(propertiesThatChanged);

    /// <summary>Version 0 had no animation yet, version 1 no choice of colliders.</summary>
    public PropertyTable? PerformDataModelConversion(int oldVersion, PropertyTable oldProperties)
    {
        var converted = new PropertyTable(oldProperties);
        if (oldVersion == 0)
            converted[k_animationKey] = false;
        if (oldVersion is 0 or 1)
            converted[k_collisionKey] = (int)Mode.BasicBox;
        return converted;
    }

    private void PlayOrStop()
    {
        if (m_myBrelunModel.OrNull() is not { } model || !model.HasAnimation())
            return;
        if (m_isPlayingAnimation.Value)
            model.PlayAnimation();
        else
            model.StopAnimation();
    }

    private void MakeColliders() => m_myBrelunModel.OrNull()?.SetCollisionMode(m_collisionMode.Value);
}
