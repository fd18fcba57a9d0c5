/*
 * Turns an import into a preview card. The import's type picks the template, and the card
 * component on the new object is then given the import. A type without a template, or a template
 * without a card, is logged and gives null.
 */
using Brelun.Menus;

namespace Brelun.UI;

public sealed partial class UIManager
{
    [Authored] public Template m_imagePreviewCard = ImagePreviewCard.Template, m_sketchfabPreviewCard = SketchfabPreviewCard.Template;
    [Authored] public Template m_youtubePreviewCard = YoutubePreviewCard.Template, m_brelunPreviewCard = BrelunPreviewCard.Template;

    /// <summary>A card that belongs to the caller; null for what can't be shown.</summary>
    public I_GridDisplayItem? GeneratePreviewCard(BrelunImport anImport)
    {
        Template? template = anImport.type switch
        {
            BrelunImport.ImportType.IMAGE => m_imagePreviewCard,
            BrelunImport.ImportType.SKETCHFAB => m_sketchfabPreviewCard,
            BrelunImport.ImportType.BRELUN_ASSET => m_brelunPreviewCard,
            BrelunImport.ImportType.YOUTUBE => m_youtubePreviewCard,
            _ => null,
        };
        if (template is null)
        {
            Log.Error($"Unable to create preview card for import {anImport}");
            return null;
        }
        // Bypasses MakeElement, so the card isn't put into the interface's container here.
        SceneObject sceneObject = World.Instantiate(template);
        if (sceneObject.Get<ImportPreviewCard>() is not { } card)
        {
            Log.Error($"{template} has no ImportPreviewCard component");
            // The object is already in the world, and returning without this would leave it there.
            sceneObject.Destroy();
            return null;
        }
        card.InitializeWith(anImport);
        return card;
    }
}
