/*
 * Checks that RelayAddress splits text into host and port or turns it down, and that a room
 * connects over IPv6 to a UdpRelay which the waiting loop itself has to step.
 */
using System.Net.Sockets;
using Platform.Rooms.Udp;

namespace Platform.Tests.Rooms;

public sealed class RelayAddressTests : RoomTest
{
    /// <summary>
    /// Text without a port gets 5058. "::1" is all host despite its colons; brackets are what sets
    /// a port apart from such an address.
    /// </summary>
    [Theory]
    [InlineData("club.example", "club.example", 5058)]
    [InlineData("my_pc:6000", "my_pc", 6000)]
    [InlineData("10.0.0.1:6000", "10.0.0.1", 6000)]
    [InlineData("::1", "::1", 5058)]
    [InlineData("[::1]", "::1", 5058)]
    [InlineData("[2001:db8::7]:6000", "2001:db8::7", 6000)]
    public void Names_and_addresses_are_read_with_and_without_a_port(string text, string host, int port)
    {
        RelayAddress address = RelayAddress.Read(text);
        Assert.Equal(new RelayAddress(host, port), address);
        // Both written forms must read back to an equal address, IPv6 hosts with their colons
        // included.
        Assert.Equal(address, RelayAddress.Read(address.ToString()));
        Assert.Equal(address, RelayAddress.Read(address.ShortText));
    }

    [Theory]
    [InlineData("")]
    [InlineData(":6000")]
    [InlineData("host:")]
    [InlineData("host:0")]
    [InlineData("host:70000")]
    [InlineData("host:port")]
    [InlineData("host/path")]
    [InlineData("user@host")]
    [InlineData("two words")]
    public void What_is_no_address_is_none(string text) => Assert.False(RelayAddress.TryRead(text, out _));

    [Fact]
    public void Rooms_are_reached_over_IPv6_too()
    {
        Assert.SkipUnless(Socket.OSSupportsIPv6, "This machine has no IPv6");
        using var relay = new UdpRelay(0);
        World world = AddPeer();
        world.Room.Network = new UdpNetwork();
        world.Room.Connect($"[::1]:{relay.Port}", "1");
        Until(() => world.Room.IsConnected, () =>
        {
            relay.Step();
            Thread.Sleep(2);
        });
    }
}
