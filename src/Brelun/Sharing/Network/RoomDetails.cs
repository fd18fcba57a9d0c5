namespace Brelun.Sharing;

/// <summary>A room as the cloud describes it.</summary>
/// <param name="roomId">The name under which peers find each other.</param>
/// <param name="title">Shown to users.</param>
/// <param name="ownerId">The owner's account.</param>
[Agreed]
public readonly record struct RoomDetails(string roomId, string title, string ownerId, string description)
{
    public const int k_longestName = 60;

    /// <summary>A room of which only the name is known.</summary>
    public static RoomDetails Named(string name) => new(name, name, "none", "none");
}
