/*
 * Builds the default hands and head of a player. Both hand templates go through Hand, which adds a
 * gloved hand and a box for its palm, while the head is a single mesh of coloured balls without a
 * collider. Each template puts the rig component on its root, from where it finds the colliders
 * below.
 */
namespace Brelun.Xr;

public partial class BodyPart3DModelRig
{
    /// <summary>Models for devices that bring none.</summary>
    internal static readonly Template s_rightHand = new("Right hand rig", scope => Hand(scope, isLeft: false));

    internal static readonly Template s_leftHand = new("Left hand rig", scope => Hand(scope, isLeft: true));

    private const int k_headSides = 40;

    private static readonly Colour s_cheek = Colour.Hex("#F2C0AC");

    /// <summary>
    /// Built at first use and then shared by the heads made from the template. The builder's colour
    /// goes to the balls added after it, so each colour must be set before its balls.
    /// </summary>
    private static readonly Lazy<Mesh> s_headMesh = new(() =>
    {
        var builder = new MeshBuilder { Colour = GloveMeshes.s_glove };
        Solids.AddBall(builder, new(0.098f, 0.116f, 0.106f), Vector3.Zero, k_headSides);
        builder.Colour = PersonColours.s_face.ToBytes();
        // Reaches to z 0.116, one centimetre before the skull's 0.106, so the face shows in front
        // of it.
        Solids.AddBall(builder, new(0.076f, 0.084f, 0.05f), new(0, -0.012f, 0.066f), k_headSides);
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
            Solids.AddBall(builder, new(0.014f, 0.034f, 0.026f), new(side * 0.098f, -0.01f, 0), k_headSides / 2);
        builder.Colour = s_cheek.ToBytes();
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
            Solids.AddBall(builder, new(0.017f, 0.011f, 0.0085f), new(side * 0.044f, -0.029f, 0.0985f), k_headSides / 2);
        builder.Colour = PersonColours.s_eyes.ToBytes();
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
            Solids.AddBall(builder, new(0.0095f, 0.016f, 0.006f), new(side * 0.03f, 0.004f, 0.11f), k_headSides / 2);
        // The same glint in both eyes makes them look at somebody.
        builder.Colour = Colour32.White;
        // The shift of -0.003 is not multiplied by side: the glints lie at x -0.033 and 0.027.
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
            Solids.AddBall(builder, new(0.0027f, 0.0035f, 0.002f), new(side * 0.03f - 0.003f, 0.0105f, 0.1148f));
        return builder.ToMesh("Head");
    });

    internal static readonly Template s_head = new("Head rig", scope =>
    {
        scope.Add<MeshRenderer>(renderer =>
        {
            renderer.Mesh = s_headMesh.Value;
            renderer.Material = GloveMeshes.Material;
        });
        scope.Add<BodyPart3DModelRig>();
    });

    private static void Hand(BuildScope scope, bool isLeft)
    {
        HandModel hand = HandModel.AddTo(scope.Root, isLeft);
        // Reaches from the wrist at z 0 to 0.09, where the palm mesh ends. It must not start as a
        // trigger, or the rig would leave it out of the colliders it switches.
        hand.SceneObject.Add<BoxCollider>(palm =>
        {
            palm.Center = new Vector3(0, 0, 0.045f);
            palm.Size = new Vector3(0.08f, 0.03f, 0.09f);
        });
        scope.Add<BodyPart3DModelRig>();
    }
}
