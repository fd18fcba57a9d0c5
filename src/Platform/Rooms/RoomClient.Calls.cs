using Platform.Rooms.Wire;

namespace Platform.Rooms;

public sealed partial class RoomClient
{
    /// <summary>Seconds after one's arrival in which others may still be telling how things stood before, also over a slow line.</summary>
    private const double k_timeToHearAll = 120;

    /// <summary>
    /// What this player calls on all through the relay, and hears again. Nothing else comes in his name: whoever keeps the room could say that he clears it.
    /// </summary>
    private readonly HashSet<RemoteMethod> m_comingBack = [];

    private double m_entered;

    internal void Call(RoomView view, string name, To to, object?[] arguments)
    {
        arguments = AsList(arguments);
        if (FindHandler(view, name) is not var (component, method))
        {
            Log.Error($"{view} has no remote call {name}");
            return;
        }
        // First on its way, then run here: calls made inside must follow this one everywhere.
        bool isShared = IsInRoom && !IsOffline && view.ViewId != 0;
        if (to == To.AllThroughServer)
            m_comingBack.Add(method);
        if (isShared)
            SendCall(view, method, to == To.AllThroughServer ? CallTarget.All : CallTarget.Others, null, arguments);
        if (to == To.All || (to == To.AllThroughServer && !isShared))
            Run(component, method, arguments, new Sender(LocalPlayer.Number));
    }

    internal void Call(RoomView view, string name, RoomPlayer player, object?[] arguments)
    {
        arguments = AsList(arguments);
        if (FindHandler(view, name) is not var (component, method))
            Log.Error($"{view} has no remote call {name}");
        else if (player.IsLocal)
            Run(component, method, arguments, new Sender(LocalPlayer.Number));
        else if (!method.IsToldAlone)
            Log.Error($"{name} of {view} is for everybody");
        else if (m_players.Contains(player))
            SendCall(view, method, CallTarget.One, player, arguments);
    }

    private void SendCall(RoomView view, RemoteMethod method, CallTarget target, RoomPlayer? player, object?[] arguments)
    {
        m_message.Begin(Message.Call).Number(view.ViewId).Byte((byte)target);
        if (player is not null)
            m_message.Number(player.Number);
        m_message.Text(method.Name);
        Values.Encode(arguments, m_message);
        Queue(m_message, method.IsBulk ? Lane.Bulk : Lane.Ordered);
    }

    private void ReceiveCall(WireReader reader, bool isWhisper)
    {
        var sender = new Sender(reader.Number(), isWhisper);
        int viewId = reader.Number();
        string name = reader.Text();
        if (FindView(viewId) is not { } view)
            throw new InvalidDataException($"{name} is for view {viewId}, which isn't here");
        if (FindHandler(view, name) is not var (component, method))
            throw new InvalidDataException($"{view} has no remote call {name}");
        if (sender.PlayerNumber == LocalPlayer.Number && !m_comingBack.Contains(method))
            throw new InvalidDataException($"Nobody here has called {name}");
        if (!MayCall(view, method, sender))
            throw new InvalidDataException($"Player {sender.PlayerNumber} may not call {name} of {view}");
        // No fault: a newcomer is told of everything, also of what was made just after he came.
        if (isWhisper && !HearsWhisper(view, method))
            return;
        if (Values.Decode(reader.Rest.ToArray()) is not object?[] arguments || !method.Accepts(arguments))
            throw new InvalidDataException($"The arguments of {name} don't fit");
        Run(component, method, arguments, sender);
    }

    /// <summary>
    /// Only newcomers are told alone how things stand that were there before them: anybody else would have another scene than the others. Bytes go by their hash,
    /// and of what nobody may take over only its owner speaks.
    /// </summary>
    private bool HearsWhisper(RoomView view, RemoteMethod method) =>
        method.IsOfCaller || method.IsBulk
        || (method.IsToldAlone && !(view.IsKnownFromStart && view.AllowsTakeover) && m_world.Clock.UnscaledTime < m_entered + k_timeToHearAll);

    /// <summary>Of people, the master may change no more than anybody else: he could take their hands away.</summary>
    private bool MayCall(RoomView view, RemoteMethod method, Sender sender)
    {
        bool isMaster = sender.PlayerNumber == Master?.Number;
        return method.IsOnlyForMaster
            ? isMaster
            : view.AllowsTakeover || sender.PlayerNumber == view.Owner?.Number || (isMaster && (view.IsLasting || view.Owner is null));
    }

    private static void Run(Component component, RemoteMethod method, object?[] arguments, Sender sender)
    {
        try
        {
            method.Invoke(component, arguments, sender);
        }
        catch (Exception e)
        {
            Log.Error($"{component} failed in {method.Name}", e);
        }
    }

    private static (Component, RemoteMethod)? FindHandler(RoomView view, string name)
    {
        foreach (Component component in view.SceneObject.Components)
            if (RemoteMethod.Of(component.GetType()).TryGetValue(name, out RemoteMethod? method))
                return (component, method);
        return null;
    }
}
