/*
 * Finds the film's address in a page and plays it through a video player on a child object.
 * PlayFilm makes the player once and uses it again for later films; its Ready and Failed handlers
 * lead to Show or Fail, which answer the waiting callbacks. A scan pauses a running film and lets
 * it go on afterwards.
 */
using System.Text;
using Platform.Video;

namespace Brelun.Content;

/// <summary>A "gifv" is a page with a short film, which plays without sound and over and over.</summary>
public sealed partial class BrelunImageModel
{
    private VideoPlayer? m_videoPlayerComp;
    private bool m_waitingOnVideoToStart;
    private bool m_wasPlayingBeforeScan;

    /// <summary>Address of the film in a page; null when there is none on the web. Pages come from anybody.</summary>
    internal static string? FindFilm(byte[] page)
    {
        const string extension = ".mp4";
        string text = Encoding.UTF8.GetString(page);
        int end = text.IndexOf(extension + '"', StringComparison.Ordinal);
        if (end < 0)
            return null;
        // Goes back from the ending to the quote before it. In src="clip.mp4" the ending is at 9
        // and the quote at 4, so the link is characters 5 to 12. This one is relative and gives
        // null; only the first match is tried.
        string link = text[(text.LastIndexOf('"', end) + 1)..(end + extension.Length)];
        return Uri.TryCreate(link, UriKind.Absolute, out Uri? address) && address.Scheme is "http" or "https" ? address.AbsoluteUri : null;
    }

    public override void PrepareForScan()
    {
        if (m_videoPlayerComp.OrNull() is not { IsPlaying: true } player)
            return;
        // Set only for a film that was running, so ScanComplete doesn't start one that the user
        // had paused.
        m_wasPlayingBeforeScan = true;
        player.Pause();
    }

    public override void ScanComplete()
    {
        if (m_wasPlayingBeforeScan)
            m_videoPlayerComp.OrNull()?.Play();
        m_wasPlayingBeforeScan = false;
    }

    private void PlayFilm(string address)
    {
        VideoPlayer player = m_videoPlayerComp = m_videoPlayerComp.OrNull() ?? MakePlayer();
        // Set before opening, so that the handlers find it whenever they answer.
        m_waitingOnVideoToStart = true;
        player.Open(address);
        player.Play();
    }

    private VideoPlayer MakePlayer()
    {
        VideoPlayer player = World.CreateObject("videoPlayer", SceneObject).Add<VideoPlayer>(player => player.IsLooping = true);
        player.Ready.Add(() =>
        {
            m_waitingOnVideoToStart = false;
            // Four bytes a point: 640 by 480 makes 1,228,800.
            m_memoryUse = player.Width * player.Height * 4L;
            Show(player.Texture!, PictureEdge.Straight);
        });
        player.Failed.Add(_ =>
        {
            // A failure after the film was ready is ignored, as loading has been answered already.
            if (!m_waitingOnVideoToStart)
                return;
            m_waitingOnVideoToStart = false;
            Fail();
        });
        return player;
    }

    private void DropFilm()
    {
        // Comes after ClearTextures, which spares the film's texture only while the player is
        // alive.
        m_videoPlayerComp.OrNull()?.SceneObject.Destroy();
        (m_videoPlayerComp, m_waitingOnVideoToStart) = (null, false);
    }
}
