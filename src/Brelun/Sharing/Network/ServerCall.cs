using Platform.Rooms.Wire;

namespace Brelun.Sharing;

/// <summary>Finds out whether somebody keeps rooms at an address, while the present room goes on.</summary>
internal sealed class ServerCall : I_LinkListener, IDisposable
{
    private readonly World m_world;
    private readonly I_RoomLink m_link;

    internal ServerCall(World world, string address)
    {
        m_world = world;
        m_link = world.Room.Network.Connect(address, AppVersion.Text, this);
    }

    /// <summary>None when the server is there; null as long as nothing is known.</summary>
    internal RoomFailure? Answer { get; private set; }

    /// <summary>Looks for the answer. To be called in every frame until there is one.</summary>
    internal void Poll() => m_link.Poll(m_world.Clock.Time);

    public void Dispose() => m_link.Dispose();

    void I_LinkListener.OnOpened() => Answer = RoomFailure.None;
    void I_LinkListener.OnMessage(Lane lane, ReadOnlySpan<byte> message) { }
    void I_LinkListener.OnClosed(RoomFailure reason, string text) => Answer ??= reason;
}
