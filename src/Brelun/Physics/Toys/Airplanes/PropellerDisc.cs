/*
 * Shares one see-through mesh of radius 1 among the discs of all propellers, so a disc differs
 * only in its scale and material. AddTo returns the disc inactive, and it stays unseen until the
 * caller activates it.
 */
namespace Brelun.Physics;

/// <summary>What the eye makes of blades that spin fast.</summary>
internal static class PropellerDisc
{
    internal static readonly Material s_pale = MakeMaterial(new(0.93f, 0.87f, 0.76f)), s_dark = MakeMaterial(new(0.2f, 0.18f, 0.3f));

    /// <summary>A disc with a radius of 1, about the z axis.</summary>
    private static Mesh Mesh { get; } = Make();

    /// <summary>Gives a propeller its disc, about the z axis, which is hidden at first.</summary>
    internal static SceneObject AddTo(BuildScope scope, SceneObject propeller, float radius, Material material)
    {
        SceneObject disc = scope.Child("Disc", parent: propeller);
        disc.Add<MeshRenderer>(look => (look.Mesh, look.Material, look.CastsShadows) = (Mesh, material, false));
        disc.Transform.LocalScale = new Vector3(radius);
        disc.SetActive(false);
        return disc;
    }

    private static Material MakeMaterial(Colour colour) => new(Shading.Unlit, colour) { IsTransparent = true, IsDoubleSided = true };

    private static Mesh Make()
    {
        const int sides = 40;
        var builder = new MeshBuilder();
        // From the hub outwards: nothing is drawn within 0.12, and the last ring has alpha 0 so
        // that the rim fades out.
        foreach ((float radius, byte alpha) in (ReadOnlySpan<(float, byte)>)[(0.12f, 95), (0.8f, 60), (0.97f, 110), (1, 0)])
        {
            builder.Colour = Colour32.White with { A = alpha };
            for (int i = 0; i < sides; i++)
            {
                (float sin, float cos) = MathF.SinCos(MathF.Tau * i / sides);
                builder.AddVertex(new Vector3(cos, sin, 0) * radius, Vector3.UnitZ);
            }
        }
        // Four rings of vertices bound three bands, so this count must change along with the list
        // of rings.
        for (int ring = 0; ring < 3; ring++)
            for (int i = 0; i < sides; i++)
            {
                // The remainder closes the circle: in ring 1, side 39 joins vertices 79, 119, 80
                // and 40.
                int inner = ring * sides, next = (i + 1) % sides;
                builder.AddQuad(inner + i, inner + sides + i, inner + sides + next, inner + next);
            }
        return builder.ToMesh("Propeller disc");
    }
}
