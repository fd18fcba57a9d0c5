/*
 * Builds the template of the beam from code: a small sphere for the end, a thin core line within a
 * wider, fainter halo, and a ring. The last step hands these parts, the colour and the computed
 * hum to the authored fields, which OnCreated, UpdatePoints and ApplyColors use without checking
 * for null.
 */
namespace Brelun.Manipulation;

public sealed partial class TractorBeam
{
    private const float k_haloAlpha = 0.22f;
    private const float k_glowSize = 0.009f;

    private static readonly Colour s_core = new(0.45f, 0.85f, 1);
    private static readonly Material s_light = new(Shading.Unlit, Colour.White) { IsTransparent = true };
    /// <summary>
    /// Must stand below s_core, since static fields are set in textual order. Sphere and ring share
    /// this material, so OnCreated clones it for the ring before ApplyColors tints it.
    /// </summary>
    private static readonly Material s_glow = new(Shading.Rim, Colour.White) { Accent = s_core };
    private static readonly AudioClip s_hum = Hum();

    private static readonly Lazy<Mesh> s_ring = MeshBuilder.DrawLater("Beam ring", builder =>
        Solids.AddRing(builder, 0.0065f, 0.0012f, Vector3.Zero, Rotation.FromEuler(90, 0, 0)));

    internal static readonly Template Template = new("Tractor beam", scope =>
    {
        SceneObject glow = scope.Child("End");
        glow.Transform.LocalScale = new Vector3(k_glowSize);
        AddMesh(glow, Primitives.Sphere);
        LineRenderer core = AddLine(scope.Child("Core"), 0.002f, 1), halo = AddLine(scope.Child("Halo"), 0.006f, k_haloAlpha);
        MeshRenderer ring = AddMesh(scope.Child("Ring"), s_ring.Value);
        scope.Add<TractorBeam>(beam =>
        {
            (beam.m_lineRenderer, beam.m_halo, beam.m_endGlow, beam.m_ringRenderer) = (core, halo, glow, ring);
            (beam.m_defaultColor, beam.m_beamAudioClip) = (s_core, s_hum);
        });
    });

    private static LineRenderer AddLine(SceneObject part, float width, float alpha) => part.Add<LineRenderer>(line =>
    {
        line.Material = s_light;
        line.StartWidth = line.EndWidth = width;
        // ApplyColors reads the alpha back from the halo's end colour, so this is where its
        // faintness is kept through changes of colour.
        line.EndColour = Colour.White.WithAlpha(alpha);
        line.CastsShadows = false;
    });

    private static MeshRenderer AddMesh(SceneObject part, Mesh mesh) => part.Add<MeshRenderer>(renderer =>
        (renderer.Mesh, renderer.Material, renderer.CastsShadows) = (mesh, s_glow, false));

    /// <summary>A second of soft hum that goes on into itself.</summary>
    private static AudioClip Hum()
    {
        const int rate = 48000;
        var samples = new float[rate];
        for (int i = 0; i < rate; i++)
        {
            float turn = MathF.Tau * i / rate;
            // Every frequency is a whole number of turns per second, so the last sample leads into
            // the first; 110.5 would end half a turn off and click. The peak stays below 1.02 *
            // 0.3 = 0.306.
            samples[i] = (0.6f * MathF.Sin(110 * turn) + 0.3f * MathF.Sin(165 * turn) + 0.12f * MathF.Sin(331 * turn)) * (0.25f + 0.05f * MathF.Sin(6 * turn));
        }
        return new AudioClip("Beam", samples, sampleRate: rate);
    }
}
