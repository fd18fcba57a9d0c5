using Brelun.VoxelEditor;
using Brelun.VoxelEngine;

namespace Brelun.Previews;

/// <summary>Voxel models are made smaller; everything else is turned into voxels.</summary>
public sealed partial class VoxelPreviewController
{
    private const int k_voxelBudget = 13824;

    /// <summary>Longest side of a preview.</summary>
    private const float k_maxSize = 0.16f;

    /// <summary>What a voxel of a scanned mesh is to measure.</summary>
    private const float k_voxelSize = 0.0045f;

    /// <summary>What people build stands for their scene, unless the boxes around other things have so many times its room.</summary>
    private const float k_builtFirst = 30;

    private static VoxelVolume? FindLargestModel(SceneObject anObject)
    {
        (VoxelVolume? largest, float length) = (null, -1);
        foreach (VoxelVolume model in anObject.GetAllBelow<VoxelVolume>())
            // One that has just arrived may still wait for its frames.
            if (model.Frames.Count > 0 && SizeOf(model).Length() is var size && size > length)
                (largest, length) = (model, size);
        return largest;
    }

    private static Vector3 SizeOf(VoxelVolume model) => model.Hitbox.Size * model.Transform.LocalScale;

    /// <summary>The part of a figure's space in which something was drawn; all of it if nothing was.</summary>
    private static VoxelBox FindDrawn(VoxelVolume figure)
    {
        VoxelBox space = new(0, 0, 0, figure.XSize - 1, figure.YSize - 1, figure.ZSize - 1);
        return VoxelEditorService.CopyOperator.TrimWhitespace(figure, space, out VoxelBox drawn) ? drawn : space;
    }

    private void ScanVoxelVolume(VoxelVolume source, VoxelBox shown)
    {
        (VoxelPoint first, VoxelPoint last) = (shown.BottomLeftFront, shown.TopRightBack);
        Vector3 voxels = last.ToFloatVector() - first.ToFloatVector() + Vector3.One, size = voxels * source.VoxelSize * source.Transform.LocalScale;
        m_targetPhysicalDimensions = size * source.Transform.Parent!.WorldScale;
        bool isFlat = voxels.X < 2 || voxels.Y < 2 || voxels.Z < 2;
        int budget = isFlat ? (int)MathF.Pow(MathF.Cbrt(k_voxelBudget), 2) : k_voxelBudget;
        SceneObjectVoxelScanner.CalculateSizesForBudget(budget, k_maxSize, size, out int x, out int y, out int z, out float voxelSize);
        // What is small enough stays as it was built: between its voxels colours would blur.
        if (voxels.X * voxels.Y * voxels.Z <= budget)
            (x, y, z, voxelSize) = ((int)voxels.X, (int)voxels.Y, (int)voxels.Z, k_maxSize / voxels.LargestComponent());
        Volume.Reshape(new VoxelGrid(x, y, z), voxelSize, int.MaxValue, clearData: false);

        Vector3 step = voxels / new Vector3(x, y, z);
        var empty = new Voxel(VoxelState.Inactive, new Colour32(0, 0, 0));
        for (int i = 0; i < x; i++)
            for (int j = 0; j < y; j++)
                for (int k = 0; k < z; k++)
                    Volume.SetVoxelAtArrayPosition(i, j, k,
                        source.SampleVoxelsFromFloatArrayPosition(first.X + step.X * i, first.Y + step.Y * j, first.Z + step.Z * k) ?? empty);
        SetIsSpinning(true);
        // Whoever is told measures what is drawn.
        Volume.UpdateChunks(immediate: true);
        ModelStands();
    }

    /// <summary>The largest thing of a whole scene stands for it, and that of a group; everything else for itself.</summary>
    private static SceneObject FindShown(SceneObject anObject)
    {
        if (anObject.Get<NetworkObject>() is not { } whole || (whole is not Stage && !IsGroup(whole)))
            return anObject;
        Beacon[] things = [.. whole.GetChildren().Where(child => !child.IsPartOfPerson).SelectMany(child => child.SceneObject.GetAllBelow<Beacon>())];
        Beacon? largest = things.Where(static thing => IsScannable(thing) || thing.SupportsOperation(Beacon.SUPPORTED_OPERATIONS.EDIT_VOXEL)).MaxBy(SizeOf)
            ?? things.MaxBy(SizeOf);
        return largest?.GetOwner() ?? anObject;
    }

    private bool ScanMeshes(SceneObject anObject, bool mustBeSomething)
    {
        if (mustBeSomething && (anObject.Get<Interactible>()?.GetBeacon() is not { } beacon || !IsScannable(beacon)))
            return false;
        if (mustBeSomething && !anObject.GetAllBelow<MeshRenderer>().Any() && !anObject.GetAllBelow<SkinnedMeshRenderer>().Any())
        {
            FloatingTextManager.Instance.OrNull()?.Display("Can't save that, it's empty");
            return true;
        }
        Vector3 size = GameUtils.GetMeshBoundsIn(anObject.Transform, anObject).Size * anObject.Transform.WorldScale;
        m_targetPhysicalDimensions = size;
        m_meshScanner.Scan(
            anObject, BudgetFor(size), useSingleChunk: true, k_maxSize, fillInside: false, Colour.Black, subSample: false,
            Volume, progessiveModelUpdate: false, this);
        return true;
    }

    private static bool IsGroup(NetworkObject thing) =>
        thing.Get<Interactible>()?.GetBeacon()?.SupportsOperation(Beacon.SUPPORTED_OPERATIONS.EDIT_GROUP) == true && thing.GetChildren().Length > 0;

    private static int BudgetFor(Vector3 size)
    {
        float unit = size.LargestComponent() * k_voxelSize / k_maxSize;
        int budget = Count(size.X) * Count(size.Y) * Count(size.Z) + 3;
        return GameUtils.CountSpatialDimensions(size) < 3 ? (int)(budget * 1.5f) : budget;

        int Count(float side) => side / unit > 0 ? (int)MathF.Ceiling(side / unit) : 1;
    }

    private static bool IsScannable(Beacon beacon) =>
        beacon.SupportsOperation(Beacon.SUPPORTED_OPERATIONS.SCANNABLE_OBJECT) || beacon.SupportsOperation(Beacon.SUPPORTED_OPERATIONS.EDIT_LABEL);

    private static float SizeOf(Beacon beacon)
    {
        if (beacon.GetOwner() is { } owner && FindLargestModel(owner) is { } figure)
            return k_builtFirst * FilledRoom(figure);
        Vector3 size = beacon.GetBounds().Size;
        return size.X * size.Y * size.Z;
    }

    /// <summary>Volume of a figure's set voxels in the room: it may be a dot in a large drawing space.</summary>
    private static float FilledRoom(VoxelVolume figure)
    {
        int count = 0;
        foreach (Voxel voxel in figure.GetCurrentFrame().GetActiveVoxelArray() ?? [])
            if (voxel.Active)
                count++;
        return count * MathF.Pow(figure.VoxelSize * figure.Transform.WorldScale.X, 3);
    }
}
