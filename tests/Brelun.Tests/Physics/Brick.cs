using Brelun.Physics;

namespace Brelun.Tests.Physics;

/// <summary>A cube of 10 cm with physics, as a catalogue item.</summary>
internal static class Brick
{
    internal const float k_size = 0.1f;

    private const int k_itemId = 4712;
    private const int k_plainId = 4715;

    internal static void AddToCatalogue()
    {
        TestProps.Add(k_itemId, "Brick");
        TestProps.Add(k_plainId, "Plain brick");
    }

    internal static PhysicsComponent Spawn(Vector3 position) =>
        ItemManager.Instance.Spawn(k_itemId, ItemType.Props, position, Quaternion.Identity, 0)!.Get<PhysicsComponent>()!;

    /// <summary>Without physics, a good metre above the floor.</summary>
    internal static NetworkObject SpawnPlain() =>
        ItemManager.Instance.Spawn(k_plainId, ItemType.Props, new Vector3(-1.8f, 1.5f, 0), Quaternion.Identity, 0)!.Get<NetworkObject>()!;

    [Template("Tests/Brick")]
    private static void Build(BuildScope scope)
    {
        BuildPlain(scope);
        scope.Add<PhysicsComponent>();
    }

    [Template("Tests/Plain brick")]
    private static void BuildPlain(BuildScope scope) => TestProps.BuildCube(scope, Layers.DynamicObj, k_size);
}
