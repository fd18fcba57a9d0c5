using Brelun.Manipulation;
using Brelun.UI;
using Platform.Rooms;

namespace Brelun.Tests.Manipulation;

public sealed class ConsoleTests : HandTest
{
    [Theory]
    [InlineData("Factor", "2", "Scale", 0.5f, 1.08f, 1, 2)]
    [InlineData("Factor", "-1", "Scale", 0.4f, 1, 1, 1)]
    [InlineData("X", "0.5", "Move", 0.9f, 1, 1, 1)]
    [InlineData("Degrees", "90", "Turn", 0.3f, 1, 0.9f, 1)]
    public void The_whole_scene_changes_for_everybody(string field, string text, string button, float x, float y, float z, float scale)
    {
        World a = StartWithThings(online: true), b = StartWithThings(online: true);
        Interactible cube = In(a, () => Cube.Spawn(new Vector3(0.4f, 1, 1)));
        // Both over the table: it all stays there.
        In(a, () => Cube.Spawn(new Vector3(0.2f, 1, 1)));
        Run(0.2f);
        SceneObject console = In(a, () => a.Instantiate(SceneToolsConsole.Template));
        Run(0.1f);
        In(a, () =>
        {
            console.GetAllBelow<UIInputTextField>().Single(input => input.SceneObject.Name == field).SetTextString(text);
            console.GetAllBelow<UIButton3D>().Single(input => input.SceneObject.Name == button).OnPointerClick(null!);
        });
        Run(0.5f);
        Assert.True(SeenBy(b, cube)!.GetBeacon()!.IsLocked());
        Run(1);
        // Closed too early, it lets go of everything all the same.
        In(a, console.Destroy);
        Run(1);
        foreach (Interactible seen in (Interactible[])[cube, SeenBy(b, cube)!])
        {
            Assert.True(Vector3.Distance(new Vector3(x, y, z), seen.Transform.LocalPosition) < 0.002f, $"{seen.Transform.LocalPosition}");
            Assert.Equal(scale, seen.m_currentScale, 1e-4f);
            Assert.False(seen.GetBeacon()!.IsLocked());
        }
    }

    /// <summary>A friend does each second step, or it is done after saving and loading.</summary>
    [Theory]
    [InlineData(false, "2", "0.5")]
    [InlineData(false, "0.5", "2")]
    [InlineData(false, "3", "0.5", "0.6667")]
    [InlineData(true, "2", "0.5")]
    [InlineData(true, "1.5", "2", "0.3333")]
    public void A_scene_that_was_scaled_there_and_back_is_the_same_whoever_does_it(bool isOnline, params string[] factors)
    {
        World a = StartWithThings(isOnline), other = isOnline ? StartWithThings(online: true) : a;
        // The outer ones stand at the edge of the table.
        In(a, () => Array.ForEach([-0.66f, 0.1f, 0.66f], x => Cube.Spawn(new Vector3(x, 1, 1))));
        Run(0.2f);
        Vector3[] before = Places(a);
        foreach ((int i, string factor) in factors.Index())
        {
            ChangeScene(i % 2 == 0 ? a : other, "Factor", factor, "Scale");
            if (!isOnline)
                SaveAndLoad(a);
        }
        foreach (World world in (World[])[a, other])
            Assert.All(before.Zip(Places(world)), place => Assert.True(Vector3.Distance(place.First, place.Second) < 0.002f, $"{place}"));
    }

    [Fact]
    public void Nobody_else_says_where_things_go_when_a_change_of_the_scene_is_taken_back()
    {
        World a = StartWithThings(online: true), evil = StartWithThings(online: true);
        Interactible[] cubes = In(a, () => Array.ConvertAll([-0.3f, 0.1f, 0.3f], x => Cube.Spawn(new Vector3(x, 1, 1))));
        Run(0.2f);
        Vector3[] before = Places(a);
        ChangeScene(a, "Factor", "1.2", "Scale");
        int step = In(a, () => new SceneSpread(StageOf(a).Spread.Steps).Steps[1] / 36000);
        int[] places = PlaceBefore.Write([new PlaceBefore(step, new Vector3(0, -95, 0), Quaternion.Identity, 0.001f)]);
        In(evil, () => Array.ForEach(cubes, cube => SeenBy(evil, cube)!.Get<NetView>()!.Call("TakePlaces", To.Others, places)));
        Run(0.5f);
        In(a, a.Service<RemovedThings>().BringBackLatest);
        Run(2);
        Assert.All(before.Zip(Places(a)), place => Assert.True(Vector3.Distance(place.First, place.Second) < 0.01f, $"{place}"));
        Assert.All(cubes, cube => Assert.Equal(1, cube.m_currentScale, 0.01f));
    }

    /// <summary>What is put far away falls for ever, and is saved so.</summary>
    [Theory]
    [InlineData("Factor", "100", "Scale", false)]
    [InlineData("Factor", "0.001", "Scale", false)]
    [InlineData("X", "100", "Move", false)]
    [InlineData("Factor", "3", "Scale", true)]
    [InlineData("X", "2", "Move", true)]
    [InlineData("Degrees", "90", "Turn", true)]
    public void No_change_of_the_whole_scene_loses_it(string field, string number, string button, bool isAllowed)
    {
        World world = StartWithThings(online: false);
        In(world, () => Array.ForEach([-0.66f, 0.1f, 0.66f], x => Cube.Spawn(new Vector3(x, 1, 1))));
        Run(0.2f);
        Vector3[] before = Places(world);
        ChangeScene(world, field, number, button);
        Assert.Equal(isAllowed, !before.SequenceEqual(Places(world)));
        In(world, world.Service<RemovedThings>().BringBackLatest);
        Run(2.5f);
        Assert.All(before.Zip(Places(world)), place => Assert.True(Vector3.Distance(place.First, place.Second) < 0.002f, $"{place}"));
    }

    [Theory]
    [InlineData("Factor", "0.5", "Scale")]
    [InlineData("X", "0.2", "Move")]
    [InlineData("Degrees", "30", "Turn")]
    public void What_friends_made_since_stays_as_it_is_when_a_change_of_the_whole_scene_is_taken_back(string field, string number, string button)
    {
        World a = StartWithThings(online: true), b = StartWithThings(online: true);
        Interactible old = In(a, () => Cube.Spawn(new Vector3(0.4f, 1, 1)));
        In(a, () => Cube.Spawn(new Vector3(0.2f, 1, 1)));
        Run(0.2f);
        ChangeScene(a, field, number, button);
        Interactible late = In(b, () => Cube.Spawn(new Vector3(-0.4f, 1, 1)));
        Run(0.5f);
        In(a, a.Service<RemovedThings>().BringBackLatest);
        Run(2.5f);
        Assert.True(Vector3.Distance(new Vector3(0.4f, 1, 1), old.Transform.LocalPosition) < 0.002f, $"{old.Transform.LocalPosition}");
        Assert.Equal((new Vector3(-0.4f, 1, 1), 1), (late.Transform.LocalPosition, late.m_currentScale));
    }

    private static Vector3[] Places(World world) =>
        [.. StageOf(world).GetChildren().Where(child => child.Get<Interactible>() is not null).Select(child => child.Transform.LocalPosition).OrderBy(place => place.X)];

    private void SaveAndLoad(World world)
    {
        In(world, () =>
        {
            Assert.True(PersistenceManager.Instance.BuildDataSave(StageOf(world).SceneObject, out DataSave save));
            StageOf(world).LoadStageFromDataSave(save, loadFast: true);
        });
        Run(2);
    }

    [Fact]
    public void The_log_follows_the_newest_lines_until_somebody_scrolls()
    {
        World world = Start();
        Write(1, 30);
        DeveloperLogConsole console = In(world, () => world.Instantiate(DeveloperConsole.Template)).Get<DeveloperLogConsole>()!;
        Write(31, 60);
        Assert.Equal(("List<int> 39", "List<int> 60"), Shown());
        In(world, console.ScrollUp);
        Write(61, 61);
        Assert.Equal(("List<int> 17", "List<int> 38"), Shown());
        In(world, console.ScrollDown);
        In(world, console.ScrollDown);
        Write(62, 62);
        Assert.Equal(("List<int> 41", "List<int> 62"), Shown());

        void Write(int first, int last) => In(world, () =>
        {
            for (int i = first; i <= last; i++)
                Platform.Log.Info($"List<int> {i}");
        });

        (string First, string Last) Shown()
        {
            Step(2);
            string[] lines = console.logText.m_text.Replace("<color=#ffffffff>", "").Replace("<color=#c0c0c0ff>", "").Replace("<<", "<").Replace(">>", ">").Split('\n');
            return (lines[0], lines[^1]);
        }
    }

    [Fact]
    public void Whoever_makes_a_scene_write_many_lines_costs_it_little()
    {
        World world = Start();
        var history = world.Service<LogHistory>();
        In(world, () =>
        {
            for (int i = 0; i < 1000; i++)
                Platform.Log.Info("Again");
        });
        LogHistory.Line[] lines = [.. history.Lines.Where(line => line.Text == "Again")];
        Assert.Equal(1000, lines.Length);
        Assert.InRange(lines.Count(line => line.Trace.Length > 0), 1, 500);
    }
}
