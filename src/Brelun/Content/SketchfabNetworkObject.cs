/*
 * Declares a NetworkObject type that adds no members of its own.
 */
namespace Brelun.Content;

[Pending]
public sealed class SketchfabNetworkObject : NetworkObject;
