/*
 * Lets the owner of an object, or any code when it has no view, add and remove components while it
 * lives, and tells the other peers the ids. A change goes through SetAttachments, which sends the
 * whole new list and applies it here at once; other peers get it in AttachmentsChangedRPC. Both
 * ways end in TakeAttachments, which compares the list with m_currentAttachments and adds or
 * removes only the difference. The array is replaced by a new one, not edited in place.
 */
namespace Brelun.Sharing;

public partial class NetworkObject
{
    private int[] m_currentAttachments = [];
    private RoomOrder m_attachmentOrder;
    private readonly OnceAFrame m_attaching = new();

    /// <summary>Adds a component to this object on every peer; null when that is refused.</summary>
    public Component? AttachComponent(NETWORK_COMPONENT_ID componentId)
    {
        if (!MayChangeAttachments("attach", componentId))
            return null;
        if (IsComponentAttached(componentId))
        {
            Log.Error($"Attempted to attach component already attached! {componentId}");
            return null;
        }
        World.Service<Handiwork>().Note(Handiwork.DEED.CHANGED, m_networkView);
        SetAttachments([.. m_currentAttachments, (int)componentId]);
        return FindAttached((int)componentId);
    }

    public void DetachComponent(NETWORK_COMPONENT_ID componentId)
    {
        if (!MayChangeAttachments("detach", componentId))
            return;
        if (IsComponentAttached(componentId))
            SetAttachments(Array.FindAll(m_currentAttachments, id => id != (int)componentId));
        else
            Log.Error($"Attempted to detach component that wasn't attached {componentId}");
    }

    /// <summary>
    /// A component that the object had from the start counts too, although its id isn't on the
    /// list. An id outside the spec list makes the lookup throw.
    /// </summary>
    public bool IsComponentAttached(NETWORK_COMPONENT_ID componentId)
    {
        if (FindAttached((int)componentId) is not null)
            return true;
        if (!m_currentAttachments.Contains((int)componentId))
            return false;
        Log.Warning("This is odd, component is on the attachment list but not added as a component. Make sure this is ok");
        return true;
    }

    protected virtual void OnComponentAttachmentsChanged() { }

    private bool MayChangeAttachments(string what, NETWORK_COMPONENT_ID componentId)
    {
        // Without a view there is no owner to ask, so the change is allowed and stays local.
        if (m_networkView.OrNull() is null or { IsMine: true })
            return true;
        Log.Error($"Attempted to {what} component but I'm not the owner of the view!!! {componentId}");
        return false;
    }

    private void SetAttachments(int[] componentIds)
    {
        if (m_networkView.OrNull() is { } view)
            m_attachmentOrder.Send(view, nameof(AttachmentsChangedRPC), componentIds);
        TakeAttachments(componentIds);
    }

    [RemoteCall(ForNewcomers = true)]
    private void AttachmentsChangedRPC(int[] componentIds, Sender sender)
    {
        // The order is asked only for a believed sender, so a call from anybody else leaves it
        // untouched.
        if (!m_networkView!.Believes(sender) || !m_attachmentOrder.Takes(sender))
            return;
        m_attaching.Do(() => TakeAttachmentsOfOthers(componentIds), After);
        m_networkView.RepeatForNewcomers(TellAttachments);
    }

    /// <summary>
    /// While an own list is still on its way, that of others is passed over. The check is made when
    /// the action runs, not when the call comes in.
    /// </summary>
    private void TakeAttachmentsOfOthers(int[] componentIds)
    {
        if (!m_attachmentOrder.HasSent)
            TakeAttachments(componentIds);
    }

    private void TellAttachments(Player newcomer)
    {
        m_networkView!.RPC_Player(nameof(AttachmentsChangedRPC), newcomer, m_currentAttachments);
        if (!m_networkView.IsMasterOfView())
            return;
        m_networkView.RepeatState();
        // It may have moved since with its group.
        Get<Interactible>()?.ShareWhereItIs();
    }

    /// <summary>
    /// With 3 and 5 attached, an incoming 5, 7, 7 becomes 5, 7 if both may be attached: 3 goes, 7
    /// is added once, and 5 is left as it is. IsAttachable is asked before FindAttached, which
    /// would throw on an unknown id.
    /// </summary>
    private void TakeAttachments(int[] componentIds)
    {
        int[] before = m_currentAttachments;
        int refused = Array.FindIndex(componentIds, id => !IsAttachable(id));
        if (refused >= 0)
            Log.Error($"Component id {componentIds[refused]} can't be attached to {SceneObject.Name}");
        // What it has from the start is no attachment, whatever others say: it would have two of them.
        int[] wanted = [.. componentIds.Where(id => IsAttachable(id) && (before.Contains(id) || FindAttached(id) is null)).Distinct()];
        foreach (int id in before.Except(wanted))
            RemoveAttached(id);
        foreach (int id in wanted.Except(before))
            (SceneObject.Add(NetworkComponentSpecList.Instance.GetComponentSystemType(id)) as I_NetworkComponent)?.OnComponentAttached();
        // Only ids that passed the filter are stored, and before the hook runs, so that an
        // override already sees the new list.
        m_currentAttachments = wanted;
        OnComponentAttachmentsChanged();
    }

    /// <summary>
    /// A peer or a file may name any number: only what is made to be attached may be added, and never to people or to the stage,
    /// which would fall with all that stands there.
    /// </summary>
    private bool IsAttachable(int componentId) =>
        this is not Stage && !IsPartOfPerson && NetworkComponentSpecList.Instance.IsAttachable(componentId);

    /// <summary>
    /// The cast below holds because ids reach the list only through IsAttachable, which asks for
    /// I_NetworkComponent.
    /// </summary>
    private void RemoveAttached(int componentId)
    {
        if (FindAttached(componentId) is not { } component)
        {
            Log.Error("How do we have an attachmentId in our m_currentAttachments that doesn't really have it's component added?");
            return;
        }
        ((I_NetworkComponent)component).OnBeforeCompomentDestroy();
        // The next one may come in the same frame.
        component.DestroyNow();
    }

    private Component? FindAttached(int componentId)
    {
        Type type = NetworkComponentSpecList.Instance.GetComponentSystemType(componentId);
        foreach (Component component in SceneObject.Components)
            if (type.IsInstanceOfType(component))
                return component;
        return null;
    }
}
