/*
 * Builds the template of a model's object: its components, a child that will contain the model and
 * a loading frame, both handed to the SketchfabNetworkObject as it is added.
 */
namespace Brelun.Content;

public sealed partial class SketchfabNetworkObject
{
    [Template("Items/SketchfabObject")]
    private static void Item(BuildScope scope)
    {
        scope.Add<NetView>();
        scope.Add<PropertyClass>();
        scope.Add<Persistence>();
        scope.Add<Interactible>();
        SceneObject container = scope.Child("Model"), frame = scope.Child(LoadingFrame.Template);
        scope.Add<SketchfabNetworkObject>(model => (model.m_modelContainer, model.m_loadingWidget) = (container, frame.Get<LoadingFrame>()!));
    }
}
