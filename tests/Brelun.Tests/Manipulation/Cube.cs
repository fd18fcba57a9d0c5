using Brelun.Manipulation;

namespace Brelun.Tests.Manipulation;

/// <summary>A placed thing without physics, 20 cm wide.</summary>
internal static class Cube
{
    private const int k_itemId = 4713;

    internal static void AddToCatalogue() => TestProps.Add(k_itemId, "Cube");

    internal static Interactible Spawn(Vector3 position) =>
        ItemManager.Instance.Spawn(k_itemId, ItemType.Props, position, Quaternion.Identity, 0)!.Get<Interactible>()!;

    [Template("Tests/Cube")]
    private static void Build(BuildScope scope) => TestProps.BuildCube(scope, Layers.StaticObj, 0.2f);
}
