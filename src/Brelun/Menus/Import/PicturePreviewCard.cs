using Brelun.Content;

namespace Brelun.Menus;

/// <summary>A card whose picture lies somewhere on the web. Until it is here, an icon says what kind of thing this is.</summary>
public abstract class PicturePreviewCard : ImportPreviewCard
{
    [Authored] public WebPicture m_picture = null!;
    [Authored] public MeshRenderer m_face = null!;

    public override bool IsLoading() => m_picture.IsLoading;
    public override void StopLoading() => m_picture.Clear();

    internal static Template MakeTemplate<T>(string name, string icon) where T : PicturePreviewCard, new() => Ui.Card<T>(name, icon, (card, body, face) =>
    {
        card.m_cardContainer = body;
        card.m_face = face;
        card.m_picture = body.Add<WebPicture>();
        card.m_picture.m_imageLoader = body.Add<BrelunImageModel>(loader => (loader.m_myRenderer, loader.m_maxMemoryAllowed) = (face, 16));
    });

    protected void ShowIcon(string icon) => m_iconContainer!.GetBelow<UIText3D>(inactiveToo: true)!.SetText(icon);

    protected void LoadPicture(string url, string extension)
    {
        if (!m_picture.Load(url, extension, OnPicture))
            Log.Warning("couldn't download preview");
    }

    private void OnPicture(WebPicture.Outcome outcome, long code)
    {
        // Pictures of any shape fill the card.
        if (outcome == WebPicture.Outcome.Shown)
        {
            m_face.Mesh = World.Service<UiAssets>().PictureOf(UiStyle.s_cardPicture, UiStyle.k_cellRadius, m_picture.Aspect);
            // A picture may be clear in places.
            m_iconContainer!.SetActive(false);
        }
        else
            Log.Warning($"no preview: {WebPicture.Describe(outcome, code)}");
    }
}
