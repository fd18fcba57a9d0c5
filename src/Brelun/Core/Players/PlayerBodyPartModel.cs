/*
 * Keeps a body part model known to the player manager from its start to its destruction, under the
 * number of the player who owns its network view. The template supplies the view, the properties
 * and this component; the calls about grabbing and the tractor beam change nothing here.
 */
namespace Brelun.Core;

/// <summary>A user's hand as everybody sees it.</summary>
[Pending]
public sealed class PlayerBodyPartModel : NetworkObject
{
    private int m_ownerPlayerId;

    [Template("Items/BodyPartmodel")]
    private static void Build(BuildScope scope)
    {
        scope.Add<NetView>(view => view.AllowsTakeover = false);
        scope.Add<PropertyClass>();
        scope.Add<PlayerBodyPartModel>();
    }

    protected override void OnStart()
    {
        base.OnStart();
        // 0 stands for a model without a view or an owner. It is set before the manager hears of
        // the model, so GetOwnerId already answers inside BodyPartModelSpawned.
        m_ownerPlayerId = m_networkView?.Owner?.Number ?? 0;
        PlayerManager.Instance.BodyPartModelSpawned(this);
    }

    protected override void OnDestroyed()
    {
        // The manager may have gone first; then there is nobody to tell.
        PlayerManager.Instance.OrNull()?.BodyPartModelDespawned(this);
        base.OnDestroyed();
    }

    /// <summary>Number of the player it belongs to; known from its start on.</summary>
    public int GetOwnerId() => m_ownerPlayerId;

    public void ConfigureWith(BPNode node) { }
    public void BodyPartInputTypeChangedLocal() { }
    public void SetActiveState(bool isActive) { }
    public void SetIsGrabbingLocal(bool isGrabbing) { }
    public void PhysicsObjectSpawningAt(Vector3 worldPosition) { }
    public bool IsTractorBeamEngaged() => false;
    public void EngageTractorBeam(Vector3 targetPos) { }
    public void TractorBeamShouldPlaySound(bool shouldPlay) { }
    public void ChangeTractorBeamColor(bool useDefaultColor) { }
    public void EndTractorBeam() { }
}
