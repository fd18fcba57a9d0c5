using Brelun.VoxelEngine;
using Platform.Maths;

namespace Brelun.Tests.Voxels;

public class ValueTests
{
    [Theory]
    [InlineData(true, 2)]
    [InlineData(false, 4)]
    public void A_box_of_voxels_is_copied_as_far_as_both_arrays_reach(bool activeOnly, int changed)
    {
        VoxelPoint size = new(2, 2, 2), smaller = new(2, 2, 1);
        Voxel red = Voxel.Solid(new Colour32(255, 0, 0)), old = Voxel.Solid(new Colour32(0, 0, 255));
        // Every second voxel is solid; the upper half has no place in the smaller array.
        Voxel[] source = [red, default, red, default, red, default, red, default], target = [old, old, old, old];
        Helper.CopyVoxelsInBox(source, target, size, smaller, activeOnly);
        Assert.Equal(changed, target.Count(voxel => voxel != old));
        Assert.Equal(2, target.Count(voxel => voxel == red));
    }

    [Fact]
    public void Bytes_of_pictures_are_read_in_their_order()
    {
        Assert.Equal("#0A1400", new Color24Bit(0x0A1400).ToString());
        Assert.Equal(new Vector4(1, 0.2f, 0, 1), new Color24Bit(255, 51, 0).ReadRGB());
        Assert.Equal(new Vector4(0.2f, 0, 1, 1), new Color32Bit(255, 51, 0, 255).ReadARGB());
        Assert.Equal(new Vector4(1, 0.2f, 0, 1), new Color32Bit(255, 51, 0, 255).ReadRGBA());
    }
}
