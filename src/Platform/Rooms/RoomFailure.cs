namespace Platform.Rooms;

/// <summary>Why something about a room came to nothing. <see cref="None"/>: it was wanted.</summary>
public enum RoomFailure { None, ServerUnreachable, ConnectionLost, RoomFull, RoomUnknown, RoomExists, VersionDiffers, Refused, HostLeft }
