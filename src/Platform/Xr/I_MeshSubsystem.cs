namespace Platform.Xr;

/// <summary>Scans the room into surfaces.</summary>
public interface I_MeshSubsystem
{
    bool IsRunning { get; }

    /// <summary>Wanted detail, 0 to 1.</summary>
    float Density { get; set; }

    void Start();
    void Stop();

    /// <summary>Sets the volume in which surfaces are looked for.</summary>
    void SetBoundingVolume(Pose center, Vector3 extents);

    /// <summary>Adds every known surface and what happened to it since the last call.</summary>
    bool TryGetMeshInfos(List<MeshInfo> into);

    /// <summary>Fills the mesh in the background and answers on the main thread, on a later frame.</summary>
    void Generate(UInt128 id, Mesh target, Action<MeshGeneration> done);
}

public readonly record struct MeshInfo(UInt128 Id, MeshChange Change);

public readonly record struct MeshGeneration(UInt128 Id, Mesh Target, bool IsSuccess);

public enum MeshChange { Added = 0, Updated = 1, Removed = 2, Unchanged = 3 }
