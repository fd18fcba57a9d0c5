/*
 * Works out how many voxels each axis gets, and how large one voxel is, from an object's
 * dimensions and a budget. The count along the longest side comes first, the other two follow from
 * it in proportion. Rounding, and lifting thin sides to one voxel, can carry the product past the
 * budget.
 */
namespace Brelun.VoxelEngine;

public sealed partial class SceneObjectVoxelScanner
{
    private const float k_flat = 0.00001f;

    /// <summary>A grid with the object's proportions that holds about as many voxels as the budget allows.</summary>
    /// <param name="maxSideLength">What the longest side is to measure.</param>
    public static void CalculateSizesForBudget(int voxelBudget, float maxSideLength, Vector3 itsWorldDimensions, out int sizeX, out int sizeY,
        out int sizeZ, out float voxelSize)
    {
        if (voxelBudget <= 0)
        {
            Log.Error($"invalid voxel budget: {voxelBudget}");
            voxelBudget = 3;
        }
        // Negated so that NaN is caught as well.
        if (!(maxSideLength > 0))
        {
            Log.Error($"invalid maxSideLength: {maxSideLength}");
            maxSideLength = 0.01f;
        }
        Vector3 size = itsWorldDimensions;
        float budget = voxelBudget, longest = size.LargestComponent();
        int along = Scalar.Approximately(size.X, longest) ? 0 : Scalar.Approximately(size.Y, longest) ? 1 : 2;
        (int p, int q) = along switch { 0 => (1, 2), 1 => (0, 2), _ => (0, 1) };
        float ratioP = longest > 0 ? size[p] / longest : 0, ratioQ = longest > 0 ? size[q] / longest : 0;
        // With side ratios p and q, n voxels along the longest side make n * n * n * p * q in all.
        // A 2 x 1 x 1 object with a budget of 2000 gives cbrt(2000 / 0.25) = 20, so 20 x 10 x 10.
        // One flat side drops out, which leaves a square root.
        float count = size[p] > k_flat && size[q] > k_flat
            ? MathF.Cbrt(budget / (ratioP * ratioQ))
            : MathF.Sqrt(budget / (size[p] > k_flat ? ratioP : ratioQ));
        // A ratio of zero has made the count infinite; this brings it back to the budget.
        count = Math.Clamp(count, 1, budget);

        Span<int> counts = stackalloc int[3];
        counts[along] = (int)MathF.Round(count);
        counts[p] = (int)MathF.Round(Math.Clamp(ratioP * count, 1, budget));
        counts[q] = (int)MathF.Round(Math.Clamp(ratioQ * count, 1, budget));
        (sizeX, sizeY, sizeZ) = (counts[0], counts[1], counts[2]);
        voxelSize = maxSideLength / counts[along];
    }
}
