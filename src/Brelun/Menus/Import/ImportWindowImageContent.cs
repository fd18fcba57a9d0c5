/*
 * Checks an image import, loads its picture and readies it for placing. DisplayImport turns away
 * unusable imports with a message and hands the rest to Load, which resets the old state, starts
 * the picture and shows the content with a progress ring. OnPicture later replaces the ring with
 * the details, or shows a failure. PreparePlacement reads the address and collider at once and
 * returns the action that places the object. These steps share m_myImport, which Reset clears and
 * Load sets.
 */
using Brelun.Content;
using Brelun.Content.Cloud;

namespace Brelun.Menus;

/// <summary>Shows pictures and GIFs.</summary>
public sealed partial class ImportWindowImageContent : ImportWindowDeployableContent
{
    private const int k_longestTitle = 38, k_longestAuthor = 20;

    [Authored] public UIText3D m_titleText = null!, m_fileSizeText = null!;
    [Authored] public UIButton3D m_colliderPopupButton = null!;
    [Authored] public UIToggleGroup m_colliderToggleGroup = null!;
    [Authored] public UIProgressRing m_loadingRing = null!;
    [Authored] public SceneObject m_loadedContent = null!, m_giphyLogo = null!, m_redditLogo = null!;
    [Authored] public WebPicture m_picture = null!;

    private BrelunImport? m_myImport;
    /// <summary>
    /// Set by Load and used as the ending of the analytics event, so a png import would give
    /// "import_im_png" if the extension comes without a dot.
    /// </summary>
    private string m_fileExtension = "";

    protected override bool HasContent => m_myImport is not null;
    protected override string? AnalyticsEvent => "import_im_" + m_fileExtension;

    public override string GetTitle() => "Image Import";

    public override void DisplayImport(BrelunImport anImport)
    {
        InitializeOnDemand();
        if (!CloudManager.Instance.HasInternetConnection())
            m_myWindow.DisplayFailure("Error", "No internet");
        else if (anImport.type != BrelunImport.ImportType.IMAGE)
            m_myWindow.DisplayMessage("Internal Error", "Invalid import type");
        else if (anImport.data.Length == 0)
            m_myWindow.DisplayMessage("Internal Error", "Corrupted import");
        else if (BrelunImageModel.GetFileExtension(anImport.data) is not { } extension || !BrelunImageModel.FileFormatSupported(extension))
            m_myWindow.DisplayMessage("Error", $"Invalid file format: {BrelunImageModel.GetFileExtension(anImport.data)}");
        else
            Load(anImport, extension);
    }

    public void ColliderToggleChanged()
    {
        // An index of 2 or more leaves the button's text as it was.
        if (m_colliderToggleGroup.GetActiveToggleIndex() is var index and < 2)
            m_colliderPopupButton.SetButtonText(index == 0 ? "None" : "Box");
    }

    protected override void Reset(bool stopsDrag)
    {
        base.Reset(stopsDrag);
        m_picture.Clear();
        m_myImport = null;
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        // Once loading ends the ring is no longer fed; ShowLoaded hides it when the picture is
        // shown.
        if (m_picture.IsLoading)
            m_loadingRing.SetProgress(m_picture.Progress);
    }

    protected override Action PreparePlacement()
    {
        // Address and collider are copied into locals now, because Reset sets m_myImport to null
        // and the returned action may run after that.
        string url = m_myImport!.data;
        var collision = (BrelunModel.CollisionMode)m_colliderToggleGroup.GetActiveToggleIndex();
        return () => Place<ImageNetworkObject>(InternalItems.ImageObject, facesBack: false, picture =>
        {
            (picture.Growth, picture.Part) = (m_pulledOut.Growth, m_pulledOut.Part);
            picture.InitializeWith(url);
            picture.LocalSetCollisionMode(collision);
        });
    }

    private void Load(BrelunImport anImport, string extension)
    {
        // Must come before the fields are set, since Reset clears m_myImport.
        Reset(stopsDrag: true);
        (m_myImport, m_fileExtension) = (anImport, extension);
        m_titleText.SetPlainText(GameUtils.Shorten(anImport.title, k_longestTitle));
        ShowLoaded(false);
        // False means loading did not start. The method then ends without showing the main content
        // or letting the picture be taken.
        if (!m_picture.Load(anImport.data, extension, OnPicture))
        {
            m_myWindow.DisplayFailure("Network Error", "No internet?");
            return;
        }
        m_colliderToggleGroup.ForceInitialize();
        // Each new import starts with the box collider. The visual is set directly, so
        // ColliderToggleChanged is called by hand to bring the button's text in line.
        m_colliderToggleGroup.SetToggleVisualByIndex((int)BrelunModel.CollisionMode.BasicBox);
        ColliderToggleChanged();
        m_myWindow.ShowMainContent(this);
        // Its frame can be pulled out before it is here.
        m_previewModel.Fit(1);
        SetCanBeTaken(true);
    }

    private void OnPicture(WebPicture.Outcome outcome, long code)
    {
        // The answer comes later, when the window may be closed or showing other content.
        if (!m_myWindow.IsWindowActiveAndShowing(this))
            return;
        if (outcome == WebPicture.Outcome.Shown)
            ShowPicture();
        else
            m_myWindow.DisplayFailure("Error", WebPicture.Describe(outcome, code));
    }

    private void ShowPicture()
    {
        (int width, int height) = m_picture.m_imageLoader.GetTextureSize();
        m_previewModel.Fit(m_picture.Aspect);
        // The invariant culture keeps a point as decimal sign. A memory use of 1572864 divided by
        // 1048576 gives "1.5 MB", and whole numbers show no decimals.
        m_fileSizeText.SetText(string.Create(System.Globalization.CultureInfo.InvariantCulture,
            $"{width} x {height} - {m_picture.m_imageLoader.GetMemoryUse() / 1048576f:0.##} MB"));
        // The author is read as "source:name" and cut at the first colon only, so "a:b:c" gives
        // "a" and "b:c". Without a colon there is one part, and just the badges are decided by it.
        string[] source = m_myImport!.author.Split(':', 2);
        m_giphyLogo.SetActive(source[0] == GiphySearchResults.k_source);
        m_redditLogo.SetActive(source[0] == RedditSearchResults.k_source);
        // A name after the colon takes the place of the size text written above; without one the
        // size stays.
        if (source is [_, { Length: > 0 } author])
            m_fileSizeText.SetPlainText(GameUtils.Shorten(author, k_longestAuthor));
        ShowLoaded(true);
    }

    private void ShowLoaded(bool isLoaded)
    {
        m_loadingRing.SceneObject.SetActive(!isLoaded);
        m_loadedContent.SetActive(isLoaded);
    }
}
