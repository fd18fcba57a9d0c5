using System.Numerics;
using Brelun.Core;
using Brelun.Manipulation;
using Brelun.Physics;
using Platform.Physics;
using Platform.Scene;

namespace Brelun.Tests.Physics;

/// <summary>A cube of 10 cm with physics, as a catalogue item.</summary>
internal static class Brick
{
    private const int k_itemId = 4712;

    internal static void AddToCatalogue()
    {
        ItemDatabaseV32 catalogue = ItemSystemUtility.itemDatabase;
        catalogue.autoVidLists.autoProps.Add(new ItemBase
        {
            itemID = k_itemId,
            itemName = "Brick",
            itemType = ItemType.Props,
            resourcePath = "Tests/",
            itemPrefab = World.Current.Options.Templates.Find("Tests/Brick"),
        });
        catalogue.AddMissingIDs();
    }

    internal static PhysicsComponent Spawn(Vector3 position) =>
        ItemManager.Instance.Spawn(k_itemId, ItemType.Props, position, Quaternion.Identity, 0)!.Get<PhysicsComponent>()!;

    [Template("Tests/Brick")]
    private static void Build(BuildScope scope)
    {
        scope.Add<NetView>();
        scope.Add<Persistence>();
        scope.Add<PropertyClass>();
        scope.Add<PhysicsComponent>();
        scope.Add<Interactible>();
        scope.Add<NetworkObject>();
        SceneObject model = scope.Child("Model");
        model.Layer = Layers.DynamicObj;
        model.Add<BoxCollider>(box => box.Size = new Vector3(0.1f));
    }
}
