using Brelun.Content;
using Brelun.Content.Cloud;

namespace Brelun.Menus;

/// <summary>A picture or GIF.</summary>
public sealed class ImagePreviewCard : PicturePreviewCard
{
    public static readonly Template Template = MakeTemplate<ImagePreviewCard>("Image card", Icons.Png);

    public override void InitializeWith(BrelunImport anImport)
    {
        base.InitializeWith(anImport);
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
        if (BrelunImageModel.GetFileExtension(anImport.extraData) is { } previewExtension)
            LoadPicture(anImport.extraData, previewExtension);
    }
}
