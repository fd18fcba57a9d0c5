using Brelun.Manipulation;
using Brelun.UI;

namespace Brelun.Tests.Menus;

/// <summary>Things are saved into slots and taken out of them, by the same buttons that users press.</summary>
public sealed class InventoryTests : HandTest
{
    private readonly World m_world, m_other;
    private readonly UIWindow3D m_window;
    private readonly Interactible m_cube;
    private int m_saves;

    public InventoryTests()
    {
        (m_world, m_other) = (StartWithThings(online: true), StartWithThings(online: true));
        m_cube = In(m_world, () => Cube.Spawn(new Vector3(0, 1, 1)));
        m_window = In(m_world, () => m_world.CreateObject("Window").Add<UIWindow3D>());
        Run(0.2f);
    }

    private static InventorySaveLoadController Items => InventoryManager.Instance.GetInventoryController(InventoryManager.m_itemsIdKey)!;

    private void OpenBoxToSave(string box, Interactible? thing = null)
    {
        In(m_world, () => m_window.ShowPage(
            Items.GetSavePage(m_window, null, () => m_saves++, new InventorySaveDataSource((thing ?? m_cube).Get<Persistence>()!), BPNode.None)));
        // Its places take no press at first.
        Run(0.5f);
        OpenBox(box);
        // A second click on "Save" chooses no slot.
        Run(0.3f);
    }

    private void OpenBox(string title)
    {
        In(m_world, () => m_window.GetCurrentActivePage()!.GetSceneObject().GetAllBelow<InventoryBox>()
            .Single(box => box.SceneObject.Name == title).SetToggleState(true, performCallbacks: true));
        Run(0.2f);
    }

    private InventoryButtonSaveLoad Slot(string name) => m_window.SceneObject.GetAllBelow<InventoryButtonSaveLoad>().Single(slot => slot.SceneObject.Name == name);

    private void PointAtSavedSlot(string name)
    {
        m_window.Transform.Position = new Vector3(0, 1.4f, 0.8f);
        In(m_world, () => m_window.ShowPage(Items.GetLoadPage(m_window, null)));
        OpenBox("A");
        PointAt(Slot(name));
    }

    private void PointAt(InventoryButtonSaveLoad slot)
    {
        Aim(m_world, slot.Transform.ToWorldPoint(slot.GetCenterLocalPosition()));
        Run(0.3f);
    }

    private void Press(Func<UIButton3D> button)
    {
        In(m_world, () => button().OnPointerClick(null!));
        Run(0.2f);
    }

    private bool IsSaved(string slot) => m_world.Data.Read($"items/A/{slot}/{slot}.dat") is not null;

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_thing_is_saved_and_taken_out_again_for_everybody(bool hasThumbnail)
    {
        OpenBoxToSave("New<br>Box A");
        Press(() => Slot("03 Empty"));
        Assert.True(m_saves == 1 && IsSaved("03"));
        if (!hasThumbnail)
            m_world.Data.Files.DeleteFile(m_world.Data.PathOf("items/A/03/03.prev"));

        PointAtSavedSlot("03");
        m_world.Xr.Rig.Right.PullTrigger(1);
        Run(0.6f);
        Carry(m_world, new Vector3(0.3f, -0.1f, 0.1f), 0.4f);
        Run(0.3f);
        Vector3 drop = TrackerOf(m_world).GetInteractibleBeingEdited()!.Transform.Position;
        m_world.Xr.Rig.Right.PullTrigger(0);
        Run(0.5f);
        foreach (World world in (World[])[m_world, m_other])
            Assert.Contains(world.FindAll<Interactible>(), thing =>
                thing.SceneObject.Name == m_cube.SceneObject.Name && Vector3.Distance(thing.Transform.Position, drop) < 0.02f);
    }

    [Fact]
    public void A_saved_group_shows_its_largest_thing()
    {
        Interactible group = SpawnItem<Interactible>(m_world, InternalItems.EmptyGroup, Vector3.One);
        In(m_world, () => group.Get<NetworkObject>()!.AdoptChild(m_cube.Get<NetworkObject>()!, Vector3.Zero, Quaternion.Identity, Vector3.Zero));
        Run(0.2f);
        OpenBoxToSave("New<br>Box A", group);
        Press(() => Slot("01 Empty"));
        Assert.NotNull(In(m_world, () => PersistenceManager.Instance.LoadPreviewFromDisk("items/A/01/01"))?.serializedVolume);
    }

    [Fact]
    public void A_thing_is_saved_while_the_inventory_is_open()
    {
        Drive(m_world, "click Inventory\nwait 0.3\nuntil 1 Scenes");
        OpenBoxToSave("New<br>Box A");
        Press(() => Slot("01 Empty"));
        Assert.True(m_saves == 1 && IsSaved("01"));
        Assert.Contains(m_world.FindAll<MainMenuItemLoadPage>().Single().SceneObject.GetAllBelow<InventoryBox>(), box => box.SceneObject.Name == "A");
    }

    private sealed class Unsavable : Component, I_SaveHook
    {
        void I_SaveHook.SaveDataEvent(Persistence persistence, BinarySaveDataRepository binaryDataRepository) => throw new InvalidOperationException("not me");
    }

    [Fact]
    public void A_save_that_failed_is_not_called_saved()
    {
        In(m_world, () => m_cube.SceneObject.Add<Unsavable>());
        OpenBoxToSave("New<br>Box A");
        Press(() => Slot("01 Empty"));
        Log.Expect("not me");
        Log.Expect("Attempted save but it failed");
        Assert.Equal((0, false), (m_saves, IsSaved("01")));
        Assert.Equal("Error while saving", Assert.Single(m_world.FindAll<FloatingText>()).m_myText!.GetTextString());
    }

    [Fact]
    public void What_does_not_reach_the_disk_can_be_saved_again()
    {
        // Nothing can be written over a folder.
        string taken = m_world.Data.PathOf("items/A/02/02.dat");
        m_world.Data.Files.CreateFolder(taken);
        OpenBoxToSave("New<br>Box A");
        Press(() => Slot("02 Empty"));
        Log.Expect("Couldn't save items/A/02/02");
        Assert.Equal("Error while saving<br>It can't be written.", Assert.Single(m_world.FindAll<FloatingText>()).m_myText!.GetTextString());
        Assert.Equal((0, false), (m_saves, m_world.Data.Files.FileExists(m_world.Data.PathOf("items/A/02/02.prev"))));

        m_world.Data.Files.DeleteFolder(taken);
        Run(0.5f);
        Press(() => Slot("02 Empty"));
        Assert.Equal((1, true), (m_saves, IsSaved("02")));
        Assert.Contains(m_world.FindAll<FloatingText>(), text => text.m_myText!.GetTextString() == "Saved to A - 02");
    }

    [Fact]
    public void What_is_in_a_slot_is_replaced_only_after_a_yes()
    {
        OpenBoxToSave("New<br>Box A");
        Press(() => Slot("01 Empty"));
        byte[] before = m_world.Data.Read("items/A/01/01.dat")!;
        In(m_world, () => m_cube.LocalScaleTo(2));
        foreach ((string answer, bool isReplaced) in (ReadOnlySpan<(string, bool)>)[("No", false), ("Yes", true)])
        {
            OpenBoxToSave("A");
            Press(() => Slot("01"));
            // The second half of a double click.
            Press(() => ButtonOf("Yes"));
            Assert.Equal(before, m_world.Data.Read("items/A/01/01.dat"));
            Run(0.4f);
            Press(() => ButtonOf(answer));
            Assert.Equal(isReplaced, !before.AsSpan().SequenceEqual(m_world.Data.Read("items/A/01/01.dat")));
        }
        Assert.Equal(2, m_saves);

        UIButton3D ButtonOf(string name) => m_window.SceneObject.GetAllBelow<UIButton3D>().Single(button => button.SceneObject.Name == name);
    }

    [Fact]
    public void Whoever_points_at_another_slot_has_said_no()
    {
        m_window.Transform.Position = new Vector3(0, 1.4f, 0.8f);
        OpenBoxToSave("New<br>Box A");
        Press(() => Slot("01 Empty"));
        OpenBoxToSave("A");
        Press(() => Slot("01"));
        SceneObject question = m_window.SceneObject.GetBelow<ConfirmPopupMenu>()!.SceneObject;
        Assert.True(question.IsActiveInHierarchy);
        PointAt(Slot("24 Empty"));
        Assert.False(question.IsActiveInHierarchy);
        Assert.Equal(1, m_saves);
    }

    [Fact]
    public void A_deleted_slot_frees_its_box()
    {
        OpenBoxToSave("New<br>Box A");
        Press(() => Slot("01 Empty"));
        In(m_world, () => m_window.ShowPage(Items.GetLoadPage(m_window, null)));
        OpenBox("A");
        In(m_world, () => m_window.SceneObject.GetBelow<InventoryBoxContentsPage>()!.DeleteContextButtonPressed("A", "01"));
        Run(0.2f);
        Assert.False(IsSaved("01"));
        In(m_world, () => m_window.ShowPage(Items.GetLoadPage(m_window, null)));
        Assert.Equal("Nothing saved yet", m_window.GetCurrentActivePage()!.GetTitle());
    }

    [Fact]
    public void The_menu_of_a_slot_empties_it_after_a_yes()
    {
        OpenBoxToSave("New<br>Box A");
        Press(() => Slot("01 Empty"));
        PointAtSavedSlot("01");
        PressSecond(m_world);

        SaveLoadContextMenu menu = m_world.Find<SaveLoadContextMenu>()!;
        Press(() => ButtonOf("Delete"));
        Assert.True(IsSaved("01"));
        Run(0.4f);
        Press(() => ButtonOf("Yes"));
        Assert.False(IsSaved("01"));

        UIButton3D ButtonOf(string name) => menu.SceneObject.GetAllBelow<UIButton3D>().Single(button => button.SceneObject.Name == name);
    }

    [Theory]
    [InlineData(0, 3, 0, 0)]
    [InlineData(1, 2, 0, 0.0595f)]
    [InlineData(3, 12, 0.0595f, 0)]
    [InlineData(10, 12, 0, 0.110075f)]
    [InlineData(11, 12, 0.095328f, -0.055038f)]
    public void Boxes_lie_in_rings(int index, int total, float x, float y)
    {
        Vector3 place = InventoryBoxSelectPage.PlaceOf(index, total);
        Assert.True(Vector2.Distance(new Vector2(x, y), new Vector2(place.X, place.Y)) < 1e-4f, $"{place}");
    }
}
