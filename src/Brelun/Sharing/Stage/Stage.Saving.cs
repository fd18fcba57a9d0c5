/*
 * Nests the physics manager's record in the stage's own under one key, with a flag for the room's
 * mesh beside it. Saving and loading go in the same order: base class, manager, flag. A missing
 * manager or record is passed over or logged, and the rest goes on.
 */
using Brelun.Physics;

namespace Brelun.Sharing;

/// <summary>A saved scene also holds the room's physics and whether its mesh was in use.</summary>
public sealed partial class Stage
{
    private const string k_physicsManagerKey = "ST_PMD";
    private const string k_usesSpatialMapKey = "ST_USM";

    public override void SaveDataEvent(Persistence myPersistence, BinarySaveDataRepository binaryDataRepository)
    {
        base.SaveDataEvent(myPersistence, binaryDataRepository);
        SaveManagerPersistence(PhysicsManager.Instance.OrNull()?.Get<Persistence>(), k_physicsManagerKey, myPersistence, binaryDataRepository);
        myPersistence.SaveData(k_usesSpatialMapKey, SpatialManager.Instance.IsMeshingEnabled());
    }

    public override void LoadDataEvent(Persistence myPersistence, BinarySaveDataRepository binaryDataRepository)
    {
        base.LoadDataEvent(myPersistence, binaryDataRepository);
        LoadManagerPersistence(PhysicsManager.Instance.OrNull()?.Get<Persistence>(), k_physicsManagerKey, myPersistence, binaryDataRepository);
        SpatialManager room = SpatialManager.Instance;
        // Anything but a saved true, so also a scene without this key, switches meshing off. A
        // saved true changes nothing: meshing is not switched on here.
        if (myPersistence.LoadData(k_usesSpatialMapKey) is not true && room.SupportsSpatialMapping() && room.IsMeshingEnabled())
            room.DisableMeshing();
        NetManager.Instance.SendRPCsNow();
    }

    private static void SaveManagerPersistence(Persistence? managerPersistence, string managerKey, Persistence ourStagePersistence, BinarySaveDataRepository repository)
    {
        // No key is written then, so loading finds no record under it and only logs that.
        if (managerPersistence is null)
            return;
        var record = new PersistentData();
        // The record goes into the stage's data only once the manager has filled it; after a
        // failure the scene is still saved, without this part.
        if (managerPersistence.Save(record, repository))
            ourStagePersistence.SaveData(managerKey, record);
        else
            Log.Error($"failed to persist manager, key: {managerKey}");
    }

    private static void LoadManagerPersistence(Persistence? managerPersistence, string managerKey, Persistence ourStagePersistence, BinarySaveDataRepository repository)
    {
        if (managerPersistence is null)
            Log.Error($"manager persistence was null on load, key: {managerKey}");
        else if (ourStagePersistence.LoadRecord<PersistentData>(managerKey) is { } record)
            managerPersistence.Load(record, repository);
        else
            Log.Error($"manager persistent data was null, key: {managerKey}");
    }
}
