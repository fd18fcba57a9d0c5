namespace Brelun.Content.Cloud;

/// <summary>Where the built-in services are reached for now.</summary>
/// <param name="Name">Logins are kept apart by it. The program's own services have none.</param>
/// <param name="Welcome">A login for somebody who was never here, where the service gives one.</param>
public sealed record ServicePlace(Uri Home, string Name = "", string? Welcome = null);

/// <summary>Knows the places where services may be. A world without one has no services, or a test gives it some.</summary>
public interface I_ServiceFinder
{
    /// <param name="roomServer">Comes first if it answers; HOST or HOST:PORT, null for none.</param>
    Task<ServicePlace?> Find(string? roomServer);

    /// <summary>The last access code that the program's own service gave out; there is nobody else to bring it.</summary>
    string? LastCode { get; }
}
