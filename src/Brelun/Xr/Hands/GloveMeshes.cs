using Platform.Xr;

namespace Brelun.Xr;

/// <summary>The parts of a gloved hand, one for each bone that moves by itself. Shared: never change them.</summary>
internal static class GloveMeshes
{
    /// <summary>Colour of a glove, in place of which others see the person's own.</summary>
    internal static readonly Colour32 s_glove = Colour.Hex("#666DBB").ToBytes();
    internal static readonly Colour32 s_tip = Colour.Hex("#9DA4EA").ToBytes();
    private static readonly Colour32 s_cuff = Colour.Hex("#F5EAD6").ToBytes();
    internal static readonly Colour32 s_light = Colour.Hex("#7FD4FF").ToBytes();

    // First and last radius of thumb, index, middle, ring and little finger.
    private static readonly (float Root, float Tip)[] s_radii =
        [(0.0145f, 0.0105f), (0.0112f, 0.0092f), (0.0114f, 0.0094f), (0.0110f, 0.0090f), (0.0100f, 0.0082f)];

    private static readonly Lazy<Mesh> s_rightPalm = new(() => MakePalm(isLeft: false));
    private static readonly Lazy<Mesh> s_leftPalm = new(() => MakePalm(isLeft: true));
    private static readonly Lazy<Mesh?[]> s_bones = new(MakeBones);

    internal static Material Material { get; } = new(Shading.Lit, Colour.White) { Roughness = 0.72f };

    /// <summary>Makes the material of a glass hand, drawn after all else that one sees through.</summary>
    internal static Material MakeGlass()
    {
        Material glass = Material.Clone();
        (glass.IsTransparent, glass.ShowsNearestOnly, glass.DrawOrder) = (true, true, 3100);
        return glass;
    }

    internal static Material FlashMaterial { get; } = new(Shading.Lit, Colour.White * 1.4f) { Roughness = 0.72f };

    internal static Mesh Palm(bool isLeft) => (isLeft ? s_leftPalm : s_rightPalm).Value;

    /// <summary>Meshes of the bones in the order of <see cref="HandSkeleton"/>; those inside the palm and at the very tips have none.</summary>
    internal static ReadOnlySpan<Mesh?> Bones => s_bones.Value;

    private static Mesh?[] MakeBones()
    {
        var joints = new Pose[HandSkeleton.k_boneCount];
        HandSkeleton.Bend(false, 0, 0, 0, joints);
        var meshes = new Mesh?[joints.Length];
        for (int finger = 0; finger < s_radii.Length; finger++)
            for (int bone = 1; bone < HandSkeleton.k_bonesPerFinger - 1; bone++)
            {
                int index = finger * HandSkeleton.k_bonesPerFinger + bone;
                float length = Vector3.Distance(joints[index].Position, joints[index + 1].Position);
                (float root, float tip) = s_radii[finger];
                meshes[index] = MakeBone(length, Scalar.Lerp(root, tip, (bone - 1) / 3f), Scalar.Lerp(root, tip, bone / 3f), hasTip: finger < 2 && bone == 3);
            }
        return meshes;
    }

    private static Mesh MakeBone(float length, float startRadius, float endRadius, bool hasTip)
    {
        var builder = new MeshBuilder { Colour = s_glove };
        // The last joint is where the finger ends, not the middle of a ball.
        float end = hasTip ? length - endRadius : length;
        AddPiece(builder, 0, end, startRadius, endRadius);
        if (hasTip)
        {
            builder.Colour = s_tip;
            AddPiece(builder, end - 0.003f, end + 0.001f, endRadius * 1.03f, endRadius * 1.03f);
        }
        return builder.ToMesh("Finger bone");
    }

    private static void AddPiece(MeshBuilder builder, float start, float end, float startRadius, float endRadius) =>
        Limbs.AddTube(builder, [(new Vector3(0, 0, start), new Vector2(startRadius)), (new Vector3(0, 0, end), new Vector2(endRadius))]);

    /// <summary>Makes the palm of hulls: rows of place (z, y) and size (width, height).</summary>
    private static Mesh MakePalm(bool isLeft)
    {
        var builder = new MeshBuilder { Colour = s_glove };
        Limbs.AddHull(builder, 2.7f,
        [
            new(0, 0, 0.056f, 0.035f), new(0.020f, 0, 0.064f, 0.0345f), new(0.050f, 0.001f, 0.079f, 0.031f),
            new(0.078f, 0.001f, 0.0835f, 0.0265f), new(0.090f, 0.001f, 0.080f, 0.0225f),
        ]);
        Solids.AddBall(builder, new(0.0185f, 0.0165f, 0.033f), new(-0.023f, -0.0085f, 0.034f));
        Solids.AddBall(builder, new(0.015f, 0.013f, 0.033f), new(0.024f, -0.008f, 0.038f));
        builder.Colour = s_light;
        Limbs.AddHull(builder, 2.3f, [new(-0.006f, 0, 0.062f, 0.042f), new(0.002f, 0, 0.061f, 0.041f)]);
        builder.Colour = s_cuff;
        // Nobody has an arm: it ends round and closed.
        Limbs.AddHull(builder, 2.3f,
        [
            new(-0.071f, 0, 0.034f, 0.024f), new(-0.065f, 0, 0.056f, 0.041f), new(-0.054f, 0, 0.071f, 0.052f),
            new(-0.038f, 0, 0.073f, 0.053f), new(-0.004f, 0, 0.063f, 0.043f),
        ]);
        if (isLeft)
            builder.Transform(Matrix4x4.CreateScale(-1, 1, 1));
        return builder.ToMesh("Palm");
    }
}
