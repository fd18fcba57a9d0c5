using Silk.NET.OpenGL;

namespace Desktop.Graphics;

/// <summary>The program and the fixed settings that a kind of surface is drawn with.</summary>
internal sealed class Pipeline(ShaderProgram program, int key)
{
    internal const int k_textured = 1 << 4, k_skinned = 1 << 5, k_blended = 1 << 6, k_doubleSided = 1 << 7;
    internal const int k_ignoresDepth = 1 << 8, k_shiny = 1 << 9, k_shadowed = 1 << 10, k_fromSun = 1 << 11;
    internal const int k_baked = 1 << 12, k_behindPanes = 1 << 13, k_sunless = 1 << 14;
    internal const int k_detailed = 1 << 15, k_cutOut = 1 << 16, k_morphed = 1 << 17, k_mirrored = 1 << 18;
    internal const int k_metal = 1 << 19, k_behindLargeWindow = 1 << 20, k_foremost = 1 << 21, k_level = 1 << 22, k_bits = 23;

    /// <summary>A shading that no material asks for: unlit ones have it while they show a film.</summary>
    internal const int k_film = 15;

    /// <summary>What shape a thing is drawn in, whatever its surface: these are added to any key.</summary>
    internal const int k_shape = k_skinned | k_morphed | k_mirrored;

    internal ShaderProgram Program => program;
    internal Shading Shading => (Shading)(key & 15);
    internal bool IsBlended => (key & k_blended) != 0;

    /// <param name="sunlight">What may keep the sun from lit things: <see cref="k_shadowed"/>, <see cref="k_behindPanes"/> and so on.</param>
    /// <param name="shape">Any of <see cref="k_shape"/>.</param>
    internal static int KeyOf(Material material, int shape, int sunlight)
    {
        int key = (material.Texture?.Planes is null ? (int)material.Shading : k_film) | shape;
        if (material.Texture is { IsDestroyed: false })
            key |= k_textured;
        if (material.IsTransparent)
            key |= k_blended;
        if (material.IsDoubleSided)
            key |= k_doubleSided;
        if (material.IgnoresDepth)
            key |= k_ignoresDepth;
        if (material.IsForemost)
            key |= k_foremost;
        if (HasHoles(material))
            key |= k_cutOut;
        if (material.Shading == Shading.Shade)
            key |= k_shadowed | k_level;
        if (material.Shading == Shading.Lit)
        {
            key |= (sunlight & k_sunless) != 0 ? k_sunless : material.HasBakedShade ? sunlight : sunlight & ~k_level;
            if (material.HasBakedShade)
                key |= k_baked;
            else if (material.Detail is not null)
                key |= k_detailed | k_shiny | k_metal;
            else if (material.Metallic > 0)
                key |= k_shiny | k_metal;
            else if (material.Roughness < 0.7f)
                key |= k_shiny;
        }
        return key;
    }

    internal static bool CastsShadow(Material material) =>
        !material.IsTransparent && material.Shading is Shading.Lit or Shading.MatCap;

    internal static int DepthKeyOf(Material material, int shape) =>
        (int)Shading.DepthOnly | shape | (material.IsDoubleSided ? k_doubleSided : 0) | (HasHoles(material) ? k_cutOut | k_textured : 0);

    /// <summary>Key for the depth of a shape as the sun sees it.</summary>
    internal static int ShadowKeyOf(Material material, int shape) => DepthKeyOf(material, shape) | k_fromSun;

    internal void Apply(GL gl)
    {
        program.Use();
        Switch(gl, EnableCap.Blend, IsBlended);
        Switch(gl, EnableCap.CullFace, (key & k_doubleSided) == 0);
        Switch(gl, EnableCap.DepthTest, (key & k_ignoresDepth) == 0);
        Switch(gl, EnableCap.SampleAlphaToCoverage, (key & k_cutOut) != 0);
        gl.FrontFace((key & k_mirrored) != 0 ? FrontFaceDirection.Ccw : FrontFaceDirection.CW);
        gl.DepthMask(!IsBlended);
        // Nothing else is so near to the eye that it has a depth below this.
        gl.DepthRange(0, (key & k_foremost) != 0 ? 0.4 : 1);
        bool paints = Shading != Shading.DepthOnly;
        gl.ColorMask(paints, paints, paints, paints);
    }

    private static bool HasHoles(Material material) =>
        material.AlphaCutoff > 0 && material.Shading is Shading.Lit or Shading.Unlit && material.Texture is { IsDestroyed: false };

    private static void Switch(GL gl, EnableCap what, bool on)
    {
        if (on)
            gl.Enable(what);
        else
            gl.Disable(what);
    }
}
