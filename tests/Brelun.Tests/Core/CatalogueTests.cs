using Platform.Storage;

namespace Brelun.Tests.Core;

public sealed class CatalogueTests : WorldTest
{
    [Fact]
    public void Copies_are_of_the_kind_of_their_type_and_leave_the_record_alone()
    {
        using World.Visit visit = World.Enter();
        ItemBase toy = ItemSystemUtility.GetItemCopy((int)ToysItems.Biplane, ItemType.Toys)!;
        Assert.IsType<ItemToy>(toy);
        Assert.IsType<ItemBase>(ItemSystemUtility.GetItemCopy((int)ToolsItems.WindGenerator, ItemType.Tools));
        toy.itemName = "Mine";
        Assert.Equal("Biplane", ItemSystemUtility.GetItemOriginal<ItemToy>((int)ToysItems.Biplane, ItemType.Toys)!.itemName);
        Assert.Equal(["Airplanes", "Cars", "Characters"], ItemSystemUtility.GetAllSubtypes(ItemType.Toys));
        Assert.Contains(ItemSystemUtility.GetAllSubtypeItems<ItemToy>(ItemType.Toys, ["Characters"]), item => item.itemID == (int)ToysItems.Horse);

        Log.Expect("Item of Type 'Props' and of ID '-267867512' Does NOT exist");
        Assert.Null(ItemSystemUtility.GetItemCopy((int)ToysItems.Biplane, ItemType.Props));
    }

    [Fact]
    public void A_spawn_record_has_twelve_bytes_in_files_and_on_the_wire()
    {
        var stage = new SpawnData { itemId = (int)InternalItems.Stage, itemType = (int)ItemType.Internal };
        var codec = new ValueCodec();
        SpawnData.AddTo(codec);
        byte[] bytes = codec.Encode(stage);
        Assert.Equal("704546A00000000300000000", Convert.ToHexString(bytes[^12..]));
        Assert.Equal((int)InternalItems.Stage, ((SpawnData)codec.Decode(bytes)!).itemId);
    }
}
