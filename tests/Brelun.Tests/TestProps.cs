using Brelun.Core;
using Platform.Scene;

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
}
