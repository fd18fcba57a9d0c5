/*
 * Marks a card with the icon of its file type, then loads a picture for it, from the import's
 * extra data if there is any and else from its main data.
 */
using Brelun.Content;

namespace Brelun.Menus;

/// <summary>A card for a picture or GIF.</summary>
public sealed class ImagePreviewCard : PicturePreviewCard
{
    public static readonly Template Template = MakeTemplate<ImagePreviewCard>("Image card", Icons.Png);

    public override void InitializeWith(BrelunImport anImport)
    {
        base.InitializeWith(anImport);
        // Without an extension the method ends here, with neither icon nor picture chosen.
        if (BrelunImageModel.GetFileExtension(anImport.data) is not { } extension)
        {
            Log.Warning("could not find file extension of image");
            return;
        }
        ShowIcon(extension switch
        {
            "gif" or "gifv" => Icons.Gif,
            "jpg" => Icons.Jpg,
            _ => Icons.Png,
        });
        // What people collect themselves has no smaller picture.
        string preview = anImport.extraData.Length > 0 ? anImport.extraData : anImport.data;
        // Asked anew, as the preview may be of another type than the data; without an extension
        // the icon stays.
        if (BrelunImageModel.GetFileExtension(preview) is { } previewExtension)
            LoadPicture(preview, previewExtension);
    }
}
