/*
 * Builds the companion from scaled spheres and wires it to its component. The parts hang under one
 * child object, so switching that child shows or hides them together. The child is made first
 * because the component's setup stores it in m_myModel, next to the projector added to the root.
 */
namespace Brelun.Sharing;

public sealed partial class PlayerAssistant
{
    public static readonly Template Template = new("Assistant", scope =>
    {
        SceneObject model = scope.Child("Companion");
        AddPart(model, "Body", Vector3.Zero, new Vector3(0.07f), UiStyle.s_ivory);
        AddPart(model, "Eye", new Vector3(0, 0.004f, 0.02f), new Vector3(0.042f), UiStyle.s_groove);
        AddPart(model, "Light", new Vector3(0, 0.004f, 0.036f), new Vector3(0.014f), UiStyle.s_periwinkle);
        AddPart(model, "Ring", Vector3.Zero, new Vector3(0.09f, 0.008f, 0.09f), UiStyle.s_honey);
        // Hidden until ShowUI switches it on; HideModel switches it off again two seconds after
        // SetToIdle.
        model.SetActive(false);
        scope.Add<PlayerAssistant>(assistant =>
        {
            assistant.m_myModel = model;
            assistant.m_myProjector = HologramProjector.AddTo(scope, scope.Root);
        });
    });

    private static void AddPart(SceneObject model, string name, Vector3 place, Vector3 size, Colour colour)
    {
        SceneObject part = model.World.CreateObject(name, model);
        part.Transform.LocalPosition = place;
        part.Transform.LocalScale = size;
        part.Add<MeshRenderer>(renderer =>
        {
            renderer.Mesh = Primitives.Sphere;
            renderer.Material = new Material(Shading.Lit, colour) { Roughness = 0.35f };
        });
    }
}
