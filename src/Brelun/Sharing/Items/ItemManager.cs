/*
 * Spawns items by way of the network. Both Spawn methods end in LocalSpawnRequest, which turns the
 * SpawnData into a template path and lets NetManager instantiate it. ProcessNetworkObjectAwake
 * then puts the new object under the parent that its SpawnData names, and
 * ProcessNetworkObjectOnEnable loads the saved record into it. The record waits in two fields that
 * are filled only around the Instantiate call, so the object has to be enabled within that call to
 * get it.
 */
namespace Brelun.Sharing;

/// <summary>Turns catalogue items and saved records into network objects that exist on every peer.</summary>
public sealed partial class ItemManager : Singleton<ItemManager>
{
    /// <summary>The saved record for the next object that is enabled: it travels beside the instantiation.</summary>
    private PersistentData? m_spawnPersistentData;

    /// <summary>
    /// Goes with the record above; when it is null, the record is loaded with an empty repository.
    /// </summary>
    private BinarySaveDataRepository? m_spawnBinaryDataRepository;

    protected override void OnCreated()
    {
        SpawnData.AddTo(World.Room.Values);
        // MayMake turns down whatever doesn't carry exactly one SpawnData.
        World.Room.Admits = MayMake;
    }

    /// <summary>Makes an item at a place relative to its parent; 0 is the stage. Null when that fails.</summary>
    public SceneObject? Spawn(int itemID, ItemType itemType, Vector3 localPosition, Quaternion localRotation, int parentNetViewId) =>
        LocalSpawnRequest(new SpawnData { itemId = itemID, itemType = (int)itemType, parentViewId = parentNetViewId },
            null, null, localPosition, localRotation);

    /// <summary>Makes a saved object with everything that was saved below it.</summary>
    public SceneObject? Spawn(PersistentData persistentData, BinarySaveDataRepository? binaryDataRepository, Vector3 localPosition,
        Quaternion localRotation, int parentNetViewId)
    {
        if (persistentData.spawnData is not { } saved)
        {
            Log.Error("Can't spawn a record without spawn data");
            return null;
        }
        // Records come from outside. There is one stage, and players come on their own.
        if (saved.itemId is (int)InternalItems.Stage or (int)InternalItems.Playerprefab or (int)InternalItems.BodyPartmodel)
        {
            Log.Error($"A saved record may not spawn item {saved.itemId}");
            return null;
        }
        // The object keeps it, and the record may be spawned again elsewhere.
        var spawnData = new SpawnData { itemId = saved.itemId, itemType = saved.itemType, parentViewId = parentNetViewId };
        SceneObject? spawned = LocalSpawnRequest(spawnData, persistentData, binaryDataRepository, localPosition, localRotation);
        // Children are handed over only after the parent exists; if the spawn failed, they are
        // dropped with it.
        if (persistentData.childPersistentData is { Count: > 0 } children)
            spawned?.Get<NetworkObject>()?.TakeChildrenPersistentData(children, binaryDataRepository);
        return spawned;
    }

    public SceneObject? LocalSpawnRequest(SpawnData spawnData, PersistentData? persistentData, BinarySaveDataRepository? binaryDataRepository,
        Vector3 localPosition, Quaternion localRotation)
    {
        string path = FindTemplatePath(spawnData);
        // An empty path stands for item id 0, an unknown item or an item without a template.
        if (path.Length == 0)
        {
            Log.Error("ERROR: LocalSpawnRequest couldn't determine resource name");
            return null;
        }
        // Set before Instantiate, during which the new object picks them up. Without a record both
        // are null and the object loads nothing.
        m_spawnPersistentData = persistentData;
        m_spawnBinaryDataRepository = binaryDataRepository;
        SceneObject? spawned = NetManager.Instance.Instantiate(path, localPosition, localRotation, spawnData);
        if (spawned is null)
            Log.Error($"ERROR: couldn't spawn: {path}");
        else
            World.Service<Handiwork>().Note(Handiwork.DEED.MADE, spawned.Get<NetView>());
        // Whatever became of it, the record is for no other object.
        m_spawnPersistentData = null;
        m_spawnBinaryDataRepository = null;
        return spawned;
    }

    /// <summary>
    /// Joins resource path and template name: "Things/" and "Lamp" give "Things/Lamp". MayMake
    /// compares such paths, so both sides must build them here.
    /// </summary>
    private static string FindTemplatePath(SpawnData spawnData)
    {
        if (spawnData.itemId == 0)
        {
            Log.Error("spawn request without itemId?");
            return "";
        }
        ItemBase? item = ItemSystemUtility.GetItemCopy(spawnData.itemId, (ItemType)spawnData.itemType);
        return item?.itemPrefab is { } template ? item.resourcePath + template.Name : "";
    }

    /// <summary>Places a new object under its parent; the pose it was made with is relative to that.</summary>
    internal void ProcessNetworkObjectAwake(NetworkObject networkObject)
    {
        if (networkObject.Get<NetView>() is not { } view)
            return;
        SpawnData spawnData = FindSpawnData(view);
        if (spawnData.itemId == 0)
            Log.Info("instantiating object without item id, is this ok?");
        // The stage can come out as its own parent, since it is the default; it then stays where
        // it is, as does an object for which no parent is found.
        if (FindParent(spawnData) is not { } parent || parent == networkObject.SceneObject)
            return;
        // The pose is read before the parent changes and applied again afterwards. An object made
        // at (0, 1, 0) thus ends one unit along its parent's own y axis, wherever that parent
        // stands.
        Transform transform = networkObject.Transform;
        (Vector3 position, Quaternion rotation) = (transform.LocalPosition, transform.LocalRotation);
        if (parent.Get<NetworkObject>() is { } networkParent)
        {
            networkParent.AdoptChild(networkObject, position, rotation, Vector3.Zero);
            // AdoptChild may leave the object without a parent; the stage takes it then, with the
            // same pose.
            if (networkObject.GetParent() is null)
                GameManager.Instance.m_stage.OrNull()?.AdoptChild(networkObject, position, rotation, Vector3.Zero);
            return;
        }
        networkObject.SceneObject.SetParent(parent);
        transform.SetLocalPose(position, rotation);
    }

    internal void ProcessNetworkObjectOnEnable(NetworkObject networkObject)
    {
        if (m_spawnPersistentData is not { } record)
            return;
        // Cleared before loading, so that the first object to be enabled takes the record and one
        // enabled during Load doesn't get it again.
        m_spawnPersistentData = null;
        networkObject.Get<Persistence>()?.Load(record, m_spawnBinaryDataRepository ?? new BinarySaveDataRepository());
    }

    private static SpawnData FindSpawnData(NetView view)
    {
        if (view.GetSpawnData() is { } known)
            return known;
        Log.Error("NOTE: Object awakening without SpawnData, this must be an editor created 3d model scan that we probably just want to save, "
            + "creating data just so it can work (ONLY FOR VOXELS!). You must also uncomment OnAfterDeserialize() in Frame()");
        var made = new SpawnData { itemId = (int)InternalItems.VoxelVolume, itemType = (int)ItemType.Internal };
        view.SetFallbackSpawnData(made);
        return made;
    }

    /// <summary>
    /// Id 0 means the stage. An id that isn't found, or whose object is part of a person, also
    /// leads there, after a warning, so nothing gets attached to somebody's hand by its spawn data.
    /// Null comes back only while there is no stage.
    /// </summary>
    private static SceneObject? FindParent(SpawnData spawnData)
    {
        if (spawnData.parentViewId != 0)
        {
            if (NetManager.Instance.FindNetviewById(spawnData.parentViewId) is { } view && view.Get<NetworkObject>() is not { IsPartOfPerson: true })
                return view.SceneObject;
            Log.Warning("While spawning an item we could not find it's parent, it's probably been deleted, "
                + "placing it on the stage for now and awaiting the owner to send reparenting information");
        }
        return GameManager.Instance.m_stage.OrNull()?.SceneObject;
    }
}
