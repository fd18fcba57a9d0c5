/*
 * Builds the template of a body part's model, with a tractor beam as a child that starts inactive
 * and is handed to the model's m_tractorBeam.
 */
using Brelun.Physics;

namespace Brelun.Sharing;

public sealed partial class PlayerBodyPartModel
{
    [Template("Items/BodyPartmodel")]
    private static void Build(BuildScope scope)
    {
        scope.Add<NetView>(view => view.AllowsTakeover = false);
        scope.Add<PropertyClass>();
        scope.Add<PhysicsComponent>();
        SceneObject beam = scope.Child(TractorBeam.Template);
        beam.SetActive(false);
        scope.Add<PlayerBodyPartModel>(model => model.m_tractorBeam = beam.Get<TractorBeam>()!);
    }
}
