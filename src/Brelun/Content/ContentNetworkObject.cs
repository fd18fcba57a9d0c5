using Brelun.Content.Cloud;
using Brelun.Physics;

namespace Brelun.Content;

/// <summary>An object that shows a loaded model, which it keeps on its own layer and of its own material.</summary>
public abstract class ContentNetworkObject : NetworkObject, I_BeforeSaveHook, I_KeepHook
{
    private PhysicMaterial? m_modelPhysicsMaterial;

    public override bool HasModel => true;
    public override bool ModelCanHavePhysics => m_myModel.OrNull()?.ModelCanHavePhysics() ?? false;

    /// <summary>Where everybody finds the file, if it is one that somebody brought.</summary>
    protected virtual string? FileAddress => null;

    public virtual void OnBeforeSaveDataEvent() => SharedFiles.Instance.Keep(FileAddress);

    public bool PrepareToBeKept()
    {
        SharedFiles.Instance.Keep(FileAddress);
        return true;
    }

    [Notice]
    protected virtual void OnServicesChanged() => OfferIfHere();

    /// <summary>
    /// What is in the room must be where the others ask for it. The file may be at somebody else's than the thing: at whoever brought it,
    /// when others have put the scene back.
    /// </summary>
    protected void OfferIfHere()
    {
        if (IsNetworkViewMine)
            OfferFile();
        else if (SharedFiles.Instance.HasOwn(FileAddress))
            SharedFiles.Instance.Offer(FileAddress);
    }

    protected virtual void OfferFile() => SharedFiles.Instance.Offer(FileAddress);

    /// <summary>Takes over a loaded model, before that gets its colliders.</summary>
    protected void TakeModel(BrelunModel model)
    {
        SetModel(model);
        model.SetCollisionLayer(GetCollisionLayer());
        model.SetPhysicMaterial(m_modelPhysicsMaterial ??= GameManager.Instance.GetDefaultPhysicsMaterial());
    }

    protected override void OnCollisionLayerChanged()
    {
        base.OnCollisionLayerChanged();
        m_myModel.OrNull()?.SetCollisionLayer(GetCollisionLayer());
    }

    protected override void OnComponentAttachmentsChanged()
    {
        base.OnComponentAttachmentsChanged();
        if (Get<PhysicMaterialComponent>() is not { } surface)
            return;
        m_modelPhysicsMaterial = surface.GetMaterial();
        m_myModel.OrNull()?.SetPhysicMaterial(m_modelPhysicsMaterial);
    }
}
