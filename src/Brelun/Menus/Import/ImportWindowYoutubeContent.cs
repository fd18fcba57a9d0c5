/*
 * Shows a YouTube film's title, author and thumbnail, and readies it for placing in a chosen
 * quality. DisplayImport checks the import and Load either shows metadata that came with it or
 * requests it from the cloud. YoutubeInfoComplete then calls Show, with a bare record if none was
 * found. Reset cancels a running request and clears the import and film data, so late answers can
 * be told from current ones. PreparePlacement captures the choices and returns the placing action.
 */
using Brelun.Content;
using Brelun.Content.Cloud;
using static Brelun.Content.YoutubePlayerModel;

namespace Brelun.Menus;

/// <summary>Shows films.</summary>
public sealed partial class ImportWindowYoutubeContent : ImportWindowDeployableContent, I_YoutubeInfoCallback
{
    private const int k_longestTitle = 38, k_longestAuthor = 20;

    /// <summary>
    /// Listed in the order of YoutubeQuality, since indexes into it are cast to that enum and back.
    /// </summary>
    private static readonly string[] s_qualities = ["360p", "720p", "1080p", "2k", "4k"];

    [Authored] public UIText3D m_titleText = null!, m_authorText = null!;
    [Authored] public UIToggleGroup m_qualityToggleGroup = null!;
    [Authored] public UIButton3DPopupMenu m_qualityPopupButton = null!;
    [Authored] public WebPicture m_picture = null!;

    private I_CloudRequest? m_currentInfoRequest;
    private BrelunImport? m_myImport;
    /// <summary>
    /// Null until Show runs, so there is no content to take while the request is under way.
    /// </summary>
    private YTData? m_videoData;

    protected override bool HasContent => m_videoData is not null;
    protected override string? AnalyticsEvent => "import_yt";

    public override string GetTitle() => "YouTube import";

    public override void DisplayImport(BrelunImport anImport)
    {
        InitializeOnDemand();
        if (!CloudManager.Instance.HasInternetConnection())
            m_myWindow.DisplayFailure("Error", "No internet");
        else if (anImport.type != BrelunImport.ImportType.YOUTUBE)
            m_myWindow.DisplayMessage("Internal Error", "Invalid import type");
        else if (anImport.data.Length == 0)
            m_myWindow.DisplayMessage("Internal Error", "Corrupted import");
        else
            Load(anImport);
    }

    public void QualityToggleChanged()
    {
        int index = m_qualityToggleGroup.GetActiveToggleIndex();
        // An index outside the list leaves the button's text as it was.
        if (index >= s_qualities.Length)
            return;
        m_qualityPopupButton.SetButtonText(s_qualities[index]);
        // Qualities above 360p, including the preset 720p, bring up the beta note when this runs.
        if (index > (int)YoutubeQuality.p360)
            FloatingTextManager.Instance.Display("** BETA **", m_qualityPopupButton.Transform.Position);
    }

    void I_YoutubeInfoCallback.YoutubeInfoComplete(YoutubeInfoResult result)
    {
        // The film's id is compared too, as the window may show another film by the time the
        // answer comes. After Reset the import is null and does not match.
        if (!m_myWindow.IsWindowActiveAndShowing(this) || m_myImport?.data != result.videoId)
            return;
        m_currentInfoRequest = null;
        // Needs at least one result, and the first must carry film data. That import then replaces
        // the present one, so its title is the one shown.
        if (result.httpCode == 200 && result.GetResults() is [{ metaData: YTData } found, ..])
            m_myImport = found;
        // Without a record the film can be placed all the same.
        Show(m_myImport.metaData as YTData ?? new YTData(result.videoId, new YTSnippet { channelId = "unknown" }));
    }

    protected override void Reset(bool stopsDrag)
    {
        base.Reset(stopsDrag);
        m_picture.Clear();
        // A running request is cancelled before its reference is dropped, so it does not report
        // for a film that is no longer shown.
        CloudManager.Instance.OrNull()?.CancelCloudRequest(m_currentInfoRequest);
        (m_currentInfoRequest, m_myImport, m_videoData) = (null, null, null);
    }

    protected override Action PreparePlacement()
    {
        (string id, string author) = (m_videoData!.id ?? "", m_videoData.snippet.channelId ?? "");
        // Quality, id and channel are read now, because Reset clears m_videoData and the returned
        // action may run later.
        var quality = (YoutubeQuality)m_qualityToggleGroup.GetActiveToggleIndex();
        return () => Place<YoutubeNetworkObject>(InternalItems.Youtubeobject, facesBack: false, film =>
        {
            film.InitializeWith(id, author);
            film.LocalSetQuality(quality);
        });
    }

    private void Load(BrelunImport anImport)
    {
        // Must come before m_myImport is set, since Reset clears it and cancels the former
        // request.
        Reset(stopsDrag: true);
        m_myImport = anImport;
        // An import that already carries its film data needs no request.
        if (anImport.metaData is YTData known)
        {
            Show(known);
            return;
        }
        m_myWindow.DisplayMessage("YouTube import", "Loading...");
        m_currentInfoRequest = YouTubeInfoCloudRequest.CreateRequest(this, anImport.data);
        // True means the request is on its way, and YoutubeInfoComplete takes over from here.
        if (CloudManager.Instance.PerformCloudRequest(m_currentInfoRequest))
            return;
        // The request did not start, so it is forgotten and a later Reset has nothing to cancel.
        m_currentInfoRequest = null;
        m_myWindow.DisplayFailure("Error", "No internet?");
    }

    private void Show(YTData film)
    {
        // From here HasContent is true. Show also needs m_myImport for the title, so both callers
        // set that first.
        m_videoData = film;
        m_titleText.SetPlainText(GameUtils.Shorten(m_myImport!.title, k_longestTitle));
        m_authorText.SetPlainText(GameUtils.Shorten(film.snippet.channelTitle ?? "", k_longestAuthor));
        m_myWindow.ShowMainContent(this);
        bool isLive = film.snippet.liveBroadcastContent is "live" or "upcoming";
        // Set both ways, so a live or upcoming broadcast cannot be taken while its details are
        // still shown.
        SetCanBeTaken(!isLive);
        if (isLive)
            m_hintText.SetText("Live broadcasts are<br>not supported");
        // A film without a thumbnail address keeps the preview as Reset left it and can still be
        // placed.
        if (film.snippet.thumbnails.mediumThumbnail.url is { Length: > 0 } picture)
            LoadThumbnail(picture);
    }

    private void LoadThumbnail(string url)
    {
        // An unknown format merely brings up a floating note; the film itself stays usable.
        if (BrelunImageModel.GetFileExtension(url) is { } extension && BrelunImageModel.FileFormatSupported(extension))
            m_picture.Load(url, extension, OnThumbnail);
        else
            FloatingTextManager.Instance.Display($"Invalid preview file format: {BrelunImageModel.GetFileExtension(url)}", GetPreviewWorldPosition());
    }

    private void OnThumbnail(WebPicture.Outcome outcome, long code)
    {
        // The thumbnail may finish after the window was closed or given other content.
        if (!m_myWindow.IsWindowActiveAndShowing(this))
            return;
        if (outcome == WebPicture.Outcome.Shown)
            m_previewModel.Fit(m_picture.Aspect);
        else
            m_myWindow.DisplayFailure("Error", WebPicture.Describe(outcome, code));
    }

    /// <summary>Offers only what the device can play.</summary>
    protected override void SetUp()
    {
        base.SetUp();
        (m_pulledOut.m_side, m_pulledOut.m_below) = (YoutubeNetworkObject.FirstWidth, FilmControls.MakeTemplate());
        m_qualityToggleGroup.ForceInitialize();
        YoutubeQuality best = DeviceManager.Instance.GetDeviceConfiguration().maximumVideoQuality;
        // Starts at 1, so 360p is never hidden. If the best quality has the value 2, toggles 1 and
        // 2 stay and 3 and 4 are hidden.
        for (int i = 1; i < s_qualities.Length; i++)
            m_qualityToggleGroup.m_togglesToPreregister[i].SetActive((int)best >= i);
    }
}
