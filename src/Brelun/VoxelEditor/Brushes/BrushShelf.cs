namespace Brelun.VoxelEditor;

/// <summary>Where the brushes lie: they are voxel models that nobody sees.</summary>
internal sealed class BrushShelf
{
    /// <summary>Voxels across the largest ready one. There is one of each size.</summary>
    internal const int k_largestBrush = 10;

    private const string k_shippedBrushes = "RuntimeAssets/dat/PointBrushes/";
    private const int k_firstOwnSize = 5;

    /// <summary>Scale of the place where the user's own brush lies, too small to be seen.</summary>
    private const float k_unseen = 1e-4f;

    private readonly VoxelBrushController[] m_ready = new VoxelBrushController[k_largestBrush];

    internal BrushShelf(World world, SceneObject parent, Template emptyBrush)
    {
        // Their meshes are wanted, not their looks: they are made, and then hidden together.
        SceneObject home = world.CreateObject("Brushes", parent);
        for (int i = 0; i < k_largestBrush; i++)
            m_ready[i] = Load(world.Instantiate(emptyBrush, home), $"Brush__{i + 1}", $"{i + 1:00}", i + 1);
        home.SetActive(false);
        // The inventory keeps nothing that sleeps: so this one is awake, and too small to be seen.
        SceneObject ownHome = world.CreateObject("Own brush", parent);
        ownHome.Transform.LocalScale = new Vector3(k_unseen);
        Own = Load(world.Instantiate(emptyBrush, ownHome), "CustomBrush", "custom", k_firstOwnSize);
    }

    /// <summary>Copied from a model, or kept in the inventory.</summary>
    internal VoxelBrushController Own { get; }

    internal VoxelBrushController Ready(int size) => m_ready[size - 1];

    /// <param name="size">Where nothing was shipped it is made here.</param>
    private static VoxelBrushController Load(SceneObject made, string name, string file, int size)
    {
        made.Name = name;
        var brush = made.Get<VoxelBrushController>()!;
        RoundBrush.Fill(brush.GetVoxelVolume(), size);
        brush.GetVoxelVolume().ForceCompleteAndBeReady();
        if (FileStorageManager.Instance.LoadFromResources<DataSave>(k_shippedBrushes + file, isOptional: true) is { } save)
            made.Get<Persistence>()!.Load(save.persistentData, save.binaryDataRepository);
        return brush;
    }
}
