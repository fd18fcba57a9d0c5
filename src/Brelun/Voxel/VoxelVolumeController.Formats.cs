/*
 * Takes an old property table up a ladder of steps. Each condition lets in all versions up to its
 * number: a table of version 5 enters the last four steps, one of version 0 all of them. Later
 * steps read or overwrite what earlier ones wrote, so their order counts.
 */
namespace Brelun.VoxelEngine;

/// <summary>Tables of formats 0 to 8 become format 9, one step after the other.</summary>
public sealed partial class VoxelVolumeController
{
    /// <summary>Up to format 8, paintings smaller than this were not drawn flat.</summary>
    private const int k_smallestFlatPainting = 85;

    public PropertyTable? PerformDataModelConversion(int oldVersion, PropertyTable oldProperties)
    {
        var table = new PropertyTable(oldProperties);
        VoxelGrid size = Grid(table, k_volumeSize, default);
        bool isFlat = size is { X: 1 } or { Y: 1 } or { Z: 1 };
        if (oldVersion <= 0)
            table[k_collisionMode] = (int)CollisionMode.MeshColliderConvex;
        if (oldVersion <= 1)
            table.Remove("VOX_MS");
        if (oldVersion <= 3)
        {
            ToNumber(table, k_collisionMode);
            ToNumber(table, k_meshingMode);
            table.Remove("VOX_ME_C");
        }
        // Compares ints, so it must follow the step above, which turns enum values into numbers.
        if (oldVersion <= 2 && table.Get(k_collisionMode, 1) is (int)CollisionMode.None or (int)CollisionMode.MeshColliderConcave)
            table[k_collisionMode] = (int)CollisionMode.MeshColliderConvex;
        if (oldVersion <= 4)
            table[k_chunkSizes] = Volume.CalculateOptimalChunkSizeFor(size, k_defaultMaxChunkSize).ToVector();
        if (oldVersion <= 5)
            table[k_largestChunk] = k_defaultMaxChunkSize;
        if (oldVersion <= 6)
        {
            table[k_material] = 0;
            table[k_selfShading] = isFlat ? 0f : 0.2f;
            // Replaces chunk sizes that an earlier step may just have set: flat models are cut
            // with a limit of 96, not 32.
            if (isFlat)
                table[k_chunkSizes] = Volume.CalculateOptimalChunkSizeFor(size, k_default2DMaxChunkSize).ToVector();
        }
        if (oldVersion <= 7 && table.Get(k_meshingMode, 0) == (int)MeshingMode.Culled)
            table[k_meshingMode] = (int)MeshingMode.Greedy;
        if (oldVersion <= 8)
            NameFramesAndFindPaintings(table, size, isFlat);
        return table;
    }

    private static void NameFramesAndFindPaintings(PropertyTable table, VoxelGrid size, bool isFlat)
    {
        // Each frame has a key of its own, so a count beyond the table's entries can't be true and
        // is cut.
        for (int i = 0; i < Math.Min(table.Get(k_numFrames, 0), table.Count); i++)
        {
            if (table.GetValueOrDefault(k_frame + i) is byte[] blob)
                table[k_frameId + i] = FrameBlob.NameOf(blob);
            else
                Log.Error("this should not be possible");
        }
        // A 1x200x100 model has two such sides and is a painting; 1x200x40 has one, and is only
        // flat.
        int thickSides = new[] { size.X, size.Y, size.Z }.Count(side => side > k_smallestFlatPainting);
        bool isPainting = isFlat && thickSides == 2;
        table[k_is2D] = isPainting;
        // Overrides the Greedy that the step for version 7 may have set.
        if (isPainting && table.ContainsKey(k_meshingMode))
            table[k_meshingMode] = (int)MeshingMode.Marching;
    }

    private static void ToNumber(PropertyTable table, string key)
    {
        // Numbers and missing keys stay as they are.
        if (table.GetValueOrDefault(key) is Enum value)
            table[key] = Convert.ToInt32(value);
    }
}
