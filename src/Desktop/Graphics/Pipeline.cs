using Silk.NET.OpenGL;

namespace Desktop.Graphics;

/// <summary>The program and the fixed settings that a kind of surface is drawn with.</summary>
internal sealed class Pipeline(ShaderProgram program, int key)
{
    internal const int k_textured = 1 << 4, k_skinned = 1 << 5, k_blended = 1 << 6, k_doubleSided = 1 << 7;
    internal const int k_ignoresDepth = 1 << 8, k_shiny = 1 << 9, k_shadowed = 1 << 10, k_fromSun = 1 << 11;
    internal const int k_baked = 1 << 12, k_behindPanes = 1 << 13, k_sunless = 1 << 14, k_count = 1 << 15;

    internal ShaderProgram Program => program;
    internal Shading Shading => (Shading)(key & 15);
    internal bool IsBlended => (key & k_blended) != 0;

    /// <param name="sunlight">What may keep the sun from lit things: <see cref="k_shadowed"/>, <see cref="k_behindPanes"/>, <see cref="k_sunless"/>.</param>
    internal static int KeyOf(Material material, bool isSkinned, int sunlight)
    {
        int key = (int)material.Shading;
        if (material.Texture is { IsDestroyed: false })
            key |= k_textured;
        if (isSkinned)
            key |= k_skinned;
        if (material.IsTransparent)
            key |= k_blended;
        if (material.IsDoubleSided)
            key |= k_doubleSided;
        if (material.IgnoresDepth)
            key |= k_ignoresDepth;
        if (material.Shading == Shading.Lit)
        {
            key |= (sunlight & k_sunless) != 0 ? k_sunless : sunlight;
            if (material.HasBakedShade)
                key |= k_baked;
            else if (material.Metallic > 0 || material.Roughness < 0.7f)
                key |= k_shiny;
        }
        return key;
    }

    internal static bool CastsShadow(Material material) =>
        !material.IsTransparent && material.Shading is Shading.Lit or Shading.MatCap;

    internal static int DepthKeyOf(Material material, bool isSkinned) =>
        (int)Shading.DepthOnly | (isSkinned ? k_skinned : 0) | (material.IsDoubleSided ? k_doubleSided : 0);

    /// <summary>The same as the sun sees it.</summary>
    internal static int ShadowKeyOf(Material material, bool isSkinned) => DepthKeyOf(material, isSkinned) | k_fromSun;

    internal void Apply(GL gl)
    {
        program.Use();
        Switch(gl, EnableCap.Blend, IsBlended);
        Switch(gl, EnableCap.CullFace, (key & k_doubleSided) == 0);
        Switch(gl, EnableCap.DepthTest, (key & k_ignoresDepth) == 0);
        gl.DepthMask(!IsBlended);
        bool paints = Shading != Shading.DepthOnly;
        gl.ColorMask(paints, paints, paints, paints);
    }

    private static void Switch(GL gl, EnableCap what, bool on)
    {
        if (on)
            gl.Enable(what);
        else
            gl.Disable(what);
    }
}
