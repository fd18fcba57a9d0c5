/*
 * Builds the two looks of a gravity field: a ball with three circles and arrows, and a box with
 * its twelve edges. Each template calls Build, which makes the glow, the lines and, for the ball,
 * the arrows, and then hands them to the component. Meshes, line material and arrow materials are
 * shared by all fields, while each Build makes its own two glows. UpdateSettings later switches
 * between the pulling and the pushing set.
 */
namespace Brelun.Physics;

public sealed partial class ForceFieldVisual
{
    /// <summary>
    /// Alpha of the lines. UpdateSettings needs it too, as it replaces the whole colour.
    /// </summary>
    private const float k_lineStrength = 0.7f;
    private const float k_lineWidth = 0.002f;

    private static readonly Colour s_pulls = UiStyle.s_periwinkle;
    private static readonly Colour s_pushes = new(1, 0.52f, 0.36f);

    private static readonly Material s_line = new(Shading.Unlit, Colour.White) { IsTransparent = true };
    private static readonly Material s_pullingArrows = new(Shading.Unlit, new Colour(0.60f, 0.86f, 1, 0.85f)) { IsTransparent = true };
    private static readonly Material s_pushingArrows = new(Shading.Unlit, new Colour(1, 0.72f, 0.55f, 0.85f)) { IsTransparent = true };

    private static readonly Mesh s_ball = MakeBall();
    private static readonly Mesh s_inward = MakeArrows(-1);
    private static readonly Mesh s_outward = MakeArrows(1);

    public static readonly Template Sphere = new("Gravity sphere", scope => Build(scope, s_ball, Circles(), hasArrows: true));
    public static readonly Template Box = new("Gravity box", scope => Build(scope, Primitives.Box, Edges(), hasArrows: false));

    private static void Build(BuildScope scope, Mesh mesh, IEnumerable<Vector3[]> lines, bool hasArrows)
    {
        MeshRenderer renderer = AddLook(scope.Root, mesh, Glow(s_pulls));
        LineRenderer[] drawn = [.. lines.Select(points => scope.Child("Line").Add<LineRenderer>(line =>
        {
            (line.Points, line.Material, line.CastsShadows) = (points, s_line, false);
            line.StartColour = line.EndColour = s_pulls.WithAlpha(k_lineStrength);
            line.StartWidth = line.EndWidth = k_lineWidth;
        }))];
        scope.Add<ForceFieldVisual>(visual =>
        {
            (visual.m_meshRenderer, visual.m_lines) = (renderer, drawn);
            (visual.m_gravityMaterial, visual.m_antiGravityMaterial) = (renderer.Material!, Glow(s_pushes));
            // The arrows have a child of their own, so that OnLateFrame turns them to the eyes
            // without turning glow and lines.
            visual.m_arrows = hasArrows ? AddLook(scope.Child("Arrows"), s_inward, s_pullingArrows) : null;
        });
    }

    private static MeshRenderer AddLook(SceneObject part, Mesh mesh, Material material) =>
        part.Add<MeshRenderer>(made => (made.Mesh, made.Material, made.CastsShadows) = (mesh, material, false));

    /// <summary>Makes the glow of a field, which is seen from within as well.</summary>
    private static Material Glow(Colour colour) =>
        new(Shading.Rim, colour.WithAlpha(0.03f)) { Accent = colour.WithAlpha(0.65f), IsTransparent = true, IsDoubleSided = true };

    /// <summary>Makes a ball finer than the shared one, as its outline is large in view.</summary>
    private static Mesh MakeBall()
    {
        var builder = new MeshBuilder();
        Solids.AddBall(builder, new Vector3(0.5f), default, sides: 64);
        return builder.ToMesh("Gravity sphere");
    }

    private static IEnumerable<Vector3[]> Circles()
    {
        // One point more than this is made: the last, at a full turn, falls on the first and
        // closes the circle.
        const int steps = 64;
        foreach (Quaternion turn in (Quaternion[])[Quaternion.Identity, Rotation.FromEuler(90, 0, 0), Rotation.FromEuler(0, 0, 90)])
            yield return [.. Enumerable.Range(0, steps + 1).Select(i =>
            {
                (float sin, float cos) = MathF.SinCos(MathF.Tau * i / steps);
                return turn.Rotate(new Vector3(cos, 0, sin) / 2);
            })];
    }

    private static IEnumerable<Vector3[]> Edges()
    {
        for (int axis = 0; axis < 3; axis++)
            for (int corner = 0; corner < 4; corner++)
            {
                // The two bits of the corner choose the sides across the axis: corner 2 gives -0.5
                // and 0.5.
                Vector3 from = Axes.From(axis, -0.5f, (corner & 1) - 0.5f, (corner >> 1) - 0.5f);
                yield return [from, from.With(axis, 0.5f)];
            }
    }

    /// <summary>
    /// Makes cones that point towards the middle or away from it, in two rings. None is nearer to the eyes than the
    /// middle: it would hide the panel.
    /// </summary>
    private static Mesh MakeArrows(float direction)
    {
        const float away = 0.37f, length = 0.055f, radius = 0.017f;
        var builder = new MeshBuilder();
        foreach ((int count, float tilt) in (ReadOnlySpan<(int, float)>)[(8, 0), (4, 50)])
            for (int i = 0; i < count; i++)
            {
                // Tilts the way out of the ring's plane first, then turns it about Z to its place.
                // The half step puts 8 arrows at 22.5, 67.5 degrees and so on, and 4 at 45, 135.
                Vector3 way = Rotation.AngleAxis(360f * (i + 0.5f) / count, Vector3.UnitZ).Rotate(Rotation.FromEuler(0, -tilt, 0).Rotate(Vector3.UnitX));
                // The outline goes from the middle of the base over its rim to the tip. With the
                // base at 0.37, inward tips end at 0.315 and outward ones at 0.425, both within
                // the circles' radius of 0.5.
                Solids.AddLathe(builder, [new(0, 0), new(radius, 0), new(0, length)], way * away, Rotation.FromTo(Vector3.UnitY, way * direction), 10);
            }
        return builder.ToMesh("Gravity arrows");
    }
}
