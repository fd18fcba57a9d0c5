using Brelun.Content;
using Brelun.Manipulation;
using Brelun.Menus;
using Brelun.UI;
using Brelun.VoxelEngine;
using Brelun.Tests.Voxels;
using Platform.Graphics;
using Platform.Maths;
using Platform.Physics;
using Platform.Storage;

namespace Brelun.Tests.Menus;

/// <summary>What people make outlasts power cuts, others and a full disk.</summary>
public sealed class LastingWorkTests : VoxelTest
{
    private const float k_untilWritten = 30;

    /// <summary>The power fails, and the program starts again.</summary>
    private World Restart(World world)
    {
        Asleep.Add(world);
        Relay.Cut(world.Room);
        World next = Start(data: world.Data);
        Run(4);
        return next;
    }

    private void Load(World world, string name)
    {
        In(world, () => StageOf(world).LoadStage(name));
        Run(3);
    }

    private static bool HasRead(World world, string words) =>
        world.FindAll<FloatingText>().Exists(text => text.m_myText!.GetTextString().Contains(words));

    [Fact]
    public void After_a_power_cut_the_scene_is_there_and_that_of_yesterday_too()
    {
        World a = Start();
        Spawn(a, Vector3.UnitX);
        Run(k_untilWritten);
        a = Restart(a);
        Spawn(a, 2 * Vector3.UnitX);
        Run(k_untilWritten);
        a = Restart(a);
        Load(a, "kept/latest/scene");
        Assert.Equal([2], ProbePlaces(a));
        Load(a, "layouts/A/01/01");
        Assert.Equal([1], ProbePlaces(a));
    }

    [Fact]
    public void What_came_home_from_a_room_lies_on_the_disk_all_the_time()
    {
        World a = Start();
        Spawn(a, Vector3.UnitX);
        In(a, () => NetManager.Instance.ConnectToOnlineRoom(s_den));
        Run(3);
        In(a, () => NetManager.Instance.GoOffline());
        Run(1);
        a = Restart(a);
        Load(a, "kept/latest/scene");
        Assert.Equal([1], ProbePlaces(a));
    }

    [Fact]
    public void Whoever_opens_a_room_again_in_which_the_program_died_finds_its_things_there()
    {
        World a = Start();
        Spawn(a, Vector3.UnitX);
        In(a, () => NetManager.Instance.ConnectToOnlineRoom(s_den));
        Run(3);
        Spawn(a, 2 * Vector3.UnitX);
        Run(k_untilWritten);
        a = Restart(a);
        In(a, () => NetManager.Instance.ConnectToOnlineRoom(s_den));
        Run(6);
        Assert.Equal([2], ProbePlaces(a));
        // Cleared by its user it stays away.
        In(a, StageOf(a).ClearStage);
        a = Restart(a);
        In(a, () => NetManager.Instance.ConnectToOnlineRoom(s_den));
        Run(6);
        Assert.Empty(ProbePlaces(a));
    }

    /// <summary>The others see what is drawn only when the editor closes.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void What_is_drawn_in_an_open_editor_is_saved(bool byHand)
    {
        World a = Start();
        VoxelVolumeController model = SpawnModel(a);
        Run(1);
        In(a, model.StartedEditing);
        In(a, () => Edit(model, queue => queue.SetVoxel(new Colour(1, 0, 0), new VoxelPoint(3, 4, 5))));
        Run(0.2f);
        if (byHand)
            Drive(a, "save kept/latest/scene");
        else
            Run(k_untilWritten);
        Assert.True(model.HasUnsharedFrames);
        Voxel[] drawn = VoxelsOf(model);
        Assert.Contains(drawn, voxel => voxel.Active);
        a = Restart(a);
        Load(a, "kept/latest/scene");
        Assert.Equal(drawn, VoxelsOf(a.FindAll<VoxelVolumeController>().Single()));
    }

    [Fact]
    public void Whoever_leaves_others_in_a_room_takes_a_copy_of_what_he_worked_on()
    {
        World a = StartOnline(), b = StartOnline(), c = StartOnline();
        Spawn(a, Vector3.UnitX);
        Run(1);
        In(a, () => NetManager.Instance.GoOffline());
        In(b, () => NetManager.Instance.GoOffline());
        Run(5);
        Assert.Equal([1], ProbePlaces(c));
        Assert.Empty(ProbePlaces(a));
        Load(a, "layouts/A/01/01");
        Assert.Equal([1], ProbePlaces(a));
        Assert.False(b.Data.Files.FolderExists(b.Data.PathOf("layouts")));
        Assert.False(b.Data.Files.FolderExists(b.Data.PathOf("kept/now")));
    }

    [Fact]
    public void What_somebody_else_clears_lies_in_the_inventory_of_those_who_made_it()
    {
        World a = StartOnline(), b = StartOnline();
        Spawn(a, Vector3.UnitX);
        Spawn(b, 2 * Vector3.UnitX);
        Run(1);
        In(b, () => NetManager.Instance.RequestBecomeMaster());
        Run(0.5f);
        In(b, StageOf(b).ClearStage);
        Run(1);
        Assert.True(HasRead(a, "Inventory, Scenes: A - 01"));
        In(a, () => NetManager.Instance.GoOffline());
        Run(3);
        Load(a, "layouts/A/01/01");
        Assert.Equal([1, 2], ProbePlaces(a));
    }

    [Fact]
    public void Who_clears_only_what_he_made_himself_takes_nothing_from_others()
    {
        World a = StartOnline(), b = StartOnline();
        Spawn(a, Vector3.UnitX);
        Run(1);
        In(a, StageOf(a).ClearStage);
        Run(1);
        Assert.False(b.Data.Files.FolderExists(b.Data.PathOf("layouts")));
    }

    [Fact]
    public void What_somebody_else_takes_away_piece_by_piece_lies_in_one_scene_of_the_inventory()
    {
        World a = StartOnline(), b = StartOnline();
        for (int i = 1; i <= 5; i++)
            Spawn(a, i * Vector3.UnitX);
        Run(k_untilWritten);
        RemoveNext(1);
        Assert.True(a.Data.Files.FolderExists(a.Data.PathOf("layouts/A/01")));
        RemoveNext(2);
        Assert.False(a.Data.Files.FolderExists(a.Data.PathOf("layouts/A/02")));
        In(a, () => NetManager.Instance.GoOffline());
        Run(3);
        Load(a, "layouts/A/01/01");
        Assert.Equal([1, 2, 3, 4, 5], ProbePlaces(a));

        void RemoveNext(int count)
        {
            Remove(b, b.FindAll<Probe>().Take(count));
            Run(k_untilWritten);
        }
    }

    [Theory]
    [InlineData(3, false)]
    [InlineData(8, true)]
    public void A_figure_that_somebody_else_draws_over_is_kept_once_it_is_more_than_half(int painted, bool isKept)
    {
        World a = StartOnline(), b = StartOnline();
        VoxelVolumeController figure = SpawnModel(a);
        Draw(a, figure, count: 10, new Colour(1, 0, 0));
        Voxel[] drawn = VoxelsOf(figure);
        Run(k_untilWritten);
        Draw(b, On(b, figure), painted, new Colour(0, 1, 0));
        Run(k_untilWritten);
        Assert.NotEqual(drawn, VoxelsOf(figure));
        Assert.Equal(isKept, a.Data.Files.FolderExists(a.Data.PathOf("layouts")));
        if (!isKept)
            return;
        In(a, () => NetManager.Instance.GoOffline());
        Run(3);
        Load(a, "layouts/A/01/01");
        Assert.Equal(drawn, VoxelsOf(a.FindAll<VoxelVolumeController>().Single()));

        void Draw(World world, VoxelVolumeController model, int count, Colour colour)
        {
            In(world, model.StartedEditing);
            In(world, () => Edit(model, queue =>
            {
                for (int i = 0; i < count; i++)
                    queue.SetVoxel(colour, new VoxelPoint(i, 4, 5));
            }));
            Run(0.2f);
            In(world, model.FinishedEditing);
            Run(1);
        }
    }

    [Fact]
    public void Who_goes_home_right_after_others_have_taken_all_away_has_it_too()
    {
        World a = StartOnline(), b = StartOnline();
        Spawn(a, Vector3.UnitX);
        Run(k_untilWritten);
        Remove(b, b.FindAll<Probe>());
        Run(0.5f);
        In(a, () => NetManager.Instance.GoOffline());
        Run(3);
        Load(a, "layouts/A/01/01");
        Assert.Equal([1], ProbePlaces(a));
    }

    /// <summary>It was in no copy yet.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_word_that_others_take_away_at_once_lies_in_the_inventory_of_who_wrote_it(bool isEmptied)
    {
        World a = StartOnline(), b = StartOnline();
        TextNetworkObject text = In(a, () =>
            ItemManager.Instance.Spawn((int)InternalItems.TextLabel, ItemType.Internal, Vector3.UnitX, Quaternion.Identity, 0)!.Get<TextNetworkObject>()!);
        Run(k_untilWritten);
        In(a, () => text.SetText("Good night"));
        Run(1);
        TextNetworkObject seen = SeenBy(b, text)!;
        In(b, () =>
        {
            seen.SetText("");
            if (isEmptied)
                return;
            seen.Get<NetView>()!.TryTakeOver();
            NetManager.Instance.DestroyNetworkObject(seen.SceneObject);
        });
        Run(k_untilWritten);
        In(a, () => NetManager.Instance.GoOffline());
        Run(3);
        Load(a, "layouts/A/01/01");
        Assert.Equal("Good night", Assert.Single(a.FindAll<TextNetworkObject>()).GetText());
    }

    [Theory]
    [InlineData(InternalItems.TextLabel, 1000, 1, true)]
    [InlineData(InternalItems.TextLabel, 0.001f, 1, true)]
    [InlineData(InternalItems.TextLabel, 1, 5000, true)]
    [InlineData(InternalItems.TextLabel, 3, 5, false)]
    [InlineData(ToysItems.SoccerCar, 1, 5000, true)]
    [InlineData(ToysItems.SoccerCar, 1, 5000, false, true)]
    [InlineData(ToysItems.SoccerCar, 1, 5, false)]
    public void What_somebody_else_puts_out_of_reach_lies_in_the_inventory_as_it_was(Enum item, float scale, float place, bool isKept, bool isDriven = false)
    {
        World a = StartOnline(), b = StartOnline();
        NetworkObject thing = In(a, () => ItemManager.Instance.Spawn(
            Convert.ToInt32(item), item is ToysItems ? ItemType.Toys : ItemType.Internal, Vector3.UnitX, Quaternion.Identity, 0)!.Get<NetworkObject>()!);
        Run(k_untilWritten);
        In(a, () => (thing as TextNetworkObject)?.SetText("Good night"));
        Run(k_untilWritten);
        Interactible seen = SeenBy(b, thing)!.Get<Interactible>()!;
        if (isDriven)
            Board(b, seen);
        In(b, () =>
        {
            seen.Get<NetView>()!.TryTakeOver();
            seen.LocalScaleTo(scale);
            seen.Get<RigidBody>()?.IsKinematic = true;
            seen.LocalTranslateTo(place * Vector3.UnitX);
        });
        Run(k_untilWritten);
        Assert.Equal(isKept, a.Data.Files.FolderExists(a.Data.PathOf("layouts")));
        if (!isKept)
            return;
        In(a, () => NetManager.Instance.GoOffline());
        Run(3);
        Load(a, "layouts/A/01/01");
        Interactible kept = a.FindAll<Interactible>().Single(kept => kept.Get<NetworkObject>()?.GetType() == thing.GetType());
        Assert.Equal(1, kept.m_currentScale);
        Assert.InRange(Vector3.Distance(Vector3.UnitX, kept.Transform.LocalPosition), 0, 1);
    }

    private static void Remove(World world, IEnumerable<Probe> probes) => In(world, () =>
    {
        foreach (Probe probe in probes)
        {
            probe.Get<NetView>()!.TryTakeOver();
            NetManager.Instance.DestroyNetworkObject(probe.SceneObject);
        }
    });

    [Fact]
    public void What_cannot_be_written_is_not_cleared_without_a_question()
    {
        World a = Start();
        // Nothing can be written over a folder.
        a.Data.Files.CreateFolder(a.Data.PathOf("kept/now/scene.dat"));
        Spawn(a, Vector3.UnitX);
        for (int i = 0; i < k_untilWritten && !HasRead(a, "can't be kept"); i++)
            Run(1);
        Log.Expect("Couldn't save kept/now/scene");
        Assert.True(HasRead(a, "can't be kept"));
        bool isCleared = false;
        In(a, () => KeptScenes.Instance.LetGo(() => isCleared = true));
        Log.Expect("Couldn't save kept/now/scene");
        Assert.False(isCleared);
        Drive(a, "wait 0.5\nclick Yes");
        Assert.True(isCleared);
    }

    [Fact]
    public void Who_closes_the_window_is_asked_too_and_goes_when_he_closes_it_again()
    {
        World a = Start();
        a.Data.Files.CreateFolder(a.Data.PathOf("kept/now/scene.dat"));
        Spawn(a, Vector3.UnitX);
        In(a, () => KeptScenes.Instance.Quit());
        Drive(a, "wait 0.5\nclick No");
        In(a, () => KeptScenes.Instance.Quit());
        Log.Expect("Couldn't save kept/now/scene");
        Assert.False(a.IsEnding);
        In(a, () => KeptScenes.Instance.Quit());
        Assert.True(a.IsEnding);
    }

    private sealed class Damage : Component, I_SaveHook
    {
        public void SaveDataEvent(Persistence persistence, BinarySaveDataRepository binaryDataRepository) => throw new InvalidOperationException("Broken");
    }

    [Fact]
    public void What_can_no_longer_be_saved_is_kept_as_it_was_when_its_user_clears_the_scene()
    {
        World a = Start();
        Spawn(a, Vector3.UnitX);
        Spawn(a, 2 * Vector3.UnitX);
        Run(k_untilWritten);
        In(a, () => a.FindAll<Probe>()[0].SceneObject.Add<Damage>());
        In(a, () => KeptScenes.Instance.LetGo(StageOf(a).ClearStage));
        Run(1);
        Log.Allow("can't be kept: Broken");
        Load(a, "kept/latest/scene");
        Assert.Equal([1, 2], ProbePlaces(a));
    }

    [Fact]
    public void What_is_made_while_a_scene_settles_counts_as_work()
    {
        World a = Start();
        Spawn(a, Vector3.UnitX);
        Drive(a, "save scene");
        In(a, () => StageOf(a).LoadStage("scene"));
        Run(0.5f);
        Assert.Equal([1], ProbePlaces(a));
        Assert.False(StageOf(a).State.HasUnsavedWork);
        Spawn(a, 2 * Vector3.UnitX);
        Run(0.1f);
        Assert.True(StageOf(a).IsLoading);
        Assert.True(StageOf(a).State.HasUnsavedWork);
    }

    [Fact]
    public void The_first_in_a_room_finds_the_first_toys_and_they_make_room_for_a_scene_that_comes_back()
    {
        string root = Directory.CreateTempSubdirectory("brelun-shipped").FullName;
        try
        {
            World maker = Start();
            Spawn(maker, 7 * Vector3.UnitX);
            byte[] first = In(maker, () =>
            {
                PersistenceManager.Instance.BuildDataSave(StageOf(maker).SceneObject, out DataSave save);
                return SaveFormat.Write(save);
            });
            string folder = Directory.CreateDirectory(Path.Combine(root, "RuntimeAssets/dat/layouts")).FullName;
            File.WriteAllBytes(Path.Combine(folder, "table_med.dat"), first);
            World a = Start(shipped: new ShippedFiles(root)), b = Start(shipped: new ShippedFiles(root));
            Run(2);
            In(a, () => NetManager.Instance.ConnectToOnlineRoom(s_den));
            Run(5);
            Assert.Equal([7], ProbePlaces(a));
            In(a, StageOf(a).ClearStage);
            Spawn(a, Vector3.UnitX);
            Run(1);
            Relay.ShutDown();
            Run(0.3f);
            var next = new Platform.Rooms.MemoryRelay();
            (a.Room.Network, b.Room.Network) = (next, next);
            In(b, () => NetManager.Instance.ConnectToOnlineRoom(s_den));
            Run(5);
            Assert.Equal([7], ProbePlaces(b));
            Drive(a, "click Reconnect");
            Run(8);
            Assert.Equal([1], ProbePlaces(a));
            Assert.Equal([1], ProbePlaces(b));
        }
        finally
        {
            Directory.Delete(root, recursive: true);
        }
    }
}
