using System.Runtime.Intrinsics;

namespace Brelun.VoxelEngine;

/// <summary>
/// A sample lies between voxels and concerns the eight around it, each by its weight. They are computed side by side:
/// lane i is the voxel at x + bit 0, y + bit 1, z + bit 2. Sets of lanes are bits too.
/// </summary>
internal readonly ref partial struct VoxelSlab
{
    private const int k_allLanes = 0xFF, k_lowX = 0x55, k_lowY = 0x33, k_lowZ = 0x0F;

    /// <summary>The eight voxels around a place: the lowest one, and which of them lie in the slab and weigh anything.</summary>
    private readonly record struct Cell(int X, int Y, int Z, int First, int Lanes, Vector256<float> Weights);

    /// <summary>Colours what is there; fills empty voxels that carry enough of the sample.</summary>
    private void AddSample(Vector3 place, Vector4 colour, float threshold, float blend)
    {
        Cell cell = CellAround(place);
        Colour32 solid = colour.ToColour32();
        Vector256<uint> target = Vector256.Create(solid.Packed);
        Vector256<uint> old = Read(cell, out int active);
        Vector256<float> shares = cell.Weights * blend;
        int filled = cell.Lanes & ~active & Bits(Vector256.GreaterThanOrEqual(shares, Vector256.Create(threshold)));
        // Strokes pass over what they have just drawn most of the time.
        int painted = active & ~Bits(Vector256.Equals(old, target).AsSingle());
        if (painted != 0)
            Write(cell, painted, ColourLanes.From(old).Towards(ColourLanes.All(colour), shares).ToColours());
        if (filled != 0)
            Write(cell, filled, target);
    }

    private void RemoveSample(Vector3 place, float threshold)
    {
        Cell cell = CellAround(place);
        int removed = 0;
        for (int rest = cell.Lanes & Bits(Vector256.GreaterThanOrEqual(cell.Weights, Vector256.Create(threshold))); rest != 0; rest &= rest - 1)
        {
            ref Voxel voxel = ref m_voxels[cell.First + StepTo(BitOperations.TrailingZeroCount(rest))];
            if (!voxel.Active)
                continue;
            voxel = voxel with { State = VoxelState.Inactive };
            removed |= rest & -rest;
        }
        Mark(cell, removed);
    }

    private Cell CellAround(Vector3 place)
    {
        (int x, int y, int z) = ((int)place.X, (int)place.Y, (int)place.Z);
        Vector256<float> weights =
            Along(place.X - x, Vector256.Create(-1f, 1, -1, 1, -1, 1, -1, 1), Vector256.Create(1f, 0, 1, 0, 1, 0, 1, 0)) *
            Along(place.Y - y, Vector256.Create(-1f, -1, 1, 1, -1, -1, 1, 1), Vector256.Create(1f, 1, 0, 0, 1, 1, 0, 0)) *
            Along(place.Z - z, Vector256.Create(-1f, -1, -1, -1, 1, 1, 1, 1), Vector256.Create(1f, 1, 1, 1, 0, 0, 0, 0));
        int lanes = ~Bits(Vector256.Equals(weights, Vector256<float>.Zero))
            & Inside(x, 0, m_size.X, k_lowX) & Inside(y, 0, m_size.Y, k_lowY) & Inside(z, m_zStart, m_zEnd, k_lowZ);
        return new Cell(x, y, z, m_size.IndexOf(x, y, z), lanes, weights);

        static Vector256<float> Along(float fraction, Vector256<float> slope, Vector256<float> start) => slope * fraction + start;

        static int Inside(int low, int start, int end, int lowLanes) =>
            (low >= start && low < end ? lowLanes : 0) | (low + 1 >= start && low + 1 < end ? k_allLanes & ~lowLanes : 0);
    }

    private static int Bits(Vector256<float> lanes) => (int)lanes.ExtractMostSignificantBits();

    private int StepTo(int lane) => (lane & 1) + (-(lane >> 1 & 1) & m_size.X) + (-(lane >> 2) & m_size.X * m_size.Y);

    /// <summary>The colours of the cell's voxels, and which of them are solid.</summary>
    private Vector256<uint> Read(in Cell cell, out int active)
    {
        if (cell.Lanes == k_allLanes)
        {
            (int row, int layer) = (m_size.X, m_size.X * m_size.Y);
            ReadOnlySpan<Voxel> near = m_voxels.Slice(cell.First, row + 2), far = m_voxels.Slice(cell.First + layer, row + 2);
            active = Bit(near[0], 0) | Bit(near[1], 1) | Bit(near[row], 2) | Bit(near[row + 1], 3)
                | Bit(far[0], 4) | Bit(far[1], 5) | Bit(far[row], 6) | Bit(far[row + 1], 7);
            return Vector256.Create(
                near[0].Color.Packed, near[1].Color.Packed, near[row].Color.Packed, near[row + 1].Color.Packed,
                far[0].Color.Packed, far[1].Color.Packed, far[row].Color.Packed, far[row + 1].Color.Packed);
        }
        Span<uint> colours = stackalloc uint[Vector256<uint>.Count];
        active = 0;
        for (int rest = cell.Lanes; rest != 0; rest &= rest - 1)
        {
            int lane = BitOperations.TrailingZeroCount(rest);
            Voxel voxel = m_voxels[cell.First + StepTo(lane)];
            colours[lane] = voxel.Color.Packed;
            active |= Bit(voxel, lane);
        }
        return Vector256.Create(colours);

        static int Bit(in Voxel voxel, int lane) => (voxel.Active ? 1 : 0) << lane;
    }

    private void Write(in Cell cell, int lanes, Vector256<uint> colours)
    {
        for (int rest = lanes; rest != 0; rest &= rest - 1)
        {
            int lane = BitOperations.TrailingZeroCount(rest);
            m_voxels[cell.First + StepTo(lane)] = Voxel.Solid(Colour32.Unpack(colours.GetElement(lane)));
        }
        Mark(cell, lanes);
    }

    /// <summary>Marks the chunks around the changed voxels of a cell.</summary>
    private void Mark(in Cell cell, int lanes)
    {
        if (lanes == 0)
            return;
        m_dirty.MarkBox(
            cell.X + ((lanes & k_lowX) == 0 ? 1 : 0), cell.Y + ((lanes & k_lowY) == 0 ? 1 : 0), cell.Z + ((lanes & k_lowZ) == 0 ? 1 : 0),
            cell.X + ((lanes & ~k_lowX) == 0 ? 0 : 1), cell.Y + ((lanes & ~k_lowY) == 0 ? 0 : 1), cell.Z + ((lanes & ~k_lowZ) == 0 ? 0 : 1));
    }
}
