/*
 * Gives room tests their worlds, a shared in-memory relay and a record of room events. AddPeer
 * makes a world that is connected but in no room, and Enter goes on from there into a room, making
 * the room if there is none. Tests then advance frames with Step, or with Until where real time
 * matters, and read what happened through News. Make and Of tie a crate in one world to its
 * counterpart in another by ViewId.
 */
using System.Numerics;
using Platform.Rooms;

namespace Platform.Tests.Rooms;

/// <summary>Several worlds that meet in one room.</summary>
public abstract class RoomTest : WorldTest
{
    private protected const string k_room = "Den";

    /// <summary>Milliseconds, for what never comes. Others may keep the machine busy.</summary>
    private protected const int k_patience = 300_000;

    protected MemoryRelay Relay { get; } = new();

    /// <summary>
    /// Joining comes first, so the first world to call this fails to join and creates the room, and
    /// later ones find it. The steps between give requests and answers time to cross the relay.
    /// </summary>
    private protected World Enter(string room = k_room, string version = "1")
    {
        World world = AddPeer(version);
        world.Room.Join(room);
        Step(2);
        if (!world.Room.IsInRoom)
            world.Room.Create(room);
        Step(4);
        Assert.True(world.Room.IsInRoom);
        return world;
    }

    private protected World AddPeer(string version = "1")
    {
        World world = AddWorld(new WorldOptions { Templates = Crate.Templates });
        // The listener is there before Connect, so that the news starts with the connection
        // itself.
        world.CreateObject("Listener").Add<Listener>();
        world.Room.Network = Relay;
        world.Room.Connect("relay", version);
        Step(2);
        return world;
    }

    /// <summary>Goes on until something holds that takes real time.</summary>
    /// <param name="serve">Lets others do their part after each frame.</param>
    private protected void Until(Func<bool> isSo, Action serve)
    {
        // The end is counted on the machine's clock, not in frames. The condition is asked before
        // each frame and once more in the assertion, so one with side effects runs an extra time
        // after it first holds.
        long end = Environment.TickCount64 + k_patience;
        while (!isSo() && Environment.TickCount64 < end)
        {
            Step();
            serve();
        }
        Assert.True(isSo());
    }

    private protected static List<string> News(World world) => world.Find<Listener>()!.News;

    /// <summary>
    /// The fixed place (1, 2, 3) matters to callers: a crate that nobody has moved stands at X = 1.
    /// </summary>
    private protected static Crate Make(World world, string path = Crate.Path, params object?[] data) =>
        world.Room.Instantiate(path, new Vector3(1, 2, 3), Quaternion.Identity, data)!.Get<Crate>()!;

    /// <summary>The same object in another world.</summary>
    private protected static Crate Of(World world, Crate crate) => (Crate)world.Room.FindView(crate.ViewId)!;

    /// <summary>
    /// Turns each callback into one line of text in order of arrival, so tests can compare exact
    /// lines or look at the last one.
    /// </summary>
    private protected sealed class Listener : RoomListener
    {
        public List<string> News { get; } = [];

        protected override void OnConnected() => News.Add("connected");
        protected override void OnJoined() => News.Add("joined");
        protected override void OnJoinFailed(RoomFailure reason, string text) => News.Add($"join failed: {reason}");
        protected override void OnCreateFailed(RoomFailure reason, string text) => News.Add($"create failed: {reason}");
        protected override void OnPlayerEntered(RoomPlayer player) => News.Add($"entered: {player.Number}");
        protected override void OnPlayerLeft(RoomPlayer player) => News.Add($"left: {player.Number}");
        protected override void OnDisconnected(RoomFailure reason, string text) => News.Add($"disconnected: {reason}");
        protected override void OnMasterSwitched(RoomPlayer master) => News.Add($"master: {master.Number}");

        /// <summary>
        /// No owner is written as 0, so a crate passing from nobody to player 2 reads "owner: 0 to
        /// 2".
        /// </summary>
        protected override void OnOwnershipTransferred(RoomView view, RoomPlayer? before) =>
            News.Add($"owner: {before?.Number ?? 0} to {view.Owner?.Number ?? 0}");
    }
}
