using Brelun.Content;
using Brelun.UI;
using Brelun.VoxelEngine;

namespace Brelun.Tests.Content;

public sealed class SelectorTests : WidgetTest
{
    [Theory]
    [InlineData(VoxelEngine.CollisionMode.MeshColliderConvex, BrelunModel.CollisionMode.MeshColliderConvex, "Approximate<br>Collider")]
    [InlineData(VoxelEngine.CollisionMode.BasicBox, BrelunModel.CollisionMode.BasicBox, "Box<br>Collider")]
    [InlineData(VoxelEngine.CollisionMode.BasicSphere, BrelunModel.CollisionMode.BasicSphere, "Ball<br>Collider")]
    [InlineData(VoxelEngine.CollisionMode.MeshColliderConcave, BrelunModel.CollisionMode.MeshColliderConcave, "Exact<br>Collider")]
    public void A_collider_is_the_same_kind_for_voxels_and_for_other_things(VoxelEngine.CollisionMode voxel, BrelunModel.CollisionMode brelun, string caption)
    {
        ColliderModeSelect select = Make(ui => ColliderModeSelect.AddWide(ui, () => { }, () => { }));
        select.SetCollisionModeVisual(voxel);
        Assert.Equal((brelun, caption), (select.GetCollisionModeBrelun(), select.m_myText!.m_text));
        select.SetCollisionModeVisual(VoxelEngine.CollisionMode.BasicBox);
        select.SetCollisionModeVisual(brelun);
        Assert.Equal((voxel, caption), (select.GetCollisionMode(), select.m_myText.m_text));
    }

    [Fact]
    public void Things_without_a_collider_show_no_kind()
    {
        ColliderModeSelect select = Make(ui => ColliderModeSelect.AddList(ui, () => { }));
        select.SetCollisionModeVisual(BrelunModel.CollisionMode.BasicBox);
        Log.Expect("unknown collision mode: None");
        select.SetCollisionModeVisual(BrelunModel.CollisionMode.None);
        Assert.Equal("Box<br>Collider", select.m_myText!.m_text);
        Log.Expect("unknown collision mode");
        Assert.Equal(BrelunModel.CollisionMode.None, select.GetCollisionModeBrelun());
    }

    [Fact]
    public void Only_the_levels_that_a_model_can_have_are_offered()
    {
        ColliderModeSelect select = Make(ui => ColliderModeSelect.AddWide(ui, () => { }, () => { }));
        UIToggleGroup details = select.m_detailToggles!;
        foreach ((int current, int max, int offered) in new[] { (1, 2, 3), (-1, 0, 1), (0, 1, 2) })
        {
            select.SetAproxColliderLOD(current, max);
            Assert.Equal(current >= 0, details.HasActiveToggle());
            Assert.Equal(offered, details.m_togglesToPreregister.Count(toggle => toggle.SceneObject.IsActive));
        }
    }

    [Fact]
    public void Styles_have_other_names_for_pictures()
    {
        MeshingModeSelect select = Make(ui => MeshingModeSelect.Add(ui, () => Note("style"), () => Note("shading")));
        select.SetMeshingMode(MeshingMode.Marching);
        select.SetToMode(is3DModel: false);
        Assert.Equal("Style: Default", select.m_myText!.m_text);
        select.SetMeshingMode(MeshingMode.Culled);
        Assert.Equal(MeshingMode.Smooth, select.GetMeshingMode());
        select.ShowPopup();
        Frames();
        select.m_meshingToggles.SetActiveToggleByIndex(0);
        Assert.Equal(MeshingMode.Greedy, select.GetMeshingMode());
        Assert.True(select.m_popupMenu.IsActive);
        Assert.Equal("style", Events());
    }

    [Fact]
    public void Choosing_a_material_closes_the_list()
    {
        MaterialSelectWidget select = Make(ui => MaterialSelectWidget.Add(ui, () => Note("material")));
        select.SetSelectedMaterialIndex(1);
        select.ShowPopup();
        Frames();
        Assert.Equal(1, select.GetSelectedMaterialIndex());
        select.m_materialToggles.SetActiveToggleByIndex(4);
        Assert.Equal(("Hologram<br>Material", "material"), (select.m_myText!.m_text, Events()));
        Assert.False(select.m_popupMenu.IsActive);
    }

    private T Make<T>(Func<Ui, T> add) where T : UIButton3DPopupMenu
    {
        T made = World.Instantiate(Ui.Part<UIWindow3D>("Window", (_, ui) =>
        {
            ui.Frame("", 0.2f);
            add(ui);
        })).GetBelow<T>()!;
        Frames();
        return made;
    }
}
