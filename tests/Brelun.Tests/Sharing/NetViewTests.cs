using Platform.Rooms;

namespace Brelun.Tests.Sharing;

public sealed class NetViewTests : RoomTest
{
    private sealed class Part : I_DataStreamComponent
    {
        public bool IsReady { get; set; }
        public int Value { get; set; }

        public bool ReadyToWrite() => IsReady;
        public void OnDataStreamSerialize(StateWriter stream) => stream.Write(Value);
        public void OnDataStreamSerialize(StateReader stream) => Value = stream.ReadInt();
    }

    /// <summary>Reads a state as it lies on the wire.</summary>
    private sealed class Tap : I_StateStream
    {
        public List<byte> Masks { get; } = [];

        public void Write(StateWriter writer) { }
        public void Read(StateReader reader) => Masks.Add(reader.ReadByte());
    }

    private static NetView Place(World world, params ReadOnlySpan<(int Slot, Part Part)> parts)
    {
        NetView view = world.CreateObject("Shared").Add<NetView>(made => made.SetSceneViewId(70));
        using (world.Enter())
            foreach ((int slot, Part part) in parts)
                view.AddDataStreamComponent(part, slot);
        return view;
    }

    [Fact]
    public void A_state_begins_with_the_slots_that_are_ready_and_nothing_is_sent_without_one()
    {
        World a = StartOnline(), b = StartOnline(), c = StartOnline();
        Part first = new() { Value = 7 }, silent = new(), last = new() { Value = 9 };
        NetView view = Place(a, (0, first), (1, silent), (2, last));
        var tap = new Tap();
        Place(b).Observed.Add(tap);
        Part firstSeen = new(), silentSeen = new() { Value = -1 }, lastSeen = new();
        Place(c, (0, firstSeen), (1, silentSeen), (2, lastSeen));
        In(a, view.TakeOver);
        Run(0.2f);
        Assert.Empty(tap.Masks);

        (first.IsReady, last.IsReady) = (true, true);
        Run(0.2f);
        Assert.NotEmpty(tap.Masks);
        Assert.All(tap.Masks, mask => Assert.Equal(0x05, mask));
        Assert.Equal((7, -1, 9), (firstSeen.Value, silentSeen.Value, lastSeen.Value));
    }
}
