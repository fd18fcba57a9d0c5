using Brelun.Manipulation;
using Brelun.UI;
using static Brelun.Services.ServiceManager;

namespace Brelun.Tests.Manipulation;

public sealed class GroupTests : HandTest
{
    private readonly World m_a;
    private readonly World m_b;
    private readonly Interactible[] m_cubes;
    private readonly Vector3[] m_places = [new(-0.4f, 1.4f, 1.6f), new(0.1f, 1.4f, 1.5f), new(0.6f, 1.3f, 1.7f)];

    public GroupTests()
    {
        (m_a, m_b) = (StartWithThings(online: true), StartWithThings(online: true));
        // One of them is somebody else's.
        m_cubes = [MakeCube(m_a, 0), MakeCube(m_a, 1), SeenBy(m_a, MakeCube(m_b, 2))!];
    }

    private Interactible MakeCube(World world, int index)
    {
        Interactible cube = In(world, () => Cube.Spawn(m_places[index]));
        Run(0.3f);
        return cube;
    }

    private Interactible MakeGroup()
    {
        In(m_a, () => ServiceManager.Instance.DisplayCreateNewServiceItemInterface((int)SERVICE_IDS.GROUP_EDIT, null, new Vector3(0, 1, 2),
            Vector3.One, Quaternion.Identity));
        Run(0.3f);
        PressOnEach();
        var group = m_a.Find<GroupController>()!;
        Assert.Equal(3, group.GetChildrenCount());
        StopEditing();
        return group.Get<Interactible>()!;
    }

    private void PressOnEach()
    {
        foreach (Vector3 place in m_places)
        {
            Aim(m_a, place);
            Run(0.2f);
            Press(m_a, 0.1f);
        }
    }

    private void StopEditing()
    {
        In(m_a, () => ((GroupingService)ServiceManager.Instance.GetServiceById(SERVICE_IDS.GROUP_EDIT)!).QuitServiceRequest());
        Run(1);
    }

    private void AssertPlaces(Func<Vector3, Vector3>? moved = null)
    {
        for (int i = 0; i < m_cubes.Length; i++)
            foreach (World world in (World[])[m_a, m_b])
                Assert.True(Vector3.Distance(moved?.Invoke(m_places[i]) ?? m_places[i], SeenBy(world, m_cubes[i])!.Transform.Position) < 0.002f);
    }

    [Fact]
    public void Toys_go_along_with_their_group_on_every_peer()
    {
        NetworkObject group = SpawnItem<NetworkObject>(m_a, InternalItems.EmptyGroup, new Vector3(0, 1, 1.2f));
        Run(0.1f);
        NetworkObject[] bricks = [MakeMember(0), MakeMember(0.3f)];
        Run(1);

        Vector3[] before = Array.ConvertAll(bricks, brick => brick.Transform.Position);
        var hand = group.Get<Interactible>()!;
        Take(m_a, hand);
        Vector3 start = group.Transform.Position;
        Carry(m_a, new Vector3(0.3f, 0.4f, 0), 0.5f);
        Press(m_a, 0.1f);
        Run(1);
        Assert.True(Vector3.Distance(start, group.Transform.Position) > 0.4f);
        World late = StartWithThings(online: true);
        for (int i = 0; i < 2; i++)
            foreach (World world in (World[])[m_a, m_b, late])
                Assert.True(Vector3.Distance(before[i] + group.Transform.Position - start, SeenBy(world, bricks[i])!.Transform.Position) < 0.002f);

        // Out of the group they fall again.
        In(m_a, () => StageOf(m_a).AdoptChild(bricks[0], new Vector3(-1.8f, 1, 0), Quaternion.Identity, Vector3.Zero));
        Run(2);
        Assert.All([m_a, m_b, late], world => Assert.Equal(0.05f, SeenBy(world, bricks[0])!.Transform.Position.Y, 0.003f));

        NetworkObject MakeMember(float x) => In(m_a, () =>
        {
            var brick = Brick.Spawn(new Vector3(x, 1, 1.2f)).Get<NetworkObject>()!;
            group.AdoptChild(brick, new Vector3(x, 0, 0), Quaternion.Identity, Vector3.Zero);
            return brick;
        });
    }

    [Fact]
    public void A_group_of_toys_falls_as_one_and_is_saved_as_it_lies()
    {
        var group = SpawnItem<GroupController>(m_a, InternalItems.EmptyGroup, new Vector3(-1.8f, 1, 0));
        Run(0.1f);
        In(m_a, group.EditingStarted);
        for (int i = 0; i < 2; i++)
            In(m_a, () => group.AdoptChild(Brick.Spawn(Vector3.Zero).Get<NetworkObject>(), new Vector3(0, 0, i * 0.3f), Quaternion.Identity, Vector3.Zero));
        Run(1);
        Assert.Equal(1, group.GetChildren()[0].Transform.Position.Y, 0.001f);
        In(m_a, group.EditingFinished);
        Run(3);
        AssertLies();

        In(m_a, () => PersistenceManager.Instance.SaveToDisk("lying", StageOf(m_a).SceneObject, null));
        In(m_a, () => StageOf(m_a).LoadStage("lying"));
        Run(5);
        AssertLies();

        void AssertLies()
        {
            foreach (World world in (World[])[m_a, m_b])
            {
                NetworkObject[] bricks = Assert.Single(world.FindAll<GroupController>()).GetChildren();
                Assert.All(bricks, brick => Assert.Equal(0.05f, brick.Transform.Position.Y, 0.003f));
                Assert.Equal(0.3f, Vector3.Distance(bricks[0].Transform.Position, bricks[1].Transform.Position), 0.001f);
            }
        }
    }

    [Fact]
    public void Scene_tools_scale_a_group_once()
    {
        Transform group = MakeGroup().Transform;
        Vector3 middle = group.Position;
        SceneObject console = In(m_a, () => m_a.Instantiate(SceneToolsConsole.Template));
        Step();
        In(m_a, () => console.GetAllBelow<UIInputTextField>().Single(input => input.SceneObject.Name == "Factor").SetTextString("2"));
        In(m_a, console.Get<SceneToolsConsole>()!.OnScaleByPressed);
        Run(2.5f);
        AssertPlaces(place => group.Position + (place - middle) * 2);
        Assert.All(m_cubes, cube => Assert.Equal(2, SeenBy(m_b, cube)!.m_currentScale, 1e-4f));
    }

    [Fact]
    public void Members_stay_in_place_and_are_taken_together()
    {
        Interactible group = MakeGroup();
        AssertPlaces();
        Vector3 middle = (m_places[0] + m_places[1] + m_places[2]) / 3;
        Assert.True(Vector3.Distance(middle, group.Transform.Position) < 0.001f);
        foreach (World world in (World[])[m_a, m_b])
        {
            Aim(world, m_places[1]);
            Run(0.3f);
            Assert.Equal(SeenBy(world, group)!.GetBeacon(), TrackerOf(world).GetTrackedBeacon());
        }

        In(m_a, () => group.LocalScaleTo(2));
        Run(0.5f);
        AssertPlaces(place => middle + (place - middle) * 2);
        foreach (World world in (World[])[m_a, m_b])
            Assert.All(m_cubes, cube => Assert.Equal(2, SeenBy(world, cube)!.m_currentScale, 1e-4f));
        World c = StartWithThings(online: true);
        Assert.All(m_cubes, cube => Assert.Equal(2, SeenBy(c, cube)!.m_currentScale, 1e-4f));
        Assert.All(m_cubes, cube => Assert.True(Vector3.Distance(cube.Transform.Position, SeenBy(c, cube)!.Transform.Position) < 0.002f));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_broken_group_leaves_its_members_where_they_are(bool isBrokenAtOnce)
    {
        Interactible group = MakeGroup();
        In(m_a, () => ServiceManager.Instance.StartEditingItem(group.SceneObject, isNewItem: false, (int)SERVICE_IDS.GROUP_EDIT));
        Run(0.2f);
        if (isBrokenAtOnce)
        {
            Drive(m_a, "hand right 0.2 1.3 0.2\nclick \"Break Group\"\nwait 0.5\nclick Yes\nwait 1");
        }
        else
        {
            PressOnEach();
            StopEditing();
        }
        Assert.Null(m_a.Find<GroupController>());
        Assert.Null(m_b.Find<GroupController>());
        AssertPlaces();
        Assert.All(m_cubes, cube => Assert.False(SeenBy(m_b, cube)!.GetBeacon()!.IsLocked()));
        Assert.All(m_cubes, cube => Assert.Equal(StageOf(m_b).SceneObject, SeenBy(m_b, cube)!.SceneObject.Parent));
    }

    [Fact]
    public void A_saved_group_comes_back_as_large_as_it_was()
    {
        Interactible group = MakeGroup();
        In(m_a, () => group.LocalScaleTo(2));
        Run(0.3f);
        Vector3[] places = Array.ConvertAll(m_cubes, cube => cube.Transform.Position);
        In(m_a, () => PersistenceManager.Instance.SaveToDisk("grouped", StageOf(m_a).SceneObject, null));
        In(m_a, () => StageOf(m_a).LoadStage("grouped"));
        Run(4);
        foreach (World world in (World[])[m_a, m_b])
        {
            GroupController loaded = Assert.Single(world.FindAll<GroupController>());
            Assert.Equal(2, loaded.Get<Interactible>()!.m_currentScale);
            Interactible[] members = [.. loaded.GetChildren().Select(child => child.Get<Interactible>()!)];
            Assert.All(members, member => Assert.Equal(2, member.m_currentScale, 1e-4f));
            Assert.All(places, place => Assert.Contains(members, member => Vector3.Distance(place, member.Transform.Position) < 0.002f));
        }

        // Saved once more and broken up, it still leaves its members to everybody.
        In(m_a, () => PersistenceManager.Instance.SaveToDisk("grouped", StageOf(m_a).SceneObject, null));
        In(m_a, () => ServiceManager.Instance.StartEditingItem(m_a.Find<GroupController>()!.SceneObject, isNewItem: false, (int)SERVICE_IDS.GROUP_EDIT));
        Run(0.2f);
        Drive(m_a, "hand right 0.2 1.3 0.2\nclick \"Break Group\"\nwait 0.5\nclick Yes\nwait 1");
        foreach (World world in (World[])[m_a, m_b])
            Assert.All(places, place => Assert.Contains(StageOf(world).GetChildren(), thing => Vector3.Distance(place, thing.Transform.Position) < 0.002f));
    }
}
