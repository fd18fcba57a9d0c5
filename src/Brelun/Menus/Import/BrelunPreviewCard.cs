namespace Brelun.Menus;

/// <summary>Something that another user has published.</summary>
public sealed class BrelunPreviewCard : ImportPreviewCard
{
    public static readonly Template Template = Ui.Card<BrelunPreviewCard>("Asset card", Icons.Featured, (card, body, _) => card.m_cardContainer = body);
}
