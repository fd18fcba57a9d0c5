using Brelun.UI;
using Brelun.Xr;

namespace Brelun.Tests.Sharing;

/// <summary>
/// As <see cref="ComingAndGoingTests"/>, for who loads a scene or waits for it. Nobody keeps a part of it without a word, and all can go
/// on at once.
/// </summary>
public sealed class LeftLoadsTests : LeavingTest
{
    private const string k_scene = "layouts/A/01/01";

    /// <summary>They come over several frames.</summary>
    private const int k_cubes = 150;

    /// <summary>Before anything of the new scene is there, when some of it is, or when all of it is there and settles.</summary>
    public enum Moment { Announced, Half, Whole }

    public static TheoryData<Way, bool, bool, Moment> Loads
    {
        get
        {
            var cases = new TheoryData<Way, bool, bool, Moment>();
            foreach (Way way in Enum.GetValues<Way>())
            {
                cases.Add(way, true, false, Moment.Half);
                cases.Add(way, false, true, Moment.Half);
            }
            cases.Add(Way.IsKilled, true, true, Moment.Announced);
            cases.Add(Way.LosesLine, true, true, Moment.Announced);
            cases.Add(Way.IsKilled, true, false, Moment.Whole);
            cases.Add(Way.LosesLine, true, false, Moment.Whole);
            return cases;
        }
    }

    [Theory]
    [MemberData(nameof(Loads))]
    public void Who_leaves_while_a_scene_comes_leaves_one_that_can_be_used(Way way, bool isLoader, bool goesOn, Moment moment)
    {
        World[] people = Join(3);
        (World master, World guest, World stays) = (people[0], people[1], people[2]);
        string[] whole = MakeScene(master);
        World comes = StartWithThings();
        EnterDen(comes);
        Wait(1.5f);
        if (goesOn)
            In(master, () => KeptScenes.Instance.GoOn());
        else
            In(master, () => StageOf(master).LoadStage(k_scene));
        int awaited = moment == Moment.Whole ? whole.Length : moment == Moment.Half ? 1 : 0;
        for (int i = 0; i < 100 && !HasCome(stays, awaited); i++)
            Step();
        Assert.True(HasCome(stays, awaited));

        World leaver = isLoader ? master : guest;
        Leave(leaver, way);
        World[] others = [.. people.Append(comes).Except([leaver])];
        var told = new HashSet<string>();
        for (int seconds = way == Way.LosesLine ? 16 : 6; seconds > 0; seconds--)
        {
            Wait(1);
            told.UnionWith(Texts(stays));
        }
        Asleep.Add(leaver);
        foreach (World other in others)
        {
            string name = other == comes ? "comes" : other == stays ? "stays" : "master";
            Assert.Equal((name, ""), (name, FindFault(other)));
            Assert.Equal(ThingsOn(others[0]), ThingsOn(other));
        }
        Assert.Equal(isLoader && moment != Moment.Whole, told.Any(text => text.Contains("may lack things")));
        if (!isLoader || moment == Moment.Whole)
            Assert.Equal(whole, ThingsOn(stays));

        foreach (World other in others)
        {
            if (!In(other, () => NetManager.Instance.IsMasterClient))
                In(other, () => NetManager.Instance.RequestBecomeMaster());
            Wait(0.5f);
            In(other, () => Cube.Spawn(new Vector3(0, 1.5f, 1)));
            Wait(0.5f);
            string[] now = ThingsOn(other);
            Assert.True(In(other, () => PersistenceManager.Instance.SaveToDisk("layouts/B/01/01", StageOf(other).SceneObject, null)));
            In(other, () => StageOf(other).ClearStage());
            Wait(0.5f);
            Assert.All(others, world => Assert.Empty(ThingsOn(world)));
            In(other, () => StageOf(other).LoadStage("layouts/B/01/01"));
            Wait(4);
            Assert.All(others, world => Assert.Equal((now.Length, ""), (ThingsOn(world).Length, FindFault(world))));
        }
    }

    private static IEnumerable<string> Texts(World world) => world.FindAll<FloatingText>().Select(text => text.m_myText!.GetTextString());

    /// <summary>Saved, and cleared.</summary>
    private string[] MakeScene(World world)
    {
        In(world, () =>
        {
            MakeGroup(HomeRoom.TableTop);
            MakeFigure(HomeRoom.TableTop + 0.3f * Vector3.UnitX);
            for (int i = 0; i < k_cubes; i++)
                Cube.Spawn(new Vector3(i % 10 * 0.2f - 1, 0.1f + i / 100 * 0.2f, i / 10 % 10 * 0.2f));
            MakeText(HomeRoom.TableTop - 0.3f * Vector3.UnitX);
            MakeGroup(HomeRoom.TableTop + 0.2f * Vector3.UnitZ);
            MakeFigure(HomeRoom.TableTop - 0.3f * Vector3.UnitZ);
        });
        Wait(2);
        string[] whole = ThingsOn(world);
        Assert.True(In(world, () => PersistenceManager.Instance.SaveToDisk(k_scene, StageOf(world).SceneObject, null)));
        Wait(1);
        In(world, () => StageOf(world).ClearStage());
        Wait(1);
        return whole;
    }

    private static bool HasCome(World world, int things) =>
        In(world, () => PlayerManager.Instance.GetLocalPlayer() is { AwaitsScene: true }) && ThingsOn(world).Length >= things;

    private static string[] ThingsOn(World world) => In(world, () => (string[])
        [.. StageOf(world).SceneObject.GetAllBelow<NetworkObject>().Where(thing => !thing.IsPartOfPerson && thing is not Stage)
            .Select(thing => $"{thing.SceneObject.Name} in {thing.GetParent()?.GetType().Name}").Order()]);

    private static string FindFault(World world) => In(world, () =>
    {
        Stage stage = StageOf(world);
        Player player = PlayerManager.Instance.GetLocalPlayer()!;
        IEnumerable<NetworkObject> things = stage.SceneObject.GetAllBelow<NetworkObject>().Where(thing => !thing.IsPartOfPerson && thing is not Stage);
        string[] unready = [.. things.Where(thing => !thing.IsReady || thing.IsEmpty).Select(thing => thing.SceneObject.Name)];
        return string.Join(", ", new[]
        {
            player.IsShowingModalDialog() ? "a question" : "",
            player.AwaitsScene || stage.AwaitsChildren || stage.IsLoading ? "still loading" : "",
            world.Physics.IsHeld ? "nothing falls" : "",
            unready.Length > 0 ? $"half there: {string.Join(' ', unready)}" : "",
        }.Where(fault => fault.Length > 0));
    });
}
