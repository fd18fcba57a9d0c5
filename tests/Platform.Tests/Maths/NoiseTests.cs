/*
 * Walks through Noise.At in small steps along a slanted line and checks range, mean and
 * smoothness.
 */
using System.Numerics;
using Platform.Maths;

namespace Platform.Tests.Maths;

public class NoiseTests
{
    [Fact]
    public void Near_points_have_near_values_and_far_ones_differ()
    {
        // Starts with the value at zero, so that the first step is measured as well.
        float lowest = 0, highest = 0, sum = 0, longestJump = 0, last = Noise.At(default);
        const int count = 40_000;
        for (int i = 1; i <= count; i++)
        {
            // Crosses cells on all axes, below zero as well.
            float value = Noise.At(new Vector4(0.01f, -0.0071f, 0.0043f, 0.0017f) * i);
            (lowest, highest, sum) = (MathF.Min(lowest, value), MathF.Max(highest, value), sum + value);
            longestJump = MathF.Max(longestJump, MathF.Abs(value - last));
            last = value;
        }
        Assert.InRange(lowest, -1, -0.6f);
        Assert.InRange(highest, 0.6f, 1);
        Assert.InRange(sum / count, -0.05f, 0.05f);
        // A step is about 0.013 long, so values may change by some 4.6 per unit at most.
        Assert.True(longestJump < 0.06f, $"it jumps by {longestJump}");
    }
}
