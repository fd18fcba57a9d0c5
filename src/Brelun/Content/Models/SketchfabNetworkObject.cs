/*
 * Ties a model's id, its animation switch and its collision mode to values shared under fixed
 * keys. The constructor registers them and hands over what answers them: BeginLoading for the id,
 * PlayOrStop for the animation. Older property tables are converted to the present keys, and a
 * model that others can't fetch gets a new id through OfferFile.
 */
using Mode = Brelun.Content.BrelunModel.CollisionMode;

namespace Brelun.Content;

/// <summary>A 3D model, known by its id.</summary>
public sealed partial class SketchfabNetworkObject : LoadedNetworkObject<Brelun3DModel, SketchfabNetworkObject.ObjectState>
{
    /// <summary>
    /// Goes with the keys below: a further key needs a higher number and a step in
    /// PerformDataModelConversion.
    /// </summary>
    private const int k_dataModelVersion = 2;
    internal const string k_modelKey = "S_UID";
    private const string k_animationKey = "S_PA", k_collisionKey = "S_CO";

    private readonly SharedValue<string> m_sketchfabModelId;
    private readonly SharedValue<bool> m_isPlayingAnimation;

    public enum ObjectState { NONE, DOWNLOADING, DECOMPRESSING, LOADING, SUCCESS, ERROR_NOT_AUTHENTICATED, ERROR_NO_INTERNET, ERROR }

    public SketchfabNetworkObject() : base("Sketchfab", ObjectState.SUCCESS, ObjectState.ERROR)
    {
        m_sketchfabModelId = m_shared.Add(k_modelKey, "", BeginLoading);
        m_isPlayingAnimation = m_shared.Add(k_animationKey, false, PlayOrStop);
        ShareCollisionMode(k_collisionKey);
    }

    public override bool UsesExternalDataProviders => true;
    protected override string Source => GetModelId();
    /// <summary>
    /// Only ids of dropped models have a file address; for others this is null.
    /// </summary>
    protected override string? FileAddress => DroppedModels.IsId(GetModelId()) ? DroppedModels.AddressOf(GetModelId()) : null;

    /// <summary>Says which model it shows. To be called before the object first runs.</summary>
    public void InitializeWith(string sketchfabId) => m_sketchfabModelId.Set(sketchfabId);

    public void LocalPlayAnimation(bool doPlay) => m_isPlayingAnimation.Set(doPlay);

    public string GetModelId() => m_sketchfabModelId.Value;
    [Agreed]
    public bool IsPlayingAnimation() => m_isPlayingAnimation.Value;

    public override int GetComponentId() => (int)NETWORK_COMPONENT_ID.SKETCHFAB_MODEL;
    public override int GetDataModelVersion() => k_dataModelVersion;

    /// <summary>Reads older tables: version 0 had no animation yet, version 1 no choice of colliders.</summary>
    public override PropertyTable? PerformDataModelConversion(int oldVersion, PropertyTable oldProperties)
    {
        var converted = new PropertyTable(oldProperties);
        if (oldVersion == 0)
            converted[k_animationKey] = false;
        // Version 0 passes through both steps and gets both keys, version 1 only this one. Version
        // 2 comes out with nothing added.
        if (oldVersion is 0 or 1)
            converted[k_collisionKey] = (int)Mode.BasicBox;
        return converted;
    }

    protected override void OfferFile()
    {
        base.OfferFile();
        string uid = GetModelId();
        if (uid.Length == 0 || !IsPlain(uid))
            return;
        World.Service<UnknownModels>().Offer(uid, brought =>
        {
            // The answer comes after a web request and packing, so the object may be gone or show
            // another model by then. Only if the id is still the one offered is it replaced.
            if (this.IsAlive() && GetModelId() == uid)
                m_sketchfabModelId.Set(brought);
        });
    }

    private void PlayOrStop()
    {
        // The switch can be set before there is a model. Nothing is lost by leaving here, since
        // OnPlaced calls this again.
        if (m_myBrelunModel.OrNull() is not { } model || !model.HasAnimation())
            return;
        if (m_isPlayingAnimation.Value)
            model.PlayAnimation();
        else
            model.StopAnimation();
        // Playing or stopping can change the model's pose, so collider and beacon are adjusted
        // afterwards.
        model.MeshChangedAdjustCollider();
        Get<Interactible>()!.SetBeaconCustomBounds(model.Measure(m_modelContainer.Transform));
    }
}
