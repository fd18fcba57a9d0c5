/*
 * Runs two or three worlds over one relay and checks what each holds while somebody edits a voxel
 * model, quits, loses the line or clears the stage. A test starts its worlds, creates a model in
 * one of them, switches that editor to box drawing and draws. Work inside a world goes through In,
 * and Run lets time pass, so an assert about another world needs enough Run before it. SeenBy
 * finds the copy that another world has of the same model, so two separate objects are compared.
 */
using Brelun.Keeping;
using Brelun.Manipulation;
using Brelun.VoxelEngine;
using Platform.Physics;
using static Brelun.VoxelEditor.VoxelEditorService;

namespace Brelun.Tests.VoxelEditor;

public sealed class EditingTogetherTests : EditorTest
{
    [Fact]
    public void A_model_that_somebody_edits_is_solid_and_out_of_reach_for_the_others()
    {
        World a = StartOnline(), b = StartOnline();
        VoxelVolumeController model = Create(a);
        SetMode(a, EditMode.BOX_ADD);
        Draw(a, (4, 9), (16, 22));
        In(a, EditorOf(a).QuitServiceRequest);
        Run(1.5f);
        // The first edit was finished above, so this opens a model that the others already have,
        // hence isNewItem is false.
        In(a, () => ServiceManager.Instance.StartEditingItem(model.SceneObject, isNewItem: false, 1));
        Run(1);

        VoxelVolumeController seen = SeenBy(b, model)!;
        // Lock and colliders are mirrored: the copy is locked and solid, while the editor's own
        // model is unlocked and has no colliders to draw against.
        Assert.True(BeaconOf(seen).IsLocked());
        Assert.False(BeaconOf(model).IsLocked());
        Assert.NotEmpty(CollidersOf(seen));
        Assert.Empty(CollidersOf(model));
        // This world joins after the lock was set, so it can only know of it if newcomers are told
        // the current state.
        World late = StartOnline();
        Assert.True(BeaconOf(SeenBy(late, model)!).IsLocked());

        // Not even by a program that tries.
        In(b, () => ServiceManager.Instance.StartEditingItem(seen.SceneObject, isNewItem: false, 1));
        // The direct call must be turned down for b and must not throw a out of the running edit.
        Run(0.5f);
        Assert.False(EditorOf(b).IsConnected());
        Assert.True(EditorOf(a).IsConnected());

        In(a, EditorOf(a).QuitServiceRequest);
        Run(1);
        Assert.False(BeaconOf(seen).IsLocked());
    }

    [Fact]
    public void Whoever_disappears_while_editing_leaves_a_whole_model()
    {
        World a = StartOnline(), b = StartOnline();
        VoxelVolumeController model = Create(a);
        SetMode(a, EditMode.BOX_ADD);
        Draw(a, (4, 9), (16, 22));
        In(a, EditorOf(a).QuitServiceRequest);
        Run(1.5f);
        VoxelVolumeController seen = SeenBy(b, model)!;
        // Baseline from the finished first edit; the second box must not change it.
        int before = SetVoxels(seen).Count;
        In(a, () => ServiceManager.Instance.StartEditingItem(model.SceneObject, isNewItem: false, 1));
        Run(1);
        Draw(a, (20, 30), (30, 40));
        // The line goes right after the second box, with no Run between, so b has to be left with
        // the finished state, solid, unlocked and with its collision mode back at convex.
        In(a, () => a.Room.Disconnect());
        Run(3);
        Assert.Equal(before, SetVoxels(seen).Count);
        Assert.NotEmpty(CollidersOf(seen));
        Assert.False(BeaconOf(seen).IsLocked());
        Assert.Equal(CollisionMode.MeshColliderConvex, seen.GetVoxelVolume().m_collisionMode);
    }

    [Fact]
    public void Who_closes_the_program_while_drawing_leaves_the_new_figure_to_the_others()
    {
        World a = StartOnline(), b = StartOnline();
        VoxelVolumeController model = Create(a);
        SetMode(a, EditMode.BOX_ADD);
        Draw(a, (4, 9), (16, 22));
        // Counted in the maker's own world before quitting, because the editor is never closed by
        // hand here.
        int drawn = SetVoxels(model).Count;
        VoxelVolumeController seen = SeenBy(b, model)!;
        In(a, () => KeptScenes.Instance.Quit());
        // Quitting takes time, so this polls for up to 40 × 0.1 = 4 seconds. Disconnecting before
        // IsEnding is true would cut off what is still being sent.
        for (int i = 0; i < 40 && !a.IsEnding; i++)
            Run(0.1f);
        Assert.True(a.IsEnding);
        In(a, () => a.Room.Disconnect());
        Run(3);
        Assert.Equal(drawn, SetVoxels(seen).Count);
    }

    [Fact]
    public void What_somebody_draws_when_his_program_dies_stays_with_the_others()
    {
        World a = StartOnline(), b = StartOnline();
        VoxelVolumeController model = Create(a), seen = SeenBy(b, model)!;
        SetMode(a, EditMode.BOX_ADD);
        Draw(a, (4, 9), (16, 22));
        // He draws on while the others get what he has drawn so far.
        Relay.BulkDelay = 1;
        Run(3.5f);
        Draw(a, (20, 30), (30, 40));
        // The whole list is kept rather than its count, so different voxels of equal number would
        // also fail.
        List<VoxelPoint> drawn = SetVoxels(model);
        Run(6);
        // The drawer's own model must not fall back to an earlier state while the slow transfers
        // go on.
        Assert.Equal(drawn, SetVoxels(model));
        Assert.Equal(drawn, SetVoxels(seen));
        Assert.True(BeaconOf(seen).IsLocked());
        // The editor was not quit, so whatever b keeps must have reached it during the drawing.
        In(a, () => a.Room.Disconnect());
        Run(3);
        Assert.Equal(drawn, SetVoxels(seen));
        Assert.False(BeaconOf(seen).IsLocked());
    }

    [Theory]
    [InlineData("Reconnect", true)]
    [InlineData("Reconnect", false)]
    [InlineData("Offline", false)]
    public void A_drawing_outlasts_a_broken_line(string answer, bool hasGrid)
    {
        World a = StartOnline(), b = StartOnline();
        VoxelVolumeController model = Create(a);
        SetMode(a, EditMode.BOX_ADD);
        Draw(a, (4, 9), (16, 22));
        In(a, () => EditorOf(a).SetGridEnabled(hasGrid));
        Relay.Cut(a.Room);
        Run(0.5f);
        Drive(a, $"mouseclick {answer}");
        Run(6);
        // After going offline only a is checked; after a reconnect both worlds are. Single also
        // fails if rejoining leaves a second copy. The box covers 4 to 16 and 9 to 22, both ends
        // included, which gives 13 × 14 = 182 voxels.
        foreach (World world in answer == "Offline" ? (World[])[a] : [a, b])
            Assert.Equal(13 * 14, SetVoxels(Assert.Single(world.FindAll<VoxelVolumeController>())).Count);
    }

    [Fact]
    public void A_figure_that_others_clear_while_it_is_edited_is_kept_once()
    {
        World a = StartOnline(), b = StartOnline();
        VoxelVolumeController model = Create(b);
        SetMode(b, EditMode.BOX_ADD);
        Draw(b, (4, 9), (16, 22));
        In(b, EditorOf(b).QuitServiceRequest);
        Run(1.5f);
        In(b, () => ServiceManager.Instance.StartEditingItem(model.SceneObject, isNewItem: false, 1));
        Run(1);
        Draw(b, (20, 30), (30, 40));
        // Includes the second box, which is still being edited when a clears the stage.
        int drawn = SetVoxels(model).Count;
        In(a, StageOf(a).ClearStage);
        Run(1);
        // The next copy looks what is gone.
        In(b, () => ItemManager.Instance.Spawn((int)InternalItems.TextLabel, ItemType.Internal, Vector3.UnitX, Quaternion.Identity, 0));
        Run(30);
        GoHome(b);
        Run(3);
        // Leaving and loading the layout again makes the count come from what was stored, not from
        // the live scene.
        In(b, () => StageOf(b).LoadStage("layouts/A/01/01"));
        Run(3);
        Assert.Equal(drawn, SetVoxels(Assert.Single(b.FindAll<VoxelVolumeController>())).Count);
    }

    [Fact]
    public void A_new_figure_is_there_for_others_once_it_is_drawn_and_its_maker_keeps_it_at_all_times()
    {
        World a = StartOnline(), b = StartOnline();
        VoxelVolumeController model = Create(b);
        Run(1);
        SetMode(b, EditMode.BOX_ADD);
        Draw(b, (4, 9), (16, 22));
        // Until the maker quits the editor, the figure counts as an item only in the maker's world
        // and is only in the maker's save.
        Assert.Equal((0, 1), (CountIn(a), CountIn(b)));
        Assert.Empty(SaveOf(a)!);
        Assert.Single(SaveOf(b)!);

        // With bulk data held back for 2 seconds, the check after 1 second meets an item that is
        // known but has no voxels yet.
        Relay.BulkDelay = 2;
        In(b, EditorOf(b).QuitServiceRequest);
        Run(1);
        // Its voxels are on their way.
        Assert.Empty(SetVoxels(SeenBy(a, model)!));
        Assert.Equal(1, CountIn(a));
        // Either no save can be built yet or it has exactly one entry. An empty list would mean a
        // save that lost the figure.
        Assert.True(SaveOf(a) is null or [_]);
        Run(4);
        Assert.Equal(13 * 14, SetVoxels(SeenBy(a, model)!).Count);
        Assert.Single(SaveOf(a)!);

        VoxelVolumeController next = Create(b);
        SetMode(b, EditMode.BOX_ADD);
        Draw(b, (4, 9), (16, 22));
        In(a, StageOf(a).ClearStage);
        Run(1);
        Assert.False(next.IsAlive());
        // The clearing removed the unfinished figure from the scene, yet the maker's layout keeps
        // both, while the save of a holds only the finished one.
        Assert.Equal(2, In(b, () => PersistenceManager.Instance.LoadDataFromDisk("layouts/A/01/01")!.persistentData.childPersistentData!.Count));
        Assert.Single(In(a, () => PersistenceManager.Instance.LoadDataFromDisk("kept/latest/scene")!.persistentData.childPersistentData!));

        static int CountIn(World world) => In(world, () => StageOf(world).GetItemCount());

        // Null means that no save could be built, which differs from an empty list, a save without
        // items.
        static List<PersistentData>? SaveOf(World world) => In(world, () =>
            PersistenceManager.Instance.BuildDataSave(StageOf(world).SceneObject, out DataSave save) ? save.persistentData.childPersistentData : null);
    }

    [Fact]
    public void Who_goes_on_editing_without_a_line_is_still_asked_what_to_do()
    {
        World world = StartOnline();
        VoxelVolumeController model = Create(world);
        SetMode(world, EditMode.BOX_ADD);
        Draw(world, (4, 9), (16, 22));
        In(world, EditorOf(world).QuitServiceRequest);
        Run(1);
        Relay.Cut(world.Room);
        Run(0.5f);
        // The edit starts after the line is cut, so the question must still be there to click once
        // the editor is closed.
        In(world, () => ServiceManager.Instance.StartEditingItem(model.SceneObject, isNewItem: false, 1));
        Run(1);
        In(world, EditorOf(world).QuitServiceRequest);
        Drive(world, "wait 1\nmouseclick Reconnect\nwait 6");
        Assert.True(In(world, () => NetManager.Instance.IsOnline));
    }

    [Fact]
    public void A_drawing_is_kept_when_somebody_reached_for_the_model_as_it_began()
    {
        World a = StartOnline(), b = StartOnline();
        VoxelVolumeController model = Create(a);
        SetMode(a, EditMode.BOX_ADD);
        VoxelVolumeController seen = SeenBy(b, model)!;
        // The other world reaches for ownership before anything is drawn; the drawing must still
        // arrive there in full.
        In(b, () => seen.Get<NetView>()!.TryTakeOver());
        Run(0.5f);
        Draw(a, (4, 9), (16, 22));
        In(a, EditorOf(a).QuitServiceRequest);
        Run(1.5f);
        Assert.Equal(13 * 14, SetVoxels(seen).Count);
    }

    [Fact]
    public void Who_comes_as_an_edit_ends_finds_the_model_free()
    {
        World a = StartOnline(), b = StartOnline();
        VoxelVolumeController model = Create(a);
        SetMode(a, EditMode.BOX_ADD);
        Draw(a, (4, 9), (16, 22));
        Relay.Delay = 0.1;
        Run(0.5f);
        // Both steps share one In, so no time passes between the end of the edit and the
        // newcomer's arrival. What the newcomer is told must not lock the model again.
        In(a, () =>
        {
            EditorOf(a).QuitServiceRequest();
            // With two worlds there is exactly one remote player, so Single holds; b plays the
            // newcomer although it is already there.
            Player newcomer = PlayerManager.Instance.Players.Single(player => !player.IsLocal());
            model.SceneObject.Notify("OnRemotePlayerSpawned", newcomer);
        });
        Run(1);
        Assert.False(BeaconOf(SeenBy(b, model)!).IsLocked());
    }

    [Fact]
    public void Two_people_edit_two_models_at_once()
    {
        World a = StartOnline(), b = StartOnline();
        VoxelVolumeController first = Create(a), second = Create(b);
        SetMode(a, EditMode.BOX_ADD);
        SetMode(b, EditMode.BOX_ADD);
        Draw(a, (4, 9), (16, 22));
        Draw(b, (20, 30), (22, 33));
        // The second box covers 20 to 22 and 30 to 33, so 3 × 4 = 12; a stroke landing in the
        // wrong model would change both counts.
        Assert.Equal((13 * 14, 3 * 4), (SetVoxels(first).Count, SetVoxels(second).Count));
        In(a, EditorOf(a).QuitServiceRequest);
        In(b, EditorOf(b).QuitServiceRequest);
        Run(1.5f);
        Assert.Equal(SetVoxels(first), SetVoxels(SeenBy(b, first)!));
        Assert.Equal(SetVoxels(second), SetVoxels(SeenBy(a, second)!));
    }

    private static Beacon BeaconOf(VoxelVolumeController model) => model.Get<Interactible>()!.GetBeacon()!;

    private static List<MeshCollider> CollidersOf(VoxelVolumeController model) => model.SceneObject.GetAllBelow<MeshCollider>();
}
