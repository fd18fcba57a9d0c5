/*
 * Builds the lists of all items from the ids of the internal ones, a table of toys and two tools.
 * Build makes an item for each, and its local Fill sets the common properties and looks up the two
 * templates. Toys are also entered by id under their subtype, so the subtypes have to be in the
 * list before the toys are added.
 */
namespace Brelun.Core;

/// <summary>
/// Everything that can be spawned. The template of an item stands under its folder and the name of its id, its preview
/// under "Previews/" and the same name.
/// </summary>
internal static class Catalogue
{
    private const string k_internalFolder = "Items/";
    private const string k_toysFolder = "Toys/";
    private const string k_toolsFolder = "Tools/";
    private const string k_previewFolder = "Previews/";

    /// <summary>
    /// Id gives the number and the name of the templates, Name is what people read and what the
    /// spawn command compares: the toy "Twin engine" has its template at "Toys/TwinEngine". The
    /// order here is the order in the lists. A new toy needs a row here and templates named after
    /// its id.
    /// </summary>
    private static readonly (ToysItems Id, ToysSubtypes Subtype, string Name, string Description)[] s_toys =
    [
        (ToysItems.Biplane, ToysSubtypes.Airplanes, "Biplane", "Slow, kind and hard to stall"),
        (ToysItems.Cessna, ToysSubtypes.Airplanes, "Cessna", "A calm high-wing plane for sightseeing"),
        (ToysItems.TwinEngine, ToysSubtypes.Airplanes, "Twin engine", "Two propellers, long legs"),
        (ToysItems.Spitfire, ToysSubtypes.Airplanes, "Spitfire", "A fast old fighter that loves to turn"),
        (ToysItems.Acrobatic, ToysSubtypes.Airplanes, "Stunt plane", "Loops, rolls and knife edges"),
        (ToysItems.A10, ToysSubtypes.Airplanes, "A10", "Sturdy, straight-winged and patient"),
        (ToysItems.Glider, ToysSubtypes.Airplanes, "Glider", "No engine: find the wind"),
        (ToysItems.F18, ToysSubtypes.Airplanes, "F18", "A jet for large rooms"),
        (ToysItems.Harrier, ToysSubtypes.Airplanes, "Harrier", "Turns its nozzles down to hover"),
        (ToysItems.SU37, ToysSubtypes.Airplanes, "SU37", "Points its thrust to turn on the spot"),
        (ToysItems.VoxelBiplane, ToysSubtypes.Airplanes, "Voxel biplane", "The biplane, built of cubes"),
        (ToysItems.Drone, ToysSubtypes.Airplanes, "Drone", "Hovers wherever you leave it"),
        (ToysItems.PickupTruck, ToysSubtypes.Cars, "Pickup truck", "Drives over almost anything"),
        (ToysItems.FlyingCar, ToysSubtypes.Cars, "Flying car", "Folds its wheels and takes off"),
        (ToysItems.SoccerCar, ToysSubtypes.Cars, "Soccer car", "Jumps and kicks"),
        (ToysItems.SoccerBall, ToysSubtypes.Cars, "Ball", "For soccer cars, and for hands"),
        (ToysItems.BlueDragon, ToysSubtypes.Characters, "Blue dragon", "Walks, flies and breathes fire"),
        (ToysItems.PinkDragon, ToysSubtypes.Characters, "Pink dragon", "Like the blue one, but pink"),
        (ToysItems.Horse, ToysSubtypes.Characters, "Horse", "Walks, trots, gallops and jumps"),
    ];

    public static VIDItemListsV32 Build(TemplateCatalogue templates)
    {
        var lists = new VIDItemListsV32();
        // Internal items have no wording of their own: the name of the id serves as item name and
        // template name alike. None stands for no item and gets no entry.
        foreach (InternalItems id in Enum.GetValues<InternalItems>())
            if (id != InternalItems.None)
                lists.autoInternal.Add(Fill(new ItemToy(), (int)id, ItemType.Internal, id.ToString(), k_internalFolder, id.ToString()));
        // Enum.GetValues sorts by value, and the toys below find their subtype by using its value
        // as an index. This holds only as long as the values of ToysSubtypes run from 0 without
        // gaps.
        foreach (ToysSubtypes subtype in Enum.GetValues<ToysSubtypes>())
            lists.subtypes.Add(new ItemSubtypeV25(subtype.ToString(), ItemType.Toys, []));
        foreach ((ToysItems id, ToysSubtypes subtype, string name, string description) in s_toys)
        {
            ItemToy toy = Fill(new ItemToy(), (int)id, ItemType.Toys, name, k_toysFolder, id.ToString());
            toy.itemDescription = description;
            // Planes and cars, with the ball among them, can get out of sight and have an arrow
            // that shows the way; characters have none.
            toy.trackWhenConnected = subtype != ToysSubtypes.Characters;
            lists.autoToys.Add(toy);
            lists.subtypes[(int)subtype].itemIDs.Add(toy.itemID);
        }
        AddTool(ToolsItems.WindGenerator, "Wind machine", "Makes wind for airplanes and smoke");
        AddTool(ToolsItems.GravityTool, "Gravity", "Turns the gravity of the whole room");
        return lists;

        // Tools are plain ItemBase objects and belong to no subtype.
        void AddTool(ToolsItems id, string name, string description)
        {
            ItemBase tool = Fill(new ItemBase(), (int)id, ItemType.Tools, name, k_toolsFolder, id.ToString());
            tool.itemDescription = description;
            lists.autoTools.Add(tool);
        }

        // Generic so that the caller gets its own type back, as autoToys and autoInternal are
        // given an ItemToy. Whatever isn't set here keeps the default of ItemBase, such as enabled
        // and a volume of 1.
        T Fill<T>(T item, int id, ItemType type, string name, string folder, string template) where T : ItemBase
        {
            item.itemID = id;
            item.itemType = type;
            item.itemName = name;
            item.resourcePath = folder;
            item.itemPrefab = templates.Find(folder + template);
            // Previews of all kinds share one folder, without the folder of the kind: the Biplane
            // has "Previews/Biplane", not "Previews/Toys/Biplane". So the name of an id must not
            // occur in two of the enums, or both items would show the same preview.
            item.itemPreviewPrefab = templates.Find(k_previewFolder + template);
            return item;
        }
    }
}
