using Brelun.UI;
using Brelun.VoxelEditor;
using Brelun.VoxelEngine;
using Platform.Input;

namespace Brelun.Tests.VoxelEditor;

/// <summary>People who draw with the mouse.</summary>
public abstract class EditorTest : RoomTest
{
    private readonly Dictionary<World, Desk> m_desks = [];

    protected static VoxelEditorService EditorOf(World world) =>
        In(world, () => (VoxelEditorService)ServiceManager.Instance.GetServiceById(ServiceManager.SERVICE_IDS.VOXEL_EDIT)!);

    /// <summary>A new model, open in the editor.</summary>
    /// <param name="size">Of all sides, in voxels; null for what the panel offers.</param>
    protected VoxelVolumeController Create(World world, bool isPainting = false, bool hasMouse = true, int? size = null)
    {
        if (hasMouse && !m_desks.ContainsKey(world))
            m_desks[world] = In(world, () => new Desk(world));
        Run(0.2f);
        In(world, () => ServiceManager.Instance.DisplayCreateNewServiceItemInterface(1, isPainting ? 1 : 0, default, Vector3.One, Quaternion.Identity));
        Run(0.2f);
        In(world, () =>
        {
            var creator = world.Find<VoxelCreatorController>()!;
            foreach (UISlider3D side in size is null ? [] : creator.GetControlPanel().GetAllBelow<UISlider3D>())
                side.SetValue(size!.Value);
            creator.SpawnVoxelVolume();
        });
        Run(1);
        return EditorOf(world).EditedVolume!.SceneObject.Parent!.Get<VoxelVolumeController>()!;
    }

    protected static void SetMode(World world, VoxelEditorService.EditMode mode) => In(world, () => EditorOf(world).SwitchEditMode(mode));

    /// <summary>Points at places on the floor of the model's box, in voxels; pressed from the first to the last.</summary>
    protected void Draw(World world, params ReadOnlySpan<(int X, int Z)> way)
    {
        PointAt(world, way[0]);
        m_desks[world].Press(Key.MouseLeft);
        Step(3);
        foreach ((int X, int Z) place in way)
            PointAt(world, place);
        m_desks[world].Release(Key.MouseLeft);
        Step(5);
    }

    /// <summary>From corner to corner, and up by the wheel.</summary>
    protected void DrawHigh(World world, (int X, int Z) from, (int X, int Z) to, int height)
    {
        PointAt(world, from);
        m_desks[world].Press(Key.MouseLeft);
        Step(3);
        PointAt(world, to);
        m_desks[world].Wheel(height);
        Step(3);
        m_desks[world].Release(Key.MouseLeft);
        Step(5);
    }

    protected void PointAt(World world, (int X, int Z) place)
    {
        m_desks[world].Move(WindowPlaceOf(world, place));
        Step(3);
    }

    protected Vector2 WindowPlaceOf(World world, (int X, int Z) place)
    {
        VoxelVolume volume = EditorOf(world).EditedVolume!;
        Vector3 floor = In(world, () => volume.GetVoxelWorldPosition(place.X, 0, place.Z)) - new Vector3(0, volume.VoxelSize / 2, 0);
        return m_desks[world].ToWindow(floor);
    }

    protected void Press(World world, Key key)
    {
        m_desks[world].Press(key, key);
        Step(2);
        m_desks[world].Release(key);
        Step(2);
    }

    private protected Desk DeskOf(World world) => m_desks[world];

    protected static List<VoxelPoint> SetVoxels(VoxelVolumeController model)
    {
        VoxelVolume volume = model.GetVoxelVolume();
        List<VoxelPoint> found = [];
        for (int z = 0; z < volume.ZSize; z++)
            for (int y = 0; y < volume.YSize; y++)
                for (int x = 0; x < volume.XSize; x++)
                    if (volume.GetVoxelExistsAtArrayPosition(x, y, z))
                        found.Add(new VoxelPoint(x, y, z));
        return found;
    }
}
