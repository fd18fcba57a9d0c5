namespace Brelun.Core;

/// <summary>What the cloud says of a published asset.</summary>
public sealed partial class RemoteAssetDetails
{
    public RemoteAssetType assetType = RemoteAssetType.MODEL;
    public string? assetId;
    public string title = "";
    public string description = "";

    /// <summary>Address of the voxel preview.</summary>
    public string? data1;

    /// <summary>Address of the saved content.</summary>
    public string? data2;

    public string? ownerName;

    /// <summary>The scanned code that led to it, or 0.</summary>
    public int codeTrackingId;

    /// <summary>The services that have its files; null for the present ones.</summary>
    internal Uri? Home { get; init; }

    /// <summary>A room server where it may lie, but which didn't answer.</summary>
    internal string? SilentServer { get; set; }

    public RemoteAssetCodeStatus status = RemoteAssetCodeStatus.OK;

    public enum RemoteAssetType { MODEL = 0, ROOM_SCENE = 1, COUNT = 2 }

    public enum RemoteAssetCodeStatus { OK = 0, INVALID = 1, NOT_PUBLISHED = 2, BLOCKED = 3, OUTDATED_VERSION = 4, NETWORK_ERROR = 5 }
}
