/*
 * Behaves wholly as its base NetworkObject does; only the type differs.
 */
namespace Brelun.Content;

[Pending]
public sealed class ImageNetworkObject : NetworkObject;
