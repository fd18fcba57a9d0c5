namespace Brelun.Sharing;

public sealed partial class NetManager
{
    /// <summary>
    /// Removes an object from every peer. Only the master of its view may; the room's master may ask its owner to. Who that
    /// is while it changes hands, only the order of the room tells.
    /// </summary>
    public void DestroyNetworkObject(SceneObject? goToDestroy)
    {
        if (!goToDestroy.IsAlive())
        {
            Log.Error("destroy a null object?");
            return;
        }
        if (goToDestroy.Get<NetView>() is not { } view)
        {
            goToDestroy.Destroy();
            return;
        }
        if (!MayDestroy(view))
        {
            Log.Error("Received DestroyNetworkObject but I don't have privileges to do so, something is wrong ");
            return;
        }
        if (!view.IsMasterOfView())
        {
            // The owner removes it with all that hangs below it, or nobody does.
            m_myNetview.Call(nameof(MasterSaysDestroy), To.AllThroughServer, view.ViewId);
            return;
        }
        goToDestroy.Get<NetworkObject>()?.OnBeforeNetworkDestroy();
        m_client.Destroy(view);
    }

    /// <summary>Whether this peer may remove the object, by itself or by asking the owner.</summary>
    internal bool MayDestroy(NetView view) => IsMasterClient || view.IsMasterOfView();

    [RemoteCall(OnlyFromMaster = true)]
    private void MasterSaysDestroy(int netViewId)
    {
        if (FindNetviewById(netViewId) is not { } view)
            Log.Warning("Got MasterSaysDestroy but the view was null, Have i already been destroyed?");
        else if (view is { IsMine: true, AllowsTakeover: true })
        {
            World.Service<Handiwork>().WarnOf(view, Handiwork.DEED.CHANGED);
            DestroyNetworkObject(view.SceneObject);
        }
    }
}
