/*
 * Describes one voxel edit as a plain value that a queue stores and a job applies afterwards. One
 * set of fields serves all types of edit, so what a field means depends on operationType, and the
 * static makers settle it. Each maker sets just the fields that its type needs, mostly through the
 * private helpers At, Box and Brush, and the others stay zero. Whoever reads an edit must
 * therefore look at its type before its fields.
 */
namespace Brelun.VoxelEngine;

/// <summary>One voxel edit, written down to be applied later by a job.</summary>
public readonly record struct PendingVoxelOperation
{
    public OpType operationType { get; init; }

    /// <summary>A place between voxels, or the lower corner of a box.</summary>
    public Vector3 arrayPosFloat { get; init; }

    /// <summary>A voxel, the centre of a ball, the upper corner of a box, or a colour adjustment.</summary>
    public (int x, int y, int z) arrayPos { get; init; }

    /// <summary>
    /// The colour of the edit as a vector. When a brush is applied, VoxelSlab.Stamp multiplies it
    /// with the colour of each brush voxel if the blend mode is MULTIPLY, and otherwise takes the
    /// brush voxel's colour alone.
    /// </summary>
    public Vector4 aColor { get; init; }

    /// <summary>Least weight that adds or removes; the radius of a ball.</summary>
    public float threshold { get; init; }

    public float colorBlendIntensity { get; init; }
    /// <summary>
    /// Stamp turns the unit axes by brushRotation and multiplies them by brushScale, so at a scale
    /// of 2 neighbouring brush voxels land two voxels apart.
    /// </summary>
    public float brushScale { get; init; }
    public Quaternion brushRotation { get; init; }

    /// <summary>
    /// ApplyBatchOperationsJob.EstimateWork guesses the cost of an edit by its type and counts a
    /// type that it doesn't list as a single voxel update. A new type that touches many voxels
    /// needs a case there, or the work may be shared among too few threads.
    /// </summary>
    public enum OpType
    {
        SET_COLOR = 0,
        SET_COLOR_SAMPLE = 1,
        SET_COLOR_NO_OVERWRITE = 2,
        REMOVE_WITH_SAMPLE = 3,
        APPLY_BRUSH = 4,
        REMOVE_BRUSH = 5,
        REMOVE_VOXEL = 6,
        PAINT_VOXEL = 7,
        ADD_BOX = 8,
        PAINT_BOX = 9,
        REMOVE_BOX = 10,
        ADD_SPHERE = 11,
        PAINT_SPHERE = 12,
        REMOVE_SPHERE = 13,
        ADJUST_ALL_COLORS = 14,
        ADJ_COL_BRUSH = 15,
    }

    public static PendingVoxelOperation GetSetColorOperation(Colour color, VoxelPoint position) =>
        At(OpType.SET_COLOR, position) with { aColor = color.ToVector() };

    public static PendingVoxelOperation GetSetColorNoOverwriteOperation(Colour color, VoxelPoint position) =>
        At(OpType.SET_COLOR_NO_OVERWRITE, position) with { aColor = color.ToVector() };

    public static PendingVoxelOperation GetSetColorWithSamplingOperation(Colour color, Vector3 position, float addVoxelThreshold, float blendIntensity) => new()
    {
        operationType = OpType.SET_COLOR_SAMPLE,
        arrayPosFloat = position,
        aColor = color.ToVector(),
        threshold = addVoxelThreshold,
        colorBlendIntensity = blendIntensity,
    };

    public static PendingVoxelOperation GetRemoveVoxelWithSamplingOperation(Vector3 position, float removeVoxelThreshold) =>
        new() { operationType = OpType.REMOVE_WITH_SAMPLE, arrayPosFloat = position, threshold = removeVoxelThreshold };

    public static PendingVoxelOperation GetApplyBrushOperation(
        Colour color, Vector3 position, float brushScale, Quaternion brushRotation, float addVoxelThreshold, float blendIntensity) =>
        Brush(OpType.APPLY_BRUSH, position, brushScale, brushRotation) with
        {
            aColor = color.ToVector(),
            threshold = addVoxelThreshold,
            colorBlendIntensity = blendIntensity,
        };

    public static PendingVoxelOperation GetRemoveWithBrushOperation(Vector3 position, float brushScale, Quaternion brushRotation, float removeVoxelThreshold) =>
        Brush(OpType.REMOVE_BRUSH, position, brushScale, brushRotation) with { threshold = removeVoxelThreshold };

    /// <summary>
    /// The three changes travel in arrayPos, because the place of a brush edit is in arrayPosFloat.
    /// VoxelSlab.EndPress takes them as brightness, saturation and hue, so their order must stay
    /// the same on both sides.
    /// </summary>
    public static PendingVoxelOperation GetAdjustColorsWithBrushOperation(
        Vector3 position, float brushScale, Quaternion brushRotation, float brightness, float saturation, float hue) =>
        Brush(OpType.ADJ_COL_BRUSH, position, brushScale, brushRotation) with { arrayPos = Adjustment(brightness, saturation, hue) };

    public static PendingVoxelOperation GetRemoveVoxelOperation(VoxelPoint position) => At(OpType.REMOVE_VOXEL, position);

    public static PendingVoxelOperation GetPaintVoxelOperation(Colour color, VoxelPoint position, float blendIntensity) =>
        At(OpType.PAINT_VOXEL, position) with { aColor = color.ToVector(), colorBlendIntensity = blendIntensity };

    public static PendingVoxelOperation GetAddBoxOperation(VoxelPoint bottomLeftFront, VoxelPoint topRightBack, Colour aColor) =>
        Box(OpType.ADD_BOX, bottomLeftFront, topRightBack) with { aColor = aColor.ToVector() };

    public static PendingVoxelOperation GetPaintBoxOperation(VoxelPoint bottomLeftFront, VoxelPoint topRightBack, Colour aColor) =>
        Box(OpType.PAINT_BOX, bottomLeftFront, topRightBack) with { aColor = aColor.ToVector() };

    public static PendingVoxelOperation GetRemoveBoxOperation(VoxelPoint bottomLeftFront, VoxelPoint topRightBack) =>
        Box(OpType.REMOVE_BOX, bottomLeftFront, topRightBack);

    /// <summary>
    /// The radius goes into threshold, where EstimateWork reads it to reckon the cube around the
    /// ball: a radius of 10 counts as 8 * 10 * 10 * 10 = 8000 updates, but never as more than the
    /// model has voxels.
    /// </summary>
    public static PendingVoxelOperation GetAddSphereOperation(VoxelPoint center, float radius, Colour aColor) =>
        At(OpType.ADD_SPHERE, center) with { threshold = radius, aColor = aColor.ToVector() };

    public static PendingVoxelOperation GetPaintSphereOperation(VoxelPoint center, float radius, Colour aColor) =>
        At(OpType.PAINT_SPHERE, center) with { threshold = radius, aColor = aColor.ToVector() };

    public static PendingVoxelOperation GetRemoveSphereOperation(VoxelPoint center, float radius) =>
        At(OpType.REMOVE_SPHERE, center) with { threshold = radius };

    /// <summary>
    /// Factors of 1 and a hue of 0 mean no change and are stored as (100, 100, 0). The casts cut
    /// off fractions: a brightness of 1.255 becomes 125, and a hue of -0.5 becomes 0.
    /// </summary>
    public static PendingVoxelOperation GetAdjustAllColorsOperation(float brightness, float saturation, float hue) =>
        new() { operationType = OpType.ADJUST_ALL_COLORS, arrayPos = Adjustment(brightness, saturation, hue) };

    private static PendingVoxelOperation At(OpType type, VoxelPoint position) =>
        new() { operationType = type, arrayPos = (position.X, position.Y, position.Z) };

    /// <summary>
    /// The upper corner goes through At into arrayPos, the lower one as floats into arrayPosFloat.
    /// Both are stored as given, without sorting.
    /// </summary>
    private static PendingVoxelOperation Box(OpType type, VoxelPoint lower, VoxelPoint upper) =>
        At(type, upper) with { arrayPosFloat = lower.ToFloatVector() };

    private static PendingVoxelOperation Brush(OpType type, Vector3 position, float scale, Quaternion rotation) =>
        new() { operationType = type, arrayPosFloat = position, brushScale = scale, brushRotation = rotation };

    /// <summary>An adjustment of colours as three whole numbers: the factors in hundredths, the hue in degrees.</summary>
    private static (int, int, int) Adjustment(float brightness, float saturation, float hue) =>
        ((int)(brightness * 100), (int)(saturation * 100), (int)hue);
}
