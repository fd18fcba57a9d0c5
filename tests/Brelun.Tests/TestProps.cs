using Brelun.Manipulation;
using Platform.Physics;

namespace Brelun.Tests;

/// <summary>Things of the tests in the catalogue of the present world.</summary>
internal static class TestProps
{
    /// <param name="name">Its template is "Tests/" and this.</param>
    internal static void Add(int id, string name)
    {
        ItemDatabaseV32 catalogue = ItemSystemUtility.itemDatabase;
        catalogue.autoVidLists.autoProps.Add(new ItemBase
        {
            itemID = id,
            itemName = name,
            itemType = ItemType.Props,
            resourcePath = "Tests/",
            itemPrefab = World.Current.Options.Templates.Find($"Tests/{name}"),
        });
        catalogue.AddMissingIDs();
    }

    /// <summary>A cube that can be taken and saved.</summary>
    internal static void BuildCube(BuildScope scope, int layer, float width)
    {
        scope.Add<NetView>();
        scope.Add<Persistence>();
        scope.Add<PropertyClass>();
        scope.Add<Interactible>();
        scope.Add<NetworkObject>();
        SceneObject model = scope.Child("Model");
        model.Layer = layer;
        model.Add<BoxCollider>(box => box.Size = new Vector3(width));
    }
}
