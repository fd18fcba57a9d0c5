using Platform.Rooms;
using Platform.Rooms.Udp;

namespace Platform.Tests.Rooms;

/// <summary>A relay in memory or on a real socket, with or without loss: the test sees no difference.</summary>
internal sealed class RelayFixture : IDisposable
{
    private readonly UdpRelay? m_udp;
    private readonly LossyWire? m_wire;
    private readonly MemoryRelay? m_memory;

    public RelayFixture(bool isReal, double loss, RelayLimits? limits = null, TimeProvider? clock = null)
    {
        if (!isReal)
        {
            m_memory = new MemoryRelay { Loss = loss, Delay = 0.01 };
            return;
        }
        m_udp = new UdpRelay(0, limits, clock);
        m_wire = new LossyWire(m_udp.Port, loss);
    }

    public string Address => $"localhost:{m_wire?.Port}";
    public UdpRelay Udp => m_udp!;
    public LossyWire Wire => m_wire!;

    public void Connect(World world, string version = "1")
    {
        if (m_memory is not null)
            world.Room.Network = m_memory;
        world.Room.Connect(Address, version);
    }

    /// <summary>Lets the relay work; on real sockets that takes real time.</summary>
    public void Step()
    {
        if (m_udp is null)
            return;
        m_udp.Step();
        Thread.Sleep(2);
    }

    public void StopServer() => m_udp!.Dispose();

    public void Dispose()
    {
        m_wire?.Dispose();
        m_udp?.Dispose();
    }
}
