using System.Reflection;
using Brelun.Content;
using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.UI;
using Brelun.VoxelEngine;
using Platform.Maths;
using Platform.Physics;
using Platform.Rooms;

namespace Brelun.Tests.Keeping;

/// <summary>What others take away, clear or spoil lies in the inventory of those who made it.</summary>
public sealed class LostThingsTests : VoxelTest
{
    private const float k_untilWritten = 30;

    [Fact]
    public void Whoever_leaves_others_in_a_room_takes_a_copy_of_what_he_worked_on()
    {
        World a = StartOnline(), b = StartOnline(), c = StartOnline();
        Spawn(a, Vector3.UnitX);
        Run(1);
        GoHome(a);
        GoHome(b);
        Run(5);
        Assert.Equal([1], ProbePlaces(c));
        Assert.Empty(ProbePlaces(a));
        In(a, () => StageOf(a).LoadStage("layouts/A/01/01"));
        Run(3);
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
        ClearTable(b);
        Run(1);
        Assert.Contains(a.FindAll<FloatingText>(), text => text.m_myText!.GetTextString().Contains("Inventory, Scenes: A - 01"));
        LoadWhatWasLost(a);
        Assert.Equal([1, 2], ProbePlaces(a));
    }

    [Fact]
    public void What_is_brought_back_and_cleared_again_and_again_stands_there_once_and_a_text_says_so_each_time()
    {
        World a = StartOnline(), b = StartOnline();
        SpawnItem<TextNetworkObject>(a, InternalItems.TextLabel, Vector3.UnitX).SetText("Good night");
        SpawnToy<CarToy>(a, ToysItems.SoccerCar, -Vector3.UnitX);
        for (int i = 1; i <= 3; i++)
        {
            Run(2);
            ClearTable(b);
            Run(1);
            Assert.Contains(a.FindAll<FloatingText>(), text => text.m_myText!.GetTextString().Contains("Inventory, Scenes: A - 01"));
            Run(10);
            BecomeMaster(a);
            In(a, () => StageOf(a).LoadStage("layouts/A/01/01"));
            Run(3);
            Assert.Equal((1, 1), (a.FindAll<TextNetworkObject>().Count, a.FindAll<CarToy>().Count));
        }
        Assert.False(a.Data.Files.FolderExists(a.Data.PathOf("layouts/A/02")));
    }

    /// <summary>What is back is hers as before.</summary>
    [Fact]
    public void Whoever_takes_a_clearing_back_at_once_has_taken_nothing_from_others()
    {
        World a = StartOnline(), b = StartOnline();
        TextNetworkObject text = SpawnItem<TextNetworkObject>(a, InternalItems.TextLabel, new Vector3(0, 1.4f, 1));
        In(a, () => text.SetText("Good night"));
        Spawn(a, Vector3.UnitX);
        Run(k_untilWritten);
        ClearTable(b);
        Run(3);
        Assert.Empty(a.FindAll<Probe>());
        In(b, () => KeptScenes.Instance.GoOnWith(KeptFolders.NameIn(KeptFolders.k_latest)));
        Run(12);
        Assert.Equal("Good night", a.FindAll<TextNetworkObject>().Single().GetText());
        Assert.False(IsTold());
        Assert.False(a.Data.Files.FolderExists(a.Data.PathOf("layouts/A/01")));
        In(b, () => Assert.True(b.FindAll<TextNetworkObject>().Single().Get<Interactible>()!.DespawnRequest()));
        Run(k_untilWritten);
        LoadWhatWasLost(a);
        Assert.Equal("Good night", a.FindAll<TextNetworkObject>().Single().GetText());

        bool IsTold() => a.FindAll<FloatingText>().Exists(text => text.m_myText!.GetTextString().Contains("Inventory, Scenes"));
    }

    [Fact]
    public void Who_brings_back_only_specks_of_what_he_cleared_has_given_nothing_back()
    {
        World a = StartOnline(), b = StartOnline();
        TextNetworkObject text = SpawnItem<TextNetworkObject>(a, InternalItems.TextLabel, new Vector3(0, 1.4f, 1));
        In(a, () => text.SetText("Good night"));
        Run(k_untilWritten);
        ClearTable(b);
        Run(3);
        In(b, () => KeptScenes.Instance.GoOnWith(KeptFolders.NameIn(KeptFolders.k_latest)));
        Run(0.3f);
        In(b, () => b.FindAll<TextNetworkObject>().Single().Get<Interactible>()!.LocalScaleTo(0.0005f));
        Run(12);
        LoadWhatWasLost(a);
        Assert.True(a.FindAll<TextNetworkObject>().Single().Get<Interactible>()!.m_currentScale > 0.5f);
    }

    /// <summary>The others have told him of everything anew, and know him by another number.</summary>
    [Fact]
    public void Who_writes_something_else_after_a_new_start_has_lost_nothing_to_others_nor_they_to_him()
    {
        World a = StartOnline(), b = StartOnline();
        TextNetworkObject text = SpawnItem<TextNetworkObject>(b, InternalItems.TextLabel, new Vector3(0, 1.4f, 1));
        In(b, () => text.SetText("Once upon a time"));
        Run(k_untilWritten);
        In(b, () => KeptScenes.Instance.KeepForNextTime());
        Asleep.Add(b);
        Relay.Cut(b.Room);
        Run(1);
        World back = Start("Den", data: b.Data);
        Run(14);
        In(back, () => back.FindAll<TextNetworkObject>().Single().SetText("Good night"));
        Run(k_untilWritten);
        Assert.Equal("Good night", a.FindAll<TextNetworkObject>().Single().GetText());
        foreach (World world in (World[])[a, back])
            Assert.False(world.Data.Files.FolderExists(world.Data.PathOf("layouts")));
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
        LoadWhatWasLost(a);
        Assert.Equal([1, 2, 3, 4, 5], ProbePlaces(a));

        void RemoveNext(int count)
        {
            Remove(b, b.FindAll<Probe>().Take(count));
            Run(k_untilWritten);
        }
    }

    /// <summary>He brings the first one back at once.</summary>
    [Fact]
    public void Who_loses_a_word_reads_it_each_time_but_not_of_one_that_is_back()
    {
        World a = StartOnline(), b = StartOnline();
        SpawnItem<TextNetworkObject>(a, InternalItems.TextLabel, Vector3.UnitX).SetText("Good night");
        Run(k_untilWritten);
        RemoveWord();
        Run(5);
        In(b, b.Service<RemovedThings>().BringBackLatest);
        Run(k_untilWritten);
        Assert.Single(a.FindAll<TextNetworkObject>());
        Assert.False(a.Data.Files.FolderExists(a.Data.PathOf("layouts")));
        for (int i = 0; i < 2; i++)
        {
            RemoveWord();
            Run(12);
            Assert.Contains(a.FindAll<FloatingText>(), text => text.m_myText!.GetTextString().Contains("Inventory, Scenes: A - 01"));
            Run(k_untilWritten);
            In(b, b.Service<RemovedThings>().BringBackLatest);
            Run(k_untilWritten);
        }
        LoadWhatWasLost(a);
        Assert.Single(a.FindAll<TextNetworkObject>());

        void RemoveWord() => In(b, () =>
        {
            SceneObject word = b.FindAll<TextNetworkObject>().Single().SceneObject;
            b.Service<RemovedThings>().Add(RemovedThings.Describe(word)!);
            word.Get<NetView>()!.TryTakeOver();
            NetManager.Instance.DestroyNetworkObject(word);
        });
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
        LoadWhatWasLost(a);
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
        LoadWhatWasLost(a);
        Assert.Equal([1], ProbePlaces(a));
    }

    [Fact]
    public void A_word_that_others_hang_below_a_thing_and_remove_with_it_lies_in_the_inventory_too()
    {
        World a = StartOnline(), b = StartOnline();
        TextNetworkObject text = SpawnItem<TextNetworkObject>(a, InternalItems.TextLabel, Vector3.UnitX),
            bait = SpawnItem<TextNetworkObject>(b, InternalItems.TextLabel, 2 * Vector3.UnitX);
        In(a, () => text.SetText("Good night"));
        In(b, () => bait.SetText("Bait"));
        Run(1);
        In(b, () => SeenBy(b, text)!.Get<NetView>()!.Call("OnNewParent", To.Others, bait.GetNetworkViewId(), Vector3.UnitY, Quaternion.Identity, Vector3.One));
        Run(0.5f);
        In(b, () => NetManager.Instance.DestroyNetworkObject(bait.SceneObject));
        Run(k_untilWritten);
        LoadWhatWasLost(a);
        Assert.Contains("Good night", a.FindAll<TextNetworkObject>().Select(kept => kept.GetText()));
    }

    /// <summary>What stood in it is still her work: she loses it once it is removed.</summary>
    [Fact]
    public void Who_made_a_group_that_somebody_else_breaks_has_lost_nothing()
    {
        World a = StartOnline(), b = StartOnline();
        TextNetworkObject[] words = [.. new[] { "Good", "night" }.Select((word, i) =>
        {
            TextNetworkObject text = SpawnItem<TextNetworkObject>(a, InternalItems.TextLabel, new Vector3(i, 1, 0));
            In(a, () => text.SetText(word));
            return text;
        })];
        GroupController group = SpawnItem<GroupController>(a, InternalItems.EmptyGroup, Vector3.UnitY);
        In(a, () => Array.ForEach(words, word => group.AdoptChild(word, word.Transform.LocalPosition, Quaternion.Identity, Vector3.Zero)));
        Run(k_untilWritten);
        In(b, () =>
        {
            NetworkObject seen = SeenBy(b, group)!;
            foreach (NetworkObject word in seen.GetChildren())
            {
                word.Get<NetView>()!.TryTakeOver();
                StageOf(b).AdoptChild(word, word.Transform.LocalPosition, Quaternion.Identity, Vector3.Zero);
            }
            Assert.True(seen.Get<Interactible>()!.DespawnRequest());
        });
        Run(k_untilWritten);
        Assert.Equal(2, a.FindAll<TextNetworkObject>().Count);
        Assert.False(a.Data.Files.FolderExists(a.Data.PathOf("layouts")));
        In(b, () => Assert.True(SeenBy(b, words[0])!.Get<Interactible>()!.DespawnRequest()));
        Run(k_untilWritten);
        LoadWhatWasLost(a);
        Assert.Equal(["Good", "night"], a.FindAll<TextNetworkObject>().Select(text => text.GetText()).Order());
    }

    /// <summary>Whoever corrects a word takes nothing away.</summary>
    [Theory]
    [InlineData("Geburtstak", "Geburtstag", false)]
    [InlineData("Annwort", "Annwort12", false)]
    [InlineData("Hapy Brithday", "Happy Birthday", false)]
    [InlineData("3", "4", false)]
    [InlineData("Geburtstag", "Ostern", true)]
    [InlineData("3", "", true)]
    public void A_word_that_others_change_is_lost_only_when_little_of_it_is_left(string before, string after, bool isLost)
    {
        World a = StartOnline(), b = StartOnline();
        TextNetworkObject text = SpawnItem<TextNetworkObject>(a, InternalItems.TextLabel, Vector3.UnitX);
        In(a, () => text.SetText(before));
        Run(k_untilWritten);
        In(b, () => SeenBy(b, text)!.SetText(after));
        Run(k_untilWritten);
        Assert.Equal(isLost, a.Data.Files.FolderExists(a.Data.PathOf("layouts")));
    }

    /// <summary>It was in no copy yet.</summary>
    [Theory]
    [InlineData("")]
    [InlineData("night Good")]
    [InlineData(null)]
    public void A_word_that_others_spoil_or_take_away_at_once_lies_in_the_inventory_of_who_wrote_it(string? spoilt)
    {
        World a = StartOnline(), b = StartOnline();
        TextNetworkObject text = SpawnItem<TextNetworkObject>(a, InternalItems.TextLabel, Vector3.UnitX);
        Run(k_untilWritten);
        In(a, () => text.SetText("Good night"));
        Run(1);
        TextNetworkObject seen = SeenBy(b, text)!;
        In(b, () =>
        {
            seen.SetText(spoilt ?? "");
            if (spoilt is not null)
                return;
            seen.Get<NetView>()!.TryTakeOver();
            NetManager.Instance.DestroyNetworkObject(seen.SceneObject);
        });
        Run(k_untilWritten);
        LoadWhatWasLost(a);
        Assert.Contains("Good night", a.FindAll<TextNetworkObject>().Select(kept => kept.GetText()));
    }

    /// <summary>Nobody could bring it back any more.</summary>
    [Fact]
    public void Who_loses_a_word_reads_it_as_soon_as_whoever_removed_it_leaves()
    {
        World a = StartOnline(), b = StartOnline();
        TextNetworkObject text = SpawnItem<TextNetworkObject>(a, InternalItems.TextLabel, Vector3.UnitX);
        In(a, () => text.SetText("Good night"));
        Run(k_untilWritten);
        In(b, () =>
        {
            SceneObject word = SeenBy(b, text)!.SceneObject;
            word.Get<NetView>()!.TryTakeOver();
            NetManager.Instance.DestroyNetworkObject(word);
        });
        Run(2);
        Assert.False(IsTold());
        GoHome(b);
        Run(2);
        Assert.True(IsTold());

        bool IsTold() => a.FindAll<FloatingText>().Exists(text => text.m_myText!.GetTextString().Contains("Inventory, Scenes: A - 01"));
    }

    /// <summary>Earlier programs never told which scene it is.</summary>
    [Fact]
    public void What_the_program_itself_removes_because_nobody_knows_it_lies_in_the_inventory()
    {
        World a = StartOnline(), b = StartOnline();
        Spawn(a, Vector3.UnitX);
        // As for who came when all others were gone already.
        typeof(Stage).GetProperty(nameof(Stage.SceneIds), BindingFlags.Instance | BindingFlags.NonPublic)!.SetValue(StageOf(b), Array.Empty<int>());
        Run(1);
        GoHome(a);
        Run(3);
        Assert.Empty(ProbePlaces(b));
        LoadWhatWasLost(b);
        Assert.Equal([1], ProbePlaces(b));
    }

    [Theory]
    [InlineData(InternalItems.TextLabel, 1000, 1, true)]
    [InlineData(InternalItems.TextLabel, 0.001f, 1, true)]
    [InlineData(InternalItems.TextLabel, 1, 5000, true)]
    [InlineData(InternalItems.TextLabel, 3, 5, false)]
    [InlineData(InternalItems.TextLabel, 0.1f, 1, false)]
    [InlineData(InternalItems.TextLabel, 1, 15, false)]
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
        LoadWhatWasLost(a);
        Interactible kept = a.FindAll<Interactible>().Single(kept => kept.Get<NetworkObject>()?.GetType() == thing.GetType());
        Assert.Equal(1, kept.m_currentScale);
        Assert.InRange(Vector3.Distance(Vector3.UnitX, kept.Transform.LocalPosition), 0, 1);
    }

    /// <summary>At home, from the inventory.</summary>
    private void LoadWhatWasLost(World world)
    {
        GoHome(world);
        Run(3);
        In(world, () => StageOf(world).LoadStage("layouts/A/01/01"));
        Run(3);
    }

    private static void Remove(World world, IEnumerable<Probe> probes) => In(world, () =>
    {
        foreach (Probe probe in probes)
        {
            probe.Get<NetView>()!.TryTakeOver();
            NetManager.Instance.DestroyNetworkObject(probe.SceneObject);
        }
    });
}
