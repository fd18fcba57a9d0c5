/*
 * Makes a card for a published asset and adds its picture where one can be found. If the data is
 * no valid asset code, or no picture is known, the card stays as the base made it.
 */
using Brelun.Content.Cloud;
using static Brelun.Xr.DecodedQRCode;

namespace Brelun.Menus;

/// <summary>A card for something that another user has published.</summary>
public sealed class BrelunPreviewCard : PicturePreviewCard
{
    public static readonly Template Template = MakeTemplate<BrelunPreviewCard>("Asset card", Icons.Featured);

    public override void InitializeWith(BrelunImport anImport)
    {
        base.InitializeWith(anImport);
        if (Read(0, anImport.data) is { status: DecodedQRCodeStatus.OK, qrCodeType: QRCodeType.ASSET, assetId: { } id }
            && CloudManager.Instance.FindPictureOf(id) is { } picture)
            LoadPicture(picture, "png");
    }
}
