/*
 * Saves a probe, changes the version number in the save and spawns a new probe from it. The
 * contents stay as the current program wrote them, so the number alone decides whether they are
 * converted or refused.
 */
namespace Brelun.Tests.Sharing;

/// <summary>Objects saved when their properties were laid out in another way.</summary>
public sealed class DataModelTests : RoomTest
{
    /// <summary>
    /// The 77 is the number by which the log names the component.
    /// </summary>
    private const string k_versionKey = "PC_77_V";

    private DataSave SaveAs(World world, int version)
    {
        Probe probe = Spawn(world);
        probe.Write("Colour", "red");
        probe.Write(Probe.Blob, new byte[600]);
        Run(2);
        DataSave save = In(world, () => PersistenceManager.Instance.BuildDataSave(probe.SceneObject, out DataSave built) ? built : null)!;
        Assert.Equal(1, save.persistentData.data![k_versionKey]);
        // The assertion above makes sure that a current version 1 is being replaced.
        save.persistentData.data[k_versionKey] = version;
        return save;
    }

    private Probe Load(World world, DataSave save)
    {
        Probe probe = In(world, () => ItemManager.Instance.Spawn(save.persistentData, save.binaryDataRepository, Vector3.Zero, Quaternion.Identity, 0)!.Get<Probe>()!);
        Run(1);
        return probe;
    }

    [Fact]
    public void An_older_table_is_converted_with_its_bytes()
    {
        World world = Start();
        Probe loaded = Load(world, SaveAs(world, version: -3));
        // "From" was not written by SaveAs: the conversion adds it, with the version it started
        // from.
        Assert.Equal(("red", -3, 600), (loaded.Values["Colour"], loaded.Values["From"], ((byte[])loaded.Values[Probe.Blob]!).Length));
    }

    [Fact]
    public void A_table_that_can_not_be_converted_leaves_the_object_as_new()
    {
        World world = Start();
        Log.Expect("Component 77 failed to convert his data model from v:0");
        Probe loaded = Load(world, SaveAs(world, version: 0));
        Assert.Empty(loaded.Values);
        // Refused data must not count as initialized either.
        Assert.False(In(world, () => loaded.Get<PropertyClass>()!.HasInitializedValues(loaded)));
    }
}
