namespace Brelun.Physics;

/// <summary>What the tools for the whole room have in common: they stand still until somebody takes or operates them.</summary>
internal static class ToolParts
{
    /// <param name="foot">Size of its lowest part, which stands on the ground.</param>
    /// <returns>Its "Model", which is all that is scaled.</returns>
    internal static SceneObject AddBase<T>(BuildScope scope, string look, Vector3 foot) where T : NetworkObject, new()
    {
        scope.Add<NetView>();
        scope.Add<Persistence>();
        scope.Add<PropertyClass>();
        scope.Add<Interactible>();
        scope.Add<InputSocket>();
        scope.Add<T>();
        SceneObject model = scope.Child("Model");
        model.Layer = Layers.StaticObj;
        model.Add<BoxCollider>(box => (box.Center, box.Size) = (new Vector3(0, foot.Y / 2, 0), foot));
        Show(model, look);
        return model;
    }

    internal static void Show(SceneObject part, string look)
    {
        (Mesh mesh, Material[] materials) = part.World.Service<ToolModels>().Get(look);
        part.Add<MeshRenderer>(renderer => (renderer.Mesh, renderer.Materials) = (mesh, materials));
    }
}
