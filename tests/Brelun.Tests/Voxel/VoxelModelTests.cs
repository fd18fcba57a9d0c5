using System.Runtime.InteropServices;
using System.Security.Cryptography;
using Brelun.Manipulation;
using Brelun.VoxelEngine;
using Platform.Graphics;
using Platform.Maths;

namespace Brelun.Tests.Voxels;

public class VoxelModelTests : VoxelTest
{
    [Fact]
    public void A_new_model_shares_its_settings_and_its_frame()
    {
        World world = Start();
        VoxelVolumeController model = SpawnModel(world, size: 45, maxChunk: 32);
        Run(0.5f);
        PropertyTable table = new(model.Get<PropertyClass>()!.GetProperties(model)!);
        table.Remove("VOX_F-0", out object? blob);
        table.Remove("VOX_FI-0", out object? name);
        Assert.Equal(Convert.ToHexString(MD5.HashData((byte[])blob!)), name);
        Assert.Equal(
            "VOX_2=False VOX_C=1 VOX_CHM=32 VOX_CHU_S=<23, 23, 23> VOX_M=0 VOX_ME_R=0 VOX_N_F=1 VOX_S=0.01 VOX_SH=0.2 VOX_VOL_S=<45, 45, 45>",
            string.Join(' ', table.OrderBy(entry => entry.Key, StringComparer.Ordinal).Select(entry => $"{entry.Key}={entry.Value}")));
    }

    [Fact]
    public void Hands_do_not_find_a_model_whose_voxels_have_not_come()
    {
        World world = Start();
        var model = SpawnItem<VoxelVolumeController>(world, InternalItems.VoxelVolume, new Vector3(0, 1, 1));
        Run(0.2f);
        Assert.False(model.ModelIsReady);
        Assert.True(model.Get<Interactible>()!.GetBeacon()!.GetBounds().Size.Length() < 0.001f);
    }

    [Fact]
    public void Peers_see_a_finished_edit_and_late_ones_too()
    {
        World a = StartOnline(), b = StartOnline();
        VoxelVolumeController model = SpawnModel(a);
        Run(1);
        In(a, () =>
        {
            model.StartedEditing();
            Edit(model, queue => queue.SetAddSphere(new(6, 6, 6), 4, new Colour(1, 0.5f, 0)));
        });
        Run(0.5f);
        Assert.All(VoxelsOf(On(b, model)), voxel => Assert.False(voxel.Active));
        In(a, model.FinishedEditing);
        Run(2);
        World late = StartOnline();
        Run(3);
        foreach (World peer in new[] { b, late })
        {
            VoxelVolumeController copy = On(peer, model);
            Assert.Equal(VoxelsOf(model), VoxelsOf(copy));
            Assert.True(copy.IsReady);
            Assert.Equal(model.GetTriangleCount(), copy.GetTriangleCount());
            Assert.Equal(new Vector3(0.06f), copy.GetVoxelVolume().Pivot);
        }
    }

    /// <summary>The last stroke still waits for its worker when the edit ends, and earlier edits are still on their way.</summary>
    [Fact]
    public void Edits_that_end_at_once_and_follow_each_other_reach_all()
    {
        World a = StartOnline(), b = StartOnline();
        VoxelVolumeController model = SpawnModel(a, size: 60, maxChunk: 32, volume =>
        {
            volume.m_collisionMode = CollisionMode.None;
            new Random(1).NextBytes(MemoryMarshal.AsBytes(volume.GetCurrentFrame().VoxelArray.AsSpan()));
        });
        Run(2);
        for (int i = 0; i < 3; i++)
        {
            In(a, () =>
            {
                model.StartedEditing();
                Edit(model, queue => queue.SetRemoveBox(new(i, 0, 0), new(i, 59, 59)));
                model.FinishedEditing();
            });
            Step(3);
        }
        Run(4);
        foreach (World peer in new[] { a, b })
            Assert.DoesNotContain(VoxelsOf(On(peer, model)).Index(), voxel => voxel.Index % 60 < 3 && voxel.Item.Active);
    }

    [Fact]
    public void Another_scale_factor_leaves_a_model_as_large_as_it_was()
    {
        World world = Start();
        VoxelVolumeController model = SpawnModel(world, setUp: volume => volume.GetCurrentFrame().GenerateBasic(FillMode.BaseOnly));
        Interactible interactible = model.Get<Interactible>()!;
        In(world, () => interactible.LocalScaleTo(2));
        Run(1);
        Vector3 size = interactible.GetMeshBounds(false).Size;
        float voxel = model.GetVoxelVolume().VoxelSize;
        Assert.True(interactible.GetBeacon()!.SupportsOperation(Beacon.SUPPORTED_OPERATIONS.EDIT_VOXEL));

        In(world, () => model.ResetModelScale(1));
        Run(1);
        Assert.Equal(1, interactible.m_currentScale);
        Assert.Equal(voxel * 2, model.GetVoxelVolume().VoxelSize, 1e-5f);
        Assert.Equal(size.X, interactible.GetMeshBounds(false).Size.X, 1e-3f);
        Assert.True(size.X > 0.1f);
    }

    [Fact]
    public void A_change_of_all_colours_alone_survives_saving()
    {
        World world = Start();
        VoxelVolumeController model = SpawnModel(world, setUp: volume => volume.GetCurrentFrame().GenerateBasic(FillMode.BaseOnly));
        Run(1);
        Voxel[] changed = In(world, () =>
        {
            model.StartedEditing();
            Edit(model, queue => queue.SetAdjustAllColors(0.5f, 1, 0));
            model.FinishedEditing();
            Assert.True(PersistenceManager.Instance.SaveToDisk("model", model.SceneObject, null));
            return VoxelsOf(model);
        });
        Assert.Equal(144, changed.Count(voxel => voxel.Color == new Colour32(128, 128, 128)));

        DataSave save = In(world, () => PersistenceManager.Instance.LoadDataFromDisk("model")!);
        VoxelVolumeController loaded = In(world, () =>
            ItemManager.Instance.Spawn(save.persistentData, save.binaryDataRepository, Vector3.One, Quaternion.Identity, 0)!.Get<VoxelVolumeController>()!);
        Run(1);
        Assert.Equal(changed, VoxelsOf(loaded));
    }

    /// <summary>As the first versions of the program stored it.</summary>
    [Fact]
    public void An_old_painting_shows_its_picture()
    {
        World world = Start();
        VoxelVolumeController model = SpawnModel(world, setUp: volume => volume.UpdateCurrentFrameSize(1, 128, 128, clearData: true));
        In(world, () => Edit(model, queue => queue.SetAddBox(new(0, 100, 3), new(0, 127, 3), new Colour(1, 0, 0))));
        Run(0.5f);
        In(world, model.WriteToPropertyClass);
        Run(0.5f);
        VoxelVolumeController loaded = In(world, () =>
        {
            Assert.True(PersistenceManager.Instance.SaveToDisk("painting", model.SceneObject, null));
            DataSave save = PersistenceManager.Instance.LoadDataFromDisk("painting")!;
            PropertyTable stored = save.persistentData.data!;
            stored["PC_1_V"] = 0;
            stored["PC_1"] = new PropertyTable(((PropertyTable)stored["PC_1"]!)
                .Where(entry => entry.Key is "VOX_S" or "VOX_N_F" or "VOX_F-0" or "VOX_VOL_S" or "VOX_CHU_S" or "VOX_ME_R").ToDictionary());
            return ItemManager.Instance.Spawn(save.persistentData, save.binaryDataRepository, Vector3.One, Quaternion.Identity, 0)!.Get<VoxelVolumeController>()!;
        });
        Run(1);
        Assert.True(loaded.GetVoxelVolume().Is2DVoxel());
        Texture picture = Assert.Single(Shown(loaded)).Material!.Texture!;
        Assert.Equal((128, 128), (picture.Width, picture.Height));
        Assert.Equal(28, picture.Pixels.Where((_, i) => i % 4 == 3).Count(alpha => alpha != 0));
        Assert.Equal([255, 0, 0, 255], picture.Pixels[((127 * 128 + 3) * 4)..((127 * 128 + 4) * 4)]);
    }

    [Fact]
    public void With_a_body_a_model_falls_and_rests_alike_on_both_peers()
    {
        World a = StartOnline(), b = StartOnline();
        VoxelVolumeController model = SpawnModel(a, setUp: volume => volume.GetCurrentFrame().GenerateBasic(FillMode.AllVoxels));
        Run(1);
        In(a, () =>
        {
            model.Transform.LocalPosition = new Vector3(-1, 0.5f, 0);
            model.AttachComponent(NETWORK_COMPONENT_ID.PHYSICS_COMPONENT);
        });
        Run(3);
        Transform copy = On(b, model).Transform;
        Assert.Equal(0.06f, model.Transform.LocalPosition.Y, 0.005f);
        Assert.True(Vector3.Distance(model.Transform.LocalPosition, copy.LocalPosition) < 0.01f, $"{model.Transform.LocalPosition} {copy.LocalPosition}");
    }

    [Fact]
    public void Rubbish_from_outside_changes_nothing()
    {
        World world = Start();
        VoxelVolumeController model = SpawnModel(world);
        Run(0.5f);
        Log.Expect("read");
        In(world, () =>
        {
            foreach (object? rubbish in new object?[] { new Vector3(float.NaN), new Vector3(5000), new Vector3(0, 1, 1), "text", null })
                model.OnPropertiesChanged(new PropertyTable { ["VOX_VOL_S"] = rubbish, ["VOX_CHU_S"] = rubbish });
            foreach (PropertyTable senseless in new PropertyTable[]
            {
                new() { ["VOX_N_F"] = int.MaxValue },
                // Millions of chunks, gigabytes of frames.
                new() { ["VOX_VOL_S"] = new Vector3(200), ["VOX_CHU_S"] = Vector3.One },
                new() { ["VOX_VOL_S"] = new Vector3(200), ["VOX_CHU_S"] = new Vector3(50), ["VOX_N_F"] = 100 },
            })
                model.OnPropertiesChanged(senseless);
            model.OnPropertiesChanged(new PropertyTable { ["VOX_F-0"] = new byte[] { 1, 2, 3 } });
        });
        Run(0.5f);
        Assert.Equal(new VoxelGrid(12, 12, 12), model.GetVoxelVolume().Size);
        Assert.True(model.IsReady);
    }

    [Theory]
    [InlineData(0, 1, 128, 128, 0, "C=1 CHM=32 CHU=<1, 64, 64> M=0 SH=0 2=True ME=2")]
    [InlineData(0, 45, 45, 45, 1, "C=1 CHM=32 CHU=<23, 23, 23> M=0 SH=0.2 2=False ME=0")]
    [InlineData(8, 86, 1, 86, 0, "C=2 CHM= CHU= M= SH= 2=True ME=2")]
    [InlineData(8, 85, 1, 86, 0, "C=2 CHM= CHU= M= SH= 2=False ME=0")]
    public void Old_models_are_brought_up_to_date(int version, int x, int y, int z, int mode, string expected)
    {
        VoxelVolumeController model = SpawnModel(Start());
        PropertyTable table = model.PerformDataModelConversion(version, new PropertyTable { ["VOX_VOL_S"] = new Vector3(x, y, z), ["VOX_C"] = 2, ["VOX_ME_R"] = mode })!;
        Assert.Equal(expected, $"C={Get("C")} CHM={Get("CHM")} CHU={Get("CHU_S")} M={Get("M")} SH={Get("SH")} 2={Get("2")} ME={Get("ME_R")}");

        object? Get(string key) => table.GetValueOrDefault("VOX_" + key);
    }
}
