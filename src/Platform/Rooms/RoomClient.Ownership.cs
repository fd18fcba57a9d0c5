/*
 * Changes who owns a view: at once when the local player takes it, otherwise when the relay
 * announces it. Both ways end in SetOwner, where an announcement of the owner already set does
 * nothing, and one that names somebody else undoes a takeover.
 */
using Platform.Rooms.Wire;

namespace Platform.Rooms;

public sealed partial class RoomClient
{
    internal void TakeOver(RoomView view)
    {
        if (view.IsMine || !MayChangeOwner(view))
            return;
        // The request goes first because it reads view.Owner: after SetOwner it would name the
        // local player as the owner known here.
        RequestOwner(view, LocalPlayer);
        SetOwner(view, LocalPlayer);
    }

    internal void GiveTo(RoomView view, RoomPlayer player)
    {
        if (player.IsLocal)
            TakeOver(view);
        else if (view.Owner != player && MayChangeOwner(view))
            RequestOwner(view, player);
    }

    private static bool MayChangeOwner(RoomView view)
    {
        if (view.AllowsTakeover || view.Owner is null)
            return true;
        Log.Error($"{view} stays with its owner");
        return false;
    }

    /// <summary>Asks the relay to give an object to a player. It names the owner known here, so that the relay sees who was too late.</summary>
    private void RequestOwner(RoomView view, RoomPlayer player)
    {
        if (IsInRoom)
            Queue(m_message.Begin(Message.Owner).Number(view.ViewId).Number(view.Owner?.Number ?? 0).Number(player.Number));
    }

    private void ReceiveOwner(int viewId, int number)
    {
        // A number that no player has, such as 0, leaves the view without an owner.
        if (FindView(viewId) is { } view)
            SetOwner(view, FindPlayer(number));
    }

    private void SetOwner(RoomView view, RoomPlayer? owner)
    {
        RoomPlayer? before = view.Owner;
        if (before == owner)
            return;
        view.Owner = owner;
        // This also empties the last state sent, so that a new local owner sends its first one
        // even if the bytes are the same.
        view.ForgetStates();
        TellNow(RoomListener.OwnershipTransferred(view, before));
    }
}
