/*
 * Holds the materials and templates a pointer is made of, and the two methods that put a pointer
 * below an object under construction. AddTo makes the usual one with mark, laser and context
 * indicator; AddKnobTo makes a short one with only a knob. Both merely fill the component's
 * fields: BuildVisuals later instantiates the templates. The materials are static and shared
 * between pointers, so a change to one shows on all that use it.
 */
namespace Brelun.Xr;

public sealed partial class BodyPartCursor
{
    /// <summary>
    /// The colours have to stay above the materials: static fields are initialised from top to
    /// bottom, and Ring would otherwise read colours that are not set yet.
    /// </summary>
    private static readonly Colour s_periwinkle = Colour.FromBytes(126, 132, 255);

    private static readonly Colour s_beam = new(0.45f, 0.85f, 1);
    private static readonly Colour s_beamHalo = new(0, 0.753f, 1, 0.22f);

    /// <summary>
    /// ColourLaser recognises the mark by this material and s_beamDot and swaps one for the other.
    /// A mark with a different material keeps it.
    /// </summary>
    private static readonly Material s_dot = Ring(Colour.White, s_periwinkle);
    private static readonly Material s_beamDot = Ring(s_beam, s_beam);
    private static readonly Material s_rim = new(Shading.Unlit, UiStyle.s_ink) { IsForemost = true };
    private static readonly Material s_light = new(Shading.Unlit, Colour.White) { IsTransparent = true, IsForemost = true };
    private static readonly Material s_available = Ring(s_periwinkle, s_periwinkle * 0.6f);

    private static readonly Template s_mark = new("Mark", scope =>
    {
        // The size sits on a child because FollowUIScale overwrites the scale of the template's
        // root.
        SceneObject ball = scope.Child("Ball");
        ball.Transform.LocalScale = new Vector3(0.004f);
        AddBall(ball, s_dot);
        // Turning the ball to the eyes also turns its child, the rim, which thereby stays behind
        // it.
        ball.Add<SteadySize>(mark => mark.m_facesEyes = true);
        // Behind it as the eyes see it: light walls have no contrast with a light mark.
        SceneObject rim = scope.Child("Rim", new Vector3(0, 0, 0.45f), parent: ball);
        // Multiplied by the ball's own scale: 1.6 × 0.004 = 0.0064, so the rim stands out around
        // the ball.
        rim.Transform.LocalScale = new Vector3(1.6f);
        AddBall(rim, s_rim);
    });

    private static readonly Template s_knob = new("Knob", scope =>
    {
        SceneObject ball = scope.Child("Ball");
        ball.Transform.LocalScale = new Vector3(0.005f);
        AddBall(ball, new Material(Shading.Interface, UiStyle.s_ivory));
    });

    private static readonly Template s_line = new("Laser", scope =>
    {
        scope.Add<LineRenderer>(line =>
        {
            line.Material = s_light;
            line.StartWidth = 0.003f;
            line.EndWidth = 0.0018f;
            line.CastsShadows = false;
        });
        LineRenderer halo = scope.Child("Halo").Add<LineRenderer>(line =>
        {
            line.Material = s_light;
            line.CastsShadows = false;
            // Stays off until a halo is wanted; ColourLaser asks for one over things that can be
            // taken.
            line.IsEnabled = false;
        });
        scope.Add<LaserLine>(line => line.SetTemplateHalo(halo));
    });

    /// <summary>Adds a pointer below the object that is being built.</summary>
    internal static BodyPartCursor AddTo(BuildScope scope)
    {
        SceneObject indicator = scope.Child("Context indicator");
        // BuildVisuals remembers this as the base size, so a UI scale of 2 gives 0.028.
        indicator.Transform.LocalScale = new Vector3(0.014f);
        AddBall(indicator, s_available);
        return scope.Child("Cursor").Add<BodyPartCursor>(cursor =>
        {
            cursor.m_raycastLayerMask = Layers.k_pointable;
            cursor.m_cursorPrefab = s_mark;
            cursor.m_linePrefab = s_line;
            cursor.m_contextIndicator = indicator;
        });
    }

    /// <summary>A pointer that moves over a disc close by: seen as a knob, without a laser.</summary>
    /// <param name="reach">Metres.</param>
    internal static BodyPartCursor AddKnobTo(BuildScope scope, float reach) => scope.Child("Cursor").Add<BodyPartCursor>(cursor =>
    {
        cursor.m_raycastLayerMask = Layers.k_interface;
        cursor.m_cursorPrefab = s_knob;
        // Has to be set while building: InitializeOnDemand copies it once as the default length.
        // With no line template given, m_cursorLaser stays null.
        cursor.m_maxGazeDistance = reach;
    });

    private static void AddBall(SceneObject part, Material material) => part.Add<MeshRenderer>(renderer =>
    {
        renderer.Mesh = Primitives.Sphere;
        renderer.Material = material;
        renderer.CastsShadows = false;
    });

    private static Material Ring(Colour core, Colour rim) => new(Shading.Rim, core) { Accent = rim, IsForemost = true };
}
