using Brelun.UI;
using Brelun.VoxelEngine;
using Platform.Maths;

namespace Brelun.Tests.Keeping;

/// <summary>What people make outlasts power cuts and a full disk.</summary>
public sealed class LastingWorkTests : VoxelTest
{
    private const float k_untilWritten = 30;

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

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_came_home_from_a_room_lies_on_the_disk_all_the_time(bool isBesideFirstToys)
    {
        World a = Start();
        if (isBesideFirstToys)
            In(a, () => a.NotifyAll("OnFirstScene"));
        Spawn(a, Vector3.UnitX);
        EnterDen(a);
        Run(3);
        GoHome(a);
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
        EnterDen(a);
        Run(3);
        Spawn(a, 2 * Vector3.UnitX);
        Run(k_untilWritten);
        a = Restart(a);
        EnterDen(a);
        Run(6);
        Assert.Equal([2], ProbePlaces(a));
        // Cleared by its user it stays away.
        In(a, StageOf(a).ClearStage);
        a = Restart(a);
        EnterDen(a);
        Run(6);
        Assert.Empty(ProbePlaces(a));
    }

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
        VoxelVolumeController kept = a.FindAll<VoxelVolumeController>().Single();
        Assert.Equal(drawn, VoxelsOf(kept));
        Assert.Equal(model.GetVoxelVolume().m_collisionMode, kept.GetVoxelVolume().m_collisionMode);
    }

    /// <summary>Nobody has to close the editor first, nor to have done anything else.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void What_is_drawn_in_a_saved_figure_outlasts_the_end_of_the_program(bool isKilled)
    {
        World a = Start();
        VoxelVolumeController model = SpawnModel(a);
        Run(1);
        Drive(a, "save scene");
        Run(1);
        Assert.False(StageOf(a).State.HasUnsavedWork);
        In(a, model.StartedEditing);
        for (int i = 1; i < 4; i++)
        {
            In(a, () => Edit(model, queue => queue.SetVoxel(new Colour(1, 0, 0), new VoxelPoint(i, 4, 5))));
            Run(isKilled ? k_untilWritten : 0.2f);
        }
        Voxel[] drawn = VoxelsOf(model);
        if (!isKilled)
            In(a, () => KeptScenes.Instance.KeepForNextTime());
        a = Restart(a);
        Load(a, "kept/latest/scene");
        Assert.Equal(3, drawn.Count(voxel => voxel.Active));
        Assert.Equal(drawn, VoxelsOf(a.FindAll<VoxelVolumeController>().Single()));
    }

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

    private sealed class Damage : Component, I_SaveHook
    {
        public void SaveDataEvent(Persistence persistence, BinarySaveDataRepository binaryDataRepository) => throw new InvalidOperationException("Broken");
    }
}
