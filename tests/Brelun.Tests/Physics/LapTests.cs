using Brelun.Physics;
using Brelun.Xr;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.Physics;

public sealed class LapTests : RoomTest
{
    private const int k_flights = 10, k_enough = 8;

    [Theory]
    [InlineData(ToysItems.Biplane)]
    [InlineData(ToysItems.F18)]
    public void A_clumsy_pilot_takes_off_from_the_floor_flies_round_the_lamp_and_lands_on_the_table(ToysItems kind)
    {
        World world = Start();
        ClearFloor(world);
        var desk = new Desk(world);
        Vector3 lamp = HomeRoom.TableTop + new Vector3(0.2f, 0, 0.3f);
        In(world, () => ItemManager.Instance.Spawn((int)ToolsItems.GravityTool, ItemType.Tools, lamp, Quaternion.Identity, 0));
        AirplaneController plane = SpawnToy<AirplaneController>(world, kind, new Vector3(-2, 0.1f, -2));
        Run(0.5f);
        Board(world, plane);

        var random = new Random(1);
        var flights = new List<string>();
        for (int i = 0; i < k_flights; i++)
        {
            plane.Transform.SetPose(new Vector3(random.NextSingle() - 2.2f, 0.08f, random.NextSingle() - 2.2f), Rotation.FromEuler(0, 60 + 40 * random.NextSingle(), 0));
            Run(1);
            flights.Add(Fly(plane, new ClumsyPilot(desk, plane, lamp, random)));
        }
        Assert.True(flights.Count(flight => flight == "landed") >= k_enough, string.Join('\n', flights));
    }

    private string Fly(AirplaneController plane, ClumsyPilot pilot)
    {
        var body = plane.Get<RigidBody>()!;
        float time = 0, still = 0;
        for (; time < 60 && still < 1; time += World.Clock.FrameDelta)
        {
            pilot.Fly(time);
            Step();
            still = time > 3 && body.Velocity.Length() < 0.03f ? still + World.Clock.FrameDelta : 0;
        }
        pilot.LetGo();
        Vector3 onTable = body.Position - HomeRoom.TableTop;
        bool hasLanded = pilot.IsLanding && MathF.Abs(onTable.X) < 0.95f && MathF.Abs(onTable.Z) < 0.42f && onTable.Y > 0 && still > 0 && plane.Transform.Up.Y > 0.9f;
        return hasLanded ? "landed" : $"{onTable} from the middle of the table after {time:0} s";
    }
}
