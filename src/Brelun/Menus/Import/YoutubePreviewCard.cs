/*
 * Fills a picture card from an import whose extra data names an image: the base card is set up
 * first, then the picture is loaded if its name has a file extension.
 */
using Brelun.Content;

namespace Brelun.Menus;

/// <summary>A card for a film.</summary>
public sealed class YoutubePreviewCard : PicturePreviewCard
{
    public static readonly Template Template = MakeTemplate<YoutubePreviewCard>("Video card", Icons.Play);

    public override void InitializeWith(BrelunImport anImport)
    {
        base.InitializeWith(anImport);
        if (anImport.extraData.Length == 0)
            return;
        if (BrelunImageModel.GetFileExtension(anImport.extraData) is { } extension)
            LoadPicture(anImport.extraData, extension);
        else
            Log.Warning("could not find file extension of image");
    }
}
