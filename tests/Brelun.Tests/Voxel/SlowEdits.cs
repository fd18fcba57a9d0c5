using Brelun.VoxelEngine;
using Platform.Maths;
using OpType = Brelun.VoxelEngine.PendingVoxelOperation.OpType;

namespace Brelun.Tests.Voxels;

/// <summary>All edits in their plainest form: one voxel after the other, nothing skipped, nothing remembered.</summary>
internal sealed class SlowEdits(Voxel[] voxels, VoxelGrid size, TestBrush brush)
{
    private readonly Voxel[] m_before = [.. voxels];
    private readonly float[] m_strongest = new float[voxels.Length];

    internal void Apply(in PendingVoxelOperation op)
    {
        (int x, int y, int z) = op.arrayPos;
        var low = new VoxelPoint(op.arrayPosFloat);
        Vector4 colour = op.aColor;
        float blend = op.colorBlendIntensity, threshold = op.threshold;
        switch (op.operationType)
        {
            case OpType.SET_COLOR: Set(x, y, z, Solid(colour)); break;
            case OpType.SET_COLOR_NO_OVERWRITE: Add(x, y, z, colour); break;
            case OpType.REMOVE_VOXEL: Remove(x, y, z); break;
            case OpType.PAINT_VOXEL: Paint(x, y, z, colour, blend); break;
            case OpType.SET_COLOR_SAMPLE: AddSample(op.arrayPosFloat, colour, threshold, blend); break;
            case OpType.REMOVE_WITH_SAMPLE: RemoveSample(op.arrayPosFloat, threshold); break;
            case OpType.ADD_BOX: ForBox(low, op.arrayPos, (i, j, k) => Add(i, j, k, colour)); break;
            case OpType.PAINT_BOX: ForBox(low, op.arrayPos, (i, j, k) => Paint(i, j, k, colour, 1)); break;
            case OpType.REMOVE_BOX: ForBox(low, op.arrayPos, Remove); break;
            case OpType.ADD_SPHERE: ForBall(op.arrayPos, threshold, (i, j, k) => Add(i, j, k, colour)); break;
            case OpType.PAINT_SPHERE: ForBall(op.arrayPos, threshold, (i, j, k) => Paint(i, j, k, colour, 1)); break;
            case OpType.REMOVE_SPHERE: ForBall(op.arrayPos, threshold, Remove); break;
            case OpType.ADJUST_ALL_COLORS: ForBox(new(0, 0, 0), (size.X, size.Y, size.Z), (i, j, k) => Adjust(i, j, k, (x, y, z), 1)); break;
            case OpType.APPLY_BRUSH: Stamp(op, (at, own) => AddSample(at, own * colour, threshold, blend)); break;
            case OpType.REMOVE_BRUSH: Stamp(op, (at, _) => RemoveSample(at, threshold)); break;
            case OpType.ADJ_COL_BRUSH: Press(op); break;
        }
    }

    private void Set(int x, int y, int z, Voxel voxel)
    {
        if (size.Contains(x, y, z))
            voxels[size.IndexOf(x, y, z)] = voxel;
    }

    private Voxel Get(int x, int y, int z) => size.Contains(x, y, z) ? voxels[size.IndexOf(x, y, z)] : default;

    private void Add(int x, int y, int z, Vector4 colour)
    {
        if (!Get(x, y, z).Active)
            Set(x, y, z, Solid(colour));
    }

    private void Remove(int x, int y, int z)
    {
        if (Get(x, y, z) is { Active: true } old)
            Set(x, y, z, old with { State = VoxelState.Inactive });
    }

    private void Paint(int x, int y, int z, Vector4 colour, float blend)
    {
        if (Get(x, y, z) is { Active: true } old)
            Set(x, y, z, Solid(Mix(Float(old.Color), colour, blend)));
    }

    private void Adjust(int x, int y, int z, (int Brightness, int Saturation, int Hue) change, float weight)
    {
        if (Get(x, y, z) is not { State: not VoxelState.Inactive } old || (weight != 1 && !old.Active))
            return;
        Vector4 colour = Float(old.Color);
        (float h, float s, float v) = new Colour(colour.X, colour.Y, colour.Z).ToHsv();
        Vector4 changed = Colour.FromHsv(h + change.Hue / 360f, s * (change.Saturation / 100f), v * (change.Brightness / 100f)).ToVector();
        Set(x, y, z, old with { Color = Solid(Mix(colour, changed, weight)).Color });
    }

    private void Press(PendingVoxelOperation op)
    {
        (int brightness, int saturation, int hue) = op.arrayPos;
        var covered = new Dictionary<(int X, int Y, int Z), float>();
        Stamp(op, (at, _) => ForCorners(at, (x, y, z, weight) => covered[(x, y, z)] = Math.Min(covered.GetValueOrDefault((x, y, z)) + Math.Clamp(weight, 0, 1), 1)));
        foreach (((int x, int y, int z), float part) in covered)
        {
            float strength = part * (Math.Abs(brightness - 100) + Math.Abs(saturation - 100) + Math.Abs(hue));
            if (!Get(x, y, z).Active || strength <= m_strongest[size.IndexOf(x, y, z)])
                continue;
            m_strongest[size.IndexOf(x, y, z)] = strength;
            Set(x, y, z, m_before[size.IndexOf(x, y, z)]);
            Adjust(x, y, z, op.arrayPos, part);
        }
    }

    private void AddSample(Vector3 at, Vector4 colour, float threshold, float blend) => ForCorners(at, (x, y, z, weight) =>
    {
        if (Get(x, y, z).Active)
            Paint(x, y, z, colour, weight * blend);
        else if (weight * blend >= threshold)
            Set(x, y, z, Solid(colour));
    });

    private void RemoveSample(Vector3 at, float threshold) => ForCorners(at, (x, y, z, weight) =>
    {
        if (weight >= threshold)
            Remove(x, y, z);
    });

    private void Stamp(PendingVoxelOperation op, Action<Vector3, Vector4> sample)
    {
        VoxelPoint side = brush.GetBrushSize();
        for (int x = 0; x < side.X; x++)
            for (int y = 0; y < side.Y; y++)
                for (int z = 0; z < side.Z; z++)
                    if (brush.GetBrushVoxels()[x + side.X * (y + side.Y * z)] is { Active: true } own)
                        sample(op.arrayPosFloat + op.brushRotation.Rotate(new Vector3(x - side.X / 2, y - side.Y / 2, z - side.Z / 2) * op.brushScale), Float(own.Color));
    }

    private static void ForCorners(Vector3 at, Action<int, int, int, float> change)
    {
        (int x, int y, int z) = ((int)at.X, (int)at.Y, (int)at.Z);
        (float fx, float fy, float fz) = (at.X - x, at.Y - y, at.Z - z);
        for (int i = 0; i < 8; i++)
            change(x + (i & 1), y + (i >> 1 & 1), z + (i >> 2), ((i & 1) == 0 ? 1 - fx : fx) * ((i & 2) == 0 ? 1 - fy : fy) * ((i & 4) == 0 ? 1 - fz : fz));
    }

    private static void ForBox(VoxelPoint low, (int X, int Y, int Z) high, Action<int, int, int> change)
    {
        for (int x = low.X; x <= high.X; x++)
            for (int y = low.Y; y <= high.Y; y++)
                for (int z = low.Z; z <= high.Z; z++)
                    change(x, y, z);
    }

    private static void ForBall((int X, int Y, int Z) centre, float radius, Action<int, int, int> change)
    {
        int reach = (int)MathF.Round(radius);
        ForBox(new(centre.X - reach, centre.Y - reach, centre.Z - reach), (centre.X + reach, centre.Y + reach, centre.Z + reach), (x, y, z) =>
        {
            if (new Vector3(x - centre.X, y - centre.Y, z - centre.Z).LengthSquared() <= radius * radius)
                change(x, y, z);
        });
    }

    private static Voxel Solid(Vector4 colour) => Voxel.Solid(new Colour32(Byte(colour.X), Byte(colour.Y), Byte(colour.Z), Byte(colour.W)));
    private static byte Byte(float c) => (byte)MathF.Round(Math.Clamp(c, 0, 1) * 255);
    private static Vector4 Float(Colour32 c) => new(c.R / 255f, c.G / 255f, c.B / 255f, c.A / 255f);
    private static Vector4 Mix(Vector4 a, Vector4 b, float t) => a + (b - a) * Math.Clamp(t, 0, 1);
}

/// <summary>Solid in some of its voxels, in many colours.</summary>
internal sealed class TestBrush(VoxelPoint size, Voxel[] voxels) : I_VoxelBrush
{
    internal static TestBrush Full(int x, int y, int z) =>
        new(new(x, y, z), [.. Enumerable.Repeat(Voxel.Solid(Colour32.White), x * y * z)]);

    public Voxel[] GetBrushVoxels() => voxels;
    public VoxelPoint GetBrushSize() => size;
    public ColorBlendMode GetBlendMode() => ColorBlendMode.MULTIPLY;
}
