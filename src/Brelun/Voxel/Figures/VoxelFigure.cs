using System.Globalization;

namespace Brelun.VoxelEngine;

/// <summary>
/// A voxel model written as text: parts parted by ";", each a colour and three ranges "from:to" or single numbers.
/// Later parts paint over earlier ones. A "2" in front also makes the part's mirror image at -x; a "c" behind leaves
/// out the corners, an "e" the edges. The figure stands on y = 0.
/// </summary>
/// <param name="ChunkSize">Each chunk has a hull of its own: what lies between two of them stays free.</param>
internal sealed record VoxelFigure(float VoxelSize, string Text, int ChunkSize = 12)
{
    private readonly record struct Range(int From, int To)
    {
        internal Range Mirrored => new(-To, -From);
        internal bool IsEnd(int i) => i == From || i == To;
    }

    private readonly record struct Part(Colour Colour, Range X, Range Y, Range Z, int CutSides);

    /// <summary>Places the figure on the stage, with a body, so that it can fall and be thrown.</summary>
    internal VoxelVolumeController Spawn(Vector3 localPosition, float yaw)
    {
        Part[] parts = [.. Text.Split(';').SelectMany(Read)];
        var low = new VoxelPoint(parts.Min(part => part.X.From), parts.Min(part => part.Y.From), parts.Min(part => part.Z.From));
        var size = new VoxelPoint(parts.Max(part => part.X.To) - low.X + 1, parts.Max(part => part.Y.To) - low.Y + 1, parts.Max(part => part.Z.To) - low.Z + 1);
        Quaternion rotation = Rotation.FromEuler(0, yaw, 0);
        // Models hang at their middle; the figure's text counts from the voxel it stands on.
        Vector3 middle = (low.ToFloatVector() + size.ToFloatVector() / 2 - new Vector3(0.5f, 0, 0.5f)) * VoxelSize;
        var model = ItemManager.Instance.Spawn((int)InternalItems.VoxelVolume, ItemType.Internal, localPosition + rotation.Rotate(middle), rotation, 0)!
            .Get<VoxelVolumeController>()!;
        Fill(model, parts, low, size);
        model.AttachComponent(NETWORK_COMPONENT_ID.PHYSICS_COMPONENT);
        return model;
    }

    private void Fill(VoxelVolumeController model, Part[] parts, VoxelPoint low, VoxelPoint size)
    {
        VoxelVolume volume = model.GetVoxelVolume();
        volume.AddFrame(0);
        volume.Reshape(new VoxelGrid(size.X, size.Y, size.Z), VoxelSize, ChunkSize, clearData: true);
        model.SetMaxChunkSize(ChunkSize);
        VoxelPendingOperationQueue queue = volume.GetNewPendingOperationsQueue(4096);
        foreach (Part part in parts)
            for (int x = part.X.From; x <= part.X.To; x++)
                for (int y = part.Y.From; y <= part.Y.To; y++)
                    for (int z = part.Z.From; z <= part.Z.To; z++)
                    {
                        int ends = (part.X.IsEnd(x) ? 1 : 0) + (part.Y.IsEnd(y) ? 1 : 0) + (part.Z.IsEnd(z) ? 1 : 0);
                        if (ends < part.CutSides)
                            queue.SetVoxel(part.Colour, new VoxelPoint(x - low.X, y - low.Y, z - low.Z));
                    }
        volume.ApplyPendingOperationQueue(queue);
    }

    private static IEnumerable<Part> Read(string text)
    {
        string[] words = text.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
        bool isDouble = words[0] == "2";
        if (isDouble)
            words = words[1..];
        int cut = words.Length < 5 ? 4 : words[4] == "c" ? 3 : 2;
        var part = new Part(FigureColours.Named(words[0]), ReadRange(words[1]), ReadRange(words[2]), ReadRange(words[3]), cut);
        yield return part;
        if (isDouble)
            yield return part with { X = part.X.Mirrored };
    }

    private static Range ReadRange(string text)
    {
        string[] ends = text.Split(':');
        int from = int.Parse(ends[0], CultureInfo.InvariantCulture);
        return new Range(from, ends.Length > 1 ? int.Parse(ends[1], CultureInfo.InvariantCulture) : from);
    }
}
