using Platform.Rooms;
using Platform.Rooms.Wire;

namespace Brelun.Tests.Sharing;

/// <summary>Lets a test speak in the name of a client, and say what no program would.</summary>
/// <param name="listens">Only then it can be heard what the others say.</param>
internal sealed class OpenNetwork(I_RoomNetwork network, bool listens = false) : I_RoomNetwork
{
    private int m_lastView = 60_000;

    public I_RoomLink? Last { get; private set; }

    /// <summary>What the others say is written down there.</summary>
    public List<(Lane Lane, byte[] Bytes)>? Heard { get; set; }

    public I_RoomLink Connect(string address, string version, I_LinkListener listener) =>
        Last = network.Connect(address, version, listens ? new Ear(this, listener) : listener);

    internal void Send(WireWriter message, Lane lane = Lane.Ordered) => Last!.Send(lane, message.ToArray());

    internal void Call(World speaker, int view, string method, params object?[] arguments) => CallOn(Lane.Ordered, speaker, view, method, arguments);

    internal void CallOn(Lane lane, World speaker, int view, string method, params object?[] arguments)
    {
        WireWriter call = new WireWriter().Begin(Message.Call).Number(view).Byte((byte)CallTarget.Others).Text(method);
        speaker.Room.Values.Encode(arguments, call);
        Send(call, lane);
    }

    /// <summary>Says something that only one of the others hears.</summary>
    internal void Whisper(World speaker, World listener, int view, string method, params object?[] arguments)
    {
        WireWriter call = new WireWriter().Begin(Message.Call).Number(view).Byte((byte)CallTarget.One).Number(listener.Room.LocalPlayer.Number).Text(method);
        speaker.Room.Values.Encode(arguments, call);
        Send(call);
    }

    /// <summary>Answers its view.</summary>
    internal int Make(World speaker, string path, ViewKind kind, InternalItems item)
    {
        int id = speaker.Room.LocalPlayer.Number * Protocol.ViewsPerPlayer + m_lastView++;
        WireWriter order = new WireWriter().Begin(Message.Instantiate).Number(id).Byte((byte)kind).Number(100).Text(path)
            .Vector(Vector3.Zero).Quaternion(Quaternion.Identity);
        speaker.Room.Values.Encode(new object?[] { new SpawnData { itemId = (int)item, itemType = (int)ItemType.Internal } }, order);
        Send(order);
        return id;
    }

    /// <summary>Takes the speaker's player away and makes it anew. Answers its view.</summary>
    internal int RemakePlayer(World speaker, int view)
    {
        Send(new WireWriter().Begin(Message.Destroy).Number(view));
        return Make(speaker, "Items/Playerprefab", ViewKind.Fixed, InternalItems.Playerprefab);
    }

    private sealed class Ear(OpenNetwork network, I_LinkListener listener) : I_LinkListener
    {
        public void OnOpened() => listener.OnOpened();
        public void OnClosed(RoomFailure reason, string text) => listener.OnClosed(reason, text);

        public void OnMessage(Lane lane, ReadOnlySpan<byte> message)
        {
            network.Heard?.Add((lane, message.ToArray()));
            listener.OnMessage(lane, message);
        }
    }
}
