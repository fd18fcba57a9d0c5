namespace Brelun.VoxelEngine;

/// <summary>How much of a saved figure is left in another state of it.</summary>
public sealed partial class VoxelVolumeController
{
    /// <summary>Whether more than half of what was drawn has gone. A figure in a space of another size counts as another.</summary>
    internal static bool IsMostlyGone(PropertyTable before, BinarySaveDataRepository bytesBefore, PropertyTable now, BinarySaveDataRepository bytesNow)
    {
        VoxelGrid size = Grid(before, k_volumeSize, default);
        if (size != Grid(now, k_volumeSize, default))
            return true;
        int drawn = 0, left = 0;
        foreach (string key in before.Keys.Where(IsFrame))
        {
            if (ReadFrame(before, key, size, bytesBefore) is not { } had)
                continue;
            Voxel[]? has = Equals(before[key], now.GetValueOrDefault(key)) ? had : ReadFrame(now, key, size, bytesNow);
            for (int i = 0; i < had.Length; i++)
                if (had[i].Active)
                {
                    drawn++;
                    left += has is not null && has[i].Equals(had[i]) ? 1 : 0;
                }
        }
        return left * 2 < drawn;
    }

    /// <summary>Whether frames of an earlier state still fit: in a space of another size they show something else.</summary>
    internal bool HasSizeOf(PropertyTable former) =>
        Get<PropertyClass>()?.GetProperties(this) is { } present && Grid(present, k_volumeSize, default) == Grid(former, k_volumeSize, default);

    private static Voxel[]? ReadFrame(PropertyTable table, string key, VoxelGrid size, BinarySaveDataRepository bytes)
    {
        if (bytes.RetrieveDataFromRepository(table.GetValueOrDefault(key) as string) is not { } block)
            return null;
        try
        {
            return FrameBlob.Decompress(block, size, Voxel.SERIALIZATION_FORMAT.SRGB);
        }
        catch (InvalidDataException)
        {
            return null;
        }
    }
}
