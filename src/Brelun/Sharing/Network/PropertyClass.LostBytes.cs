using Platform.Text;

namespace Brelun.Sharing;

/// <summary>
/// Bytes whose sender left too early never come, and would keep everybody from saving for good. Their object is again as
/// it was before; one of which nothing else is known goes.
/// </summary>
public sealed partial class PropertyClass
{
    /// <summary>Gives up bytes that never come, for the one player who knows that nobody has them.</summary>
    internal void EndLostBytes()
    {
        PropertyClassComponent[] incomplete = [.. m_components.Where(component => component.HasLostBytes)];
        if (incomplete.Length == 0)
            return;
        bool isEmpty = IsMakerGone && !HasBytes && Get<NetworkObject>() is not { HasChildren: true };
        m_networkView!.Call(nameof(RPCBytesLost), To.All, isEmpty);
        if (isEmpty && m_networkView.TryTakeOver())
            NetManager.Instance.DestroyNetworkObject(SceneObject);
        else
            Array.ForEach(incomplete, component => component.PutBackLost());
    }

    internal void GiveUpBytesSince(double time) => Array.ForEach(m_components.ToArray(), component => component.GiveUpBytesSince(time));

    internal string Title => Get<NetworkObject>()?.GetTitle() is { Length: > 0 } title ? title.AsLetters() : "A model";

    private bool IsMakerGone => World.Room.FindPlayer(m_networkView!.Maker) is null;

    [RemoteCall]
    private void RPCBytesLost(bool isWhole)
    {
        if (!IsStillLoading)
            return;
        string fate = isWhole ? "is lost: its maker" : "is as before: who changed it";
        FloatingTextManager.Instance.OrNull()?.Display($"{Title} {fate}<br>left while sending it", Transform.Position);
    }
}
