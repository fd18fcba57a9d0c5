/*
 * Names the five qualities that YoutubeNetworkObject.LocalSetQuality accepts.
 */
namespace Brelun.Content;

[Pending]
public sealed class YoutubePlayerModel
{
    public enum YoutubeQuality { p360, p720, p1080, p2k, p4k }
}
