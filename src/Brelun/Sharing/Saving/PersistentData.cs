namespace Brelun.Sharing;

/// <summary>The record of one saved object.</summary>
public sealed class PersistentData
{
    /// <summary>What the object's components wrote, and the version of the program that wrote it.</summary>
    public PropertyTable? data;

    /// <summary>What the object was made from. Null when it is no network object.</summary>
    public SpawnData? spawnData;

    public Vector3 localPosition;
    public Quaternion localRotation = Quaternion.Identity;

    /// <summary>The records of the network children; null when the object is no network object.</summary>
    public List<PersistentData>? childPersistentData;

    /// <summary>View of the object that was saved; no file has it.</summary>
    internal int ViewId { get; set; }

    /// <summary>Number of saved objects: this one and all below it.</summary>
    internal int Count => 1 + (childPersistentData?.Sum(child => child.Count) ?? 0);
}
