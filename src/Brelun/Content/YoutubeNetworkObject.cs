namespace Brelun.Content;

[Pending]
public sealed class YoutubeNetworkObject : NetworkObject;
