/*
 * Runs 300 frames in which three to five worlds, all in one room over the in-memory relay, act at
 * random while the relay delays, loses and reorders messages, and then checks that they agree. The
 * test picks a world per frame, Act does one thing in it, and Step carries the messages. At the
 * end the relay is made perfect, a newcomer joins, and Describe turns each world into a text that
 * must equal the first.
 */
using System.Numerics;

namespace Platform.Tests.Rooms;

/// <summary>Players who make, take, give, move and remove things at the same time, and come and go meanwhile.</summary>
public class RoomSessionTests : RoomTest
{
    [Theory]
    [InlineData(20)]
    [InlineData(59)]
    [InlineData(141)]
    [InlineData(154)]
    [InlineData(290)]
    [InlineData(292)]
    public void Whatever_happens_at_once_all_end_up_with_the_same_scene(int seed)
    {
        // The seed drives the test's own choices, so a failing row picks the same delays, leavers
        // and deeds again.
        var random = new Random(seed);
        List<World> players = [Enter(), Enter(), Enter()];
        for (int frame = 0; frame < 300; frame++)
        {
            if (frame % 20 == 0)
                (Relay.Delay, Relay.Loss, Relay.Reordering) = (random.NextDouble() * 0.2, random.NextDouble() * 0.5, random.NextDouble() * 0.5);
            if (random.Next(60) == 0 && players.Count > 1)
            {
                World leaver = players[random.Next(players.Count)];
                players.Remove(leaver);
                leaver.Room.Disconnect();
            }
            if (random.Next(50) == 0 && players.Count < 5)
                players.Add(Join());
            // Somebody whose connection or join is still under way is passed over, and the frame
            // then has no deed.
            if (players[random.Next(players.Count)] is { Room.IsInRoom: true } player)
                using (player.Enter())
                    Act(player, random);
            Step();
        }
        (Relay.Delay, Relay.Loss, Relay.Reordering) = (0, 0, 0);
        players.Add(Join());
        // Sixty frames on a perfect line let late messages and the newcomer's join finish before
        // the scenes are compared.
        Step(60);

        string[] scenes = [.. players.Select(Describe)];
        Assert.All(scenes, scene => Assert.Equal(scenes[0], scene));
    }

    private World Join()
    {
        World world = AddPeer();
        Step(30);
        world.Room.Join(k_room);
        Step(30);
        return world;
    }

    private static void Act(World player, Random random)
    {
        List<Crate> crates = player.FindAll<Crate>();
        Crate? any = crates.Count > 0 ? crates[random.Next(crates.Count)] : null;
        // With ten crates or more the draw ends at 8, so Make (9 to 11) is out of reach and the
        // scene stays small. A case whose guard fails does nothing in that frame.
        switch (random.Next(crates.Count < 10 ? 12 : 9))
        {
            case 0 when any is not null && (any.IsMine || player.Room.IsMaster): player.Room.Destroy(any); break;
            case 1 when any is not null && any.AllowsTakeover: any.TakeOver(); break;
            case 2 when any is not null && any.AllowsTakeover: any.GiveTo(player.Room.Players[random.Next(player.Room.Players.Count)]); break;
            case 3: player.Room.SetMaster(player.Room.Players[random.Next(player.Room.Players.Count)]); break;
            case 4 when player.Room.IsMaster && random.Next(5) == 0: player.Room.DestroyAll(); break;
            case > 4 and < 9:
                foreach (Crate own in crates.Where(crate => crate.IsMine))
                    own.Transform.LocalPosition += Vector3.One;
                break;
            case > 8: Make(player, random.Next(4) == 0 ? "Tests/Fixed" : Crate.Path); break;
        }
    }

    /// <summary>
    /// Sorted by ViewId and by player number, since worlds may hold the same things in another
    /// order. X is enough for the place, as moves add one to X, Y and Z alike.
    /// </summary>
    private static string Describe(World world) => string.Join("; ",
        world.FindAll<Crate>().OrderBy(crate => crate.ViewId).Select(crate => $"{crate.ViewId} of {crate.Owner?.Number} at {crate.Transform.LocalPosition.X}")
            .Append($"master {world.Room.Master?.Number}, players {string.Join(' ', world.Room.Players.Select(player => player.Number).Order())}"));
}
