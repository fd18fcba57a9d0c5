namespace Brelun.Core;

/// <summary>The network object of a group.</summary>
public sealed class NetworkObjectGroup : NetworkObject;
