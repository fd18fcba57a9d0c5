namespace Brelun.Content.Cloud;

/// <summary>Where the built-in services are reached for now.</summary>
/// <param name="Name">Logins are kept apart by it. The program's own services have none.</param>
/// <param name="Welcome">A login for somebody who was never here, where the service gives one.</param>
/// <param name="IsHosted">They belong to rooms that this program keeps.</param>
public sealed record ServicePlace(Uri Home, string Name = "", string? Welcome = null, bool IsHosted = false);

/// <summary>Knows the places where services may be. A world without one has no services, or a test gives it some.</summary>
public interface I_ServiceFinder
{
    /// <param name="roomServer">Comes first if it answers; HOST or HOST:PORT, null for none.</param>
    /// <param name="isAtHome">The user is in no online room: what the program of somebody else serves, whom he has visited, isn't for him any more.</param>
    Task<ServicePlace?> Find(string? roomServer, bool isAtHome);

    /// <summary>The last access code that the program's own service gave out; there is nobody else to bring it.</summary>
    string? LastCode { get; }

    /// <summary>The last access code that the rooms of this program gave out for an address; null for none.</summary>
    string? FindRoomCode(string email);

    /// <summary>Enters the program's own service with an address that its user has shown to be theirs, or without any.</summary>
    /// <returns>A login there; null where that service can't run.</returns>
    Task<string?> EnterOwn(string? email);

    /// <summary>Enters the services of this program's rooms, which are open, with the address that its user has at home.</summary>
    /// <param name="login">That of the program's own service.</param>
    /// <returns>A login there; null for who has no address.</returns>
    Task<string?> EnterRooms(string login);
}
