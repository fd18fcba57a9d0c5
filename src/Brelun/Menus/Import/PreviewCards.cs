/*
 * Turns an import into a preview card: the import's type picks one of the UI manager's templates,
 * which is instantiated and handed the import. The caller gets the filled card or null, and before
 * each null the reason goes to the log.
 */
namespace Brelun.Menus;

public static class PreviewCards
{
    extension(UIManager ui)
    {
        /// <summary>A card that belongs to the caller; null for what can't be shown.</summary>
        public I_GridDisplayItem? GeneratePreviewCard(BrelunImport anImport)
        {
            Template? template = anImport.type switch
            {
                BrelunImport.ImportType.IMAGE => ui.m_imagePreviewCard,
                BrelunImport.ImportType.SKETCHFAB => ui.m_sketchfabPreviewCard,
                BrelunImport.ImportType.BRELUN_ASSET => ui.m_brelunPreviewCard,
                BrelunImport.ImportType.YOUTUBE => ui.m_youtubePreviewCard,
                _ => null,
            };
            if (template is null)
            {
                Log.Error($"Unable to create preview card for import {anImport}");
                return null;
            }
            SceneObject sceneObject = ui.World.Instantiate(template);
            if (sceneObject.Get<ImportPreviewCard>() is not { } card)
            {
                Log.Error($"{template} has no ImportPreviewCard component");
                // The object is in the world by now, so it has to go before null is returned, or
                // it would stay there with no owner.
                sceneObject.Destroy();
                return null;
            }
            card.InitializeWith(anImport);
            return card;
        }
    }
}
