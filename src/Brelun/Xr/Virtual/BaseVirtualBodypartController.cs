namespace Brelun.Xr;

/// <summary>Owns a pointer that has no device of its own but belongs to a hand, and answers for it.</summary>
public abstract class BaseVirtualBodypartController : Component
{
    /// <summary>Makes an object with a <see cref="BodyPartVirtual"/>.</summary>
    [Authored] public Template m_virtualBodyPartPrefab = null!;

    protected BodyPart? m_masterBodyPart { get; private set; }
    protected BodyPartVirtual? m_virtualBodyPart { get; private set; }
    public BPNode m_virtualBodyPartNode { get; private set; } = BPNode.None;

    /// <summary>The slots of the pointers that belong to the left and the right hand.</summary>
    protected abstract (BPNode Left, BPNode Right) Slots { get; }

    /// <summary>Takes the pointer along, which stands by itself and would stay behind.</summary>
    protected override void OnDestroyed() => m_virtualBodyPart.OrNull()?.SceneObject.Destroy();

    public virtual void ConfigureWith(BodyPart myBodypart)
    {
        m_masterBodyPart = myBodypart;
        // It goes with a player who leaves.
        m_virtualBodyPart = m_virtualBodyPart.OrNull() ?? World.Instantiate(m_virtualBodyPartPrefab).Get<BodyPartVirtual>()!;
        m_virtualBodyPartNode = GetVirtualBodyPartNodeFromMaster(myBodypart.m_bodyPartNode);
        m_virtualBodyPart.SetActiveState(myBodypart.GetActiveState());
    }

    /// <summary>Switches the pointer. It is never active while its hand is not.</summary>
    public virtual void SetActiveState(bool isActive)
    {
        isActive = isActive && (m_masterBodyPart.OrNull()?.GetActiveState() ?? true);
        SceneObject.SetActive(isActive);
        if (m_virtualBodyPart.OrNull() is { } part)
            part.SetActiveState(isActive);
        else
            Log.Error("no m_virtualBodyPart!");
    }

    public bool IsRegisteredToPlayer() => m_virtualBodyPartNode != BPNode.None && LocalPlayer?.GetBodyPart(m_virtualBodyPartNode) is not null;

    public void RegisterBodypartToPlayer()
    {
        if (m_virtualBodyPartNode == BPNode.None)
            return;
        if (IsRegisteredToPlayer())
        {
            Log.Error($"why were we already registered to player? {m_virtualBodyPartNode}");
            UnregisterBodypartFromPlayer();
        }
        LocalPlayer?.AddVirtualBodyPart(m_virtualBodyPart, m_virtualBodyPartNode);
    }

    public void UnregisterBodypartFromPlayer()
    {
        if (IsRegisteredToPlayer())
            LocalPlayer!.RemoveBodyPart(m_virtualBodyPartNode);
    }

    private BPNode GetVirtualBodyPartNodeFromMaster(BPNode masterBodypart)
    {
        switch (masterBodypart)
        {
            case BPNode.LeftHand: return Slots.Left;
            case BPNode.RightHand: return Slots.Right;
            default:
                Log.Error($"I don't know how to add a virtual bodypart for handui in bodypart: {masterBodypart}");
                return BPNode.None;
        }
    }

    private static Player? LocalPlayer => PlayerManager.Instance.OrNull()?.GetLocalPlayer();
}
