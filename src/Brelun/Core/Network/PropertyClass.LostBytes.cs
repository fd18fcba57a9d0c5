namespace Brelun.Core;

/// <summary>
/// Bytes whose sender left too early never come. Their object would keep everybody from saving for good, so it goes.
/// </summary>
public sealed partial class PropertyClass
{
    /// <summary>Seconds; what has come is handed over a frame later.</summary>
    private const float k_timeToTake = 0.2f;

    /// <summary>For the master, when the object's owner has left.</summary>
    internal void AskForLastBytes()
    {
        if (IsStillLoading)
            m_networkView!.Call(nameof(RPCLastBytesSent), To.AllThroughServer);
    }

    /// <summary>It follows all bytes that the relay had.</summary>
    [RemoteCall(Bulk = true)]
    private void RPCLastBytesSent(Sender sender)
    {
        if (NetManager.Instance.IsFromMaster(sender))
            After(k_timeToTake, EndUnlessComplete);
    }

    internal void GiveUpBytesSince(double time) => Array.ForEach(m_components.ToArray(), component => component.GiveUpBytesSince(time));

    private void EndUnlessComplete()
    {
        if (!IsStillLoading)
            return;
        string name = Get<NetworkObject>()?.GetTitle() is { Length: > 0 } title ? title : "A model";
        FloatingTextManager.Instance.OrNull()?.Display($"{name} is lost: its maker<br>left while sending it", Transform.Position);
        if (NetManager.Instance.IsMasterClient)
            NetManager.Instance.DestroyNetworkObject(SceneObject);
    }
}
