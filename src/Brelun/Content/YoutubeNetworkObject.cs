/*
 * Takes a video's ids and a quality, without any effect.
 */
namespace Brelun.Content;

[Pending]
public sealed class YoutubeNetworkObject : NetworkObject
{
    public void InitializeWith(string videoId, string authorId) { }
    public void LocalSetQuality(YoutubePlayerModel.YoutubeQuality quality) { }
}
