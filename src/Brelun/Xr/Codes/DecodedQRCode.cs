namespace Brelun.Xr;

/// <summary>What the text of a code means: "BRL:A:ID" is a published thing.</summary>
/// <param name="assetId">What stands behind the letter.</param>
public readonly record struct DecodedQRCode(DecodedQRCode.QRCodeType qrCodeType, string? assetId, int codeTrackingId, DecodedQRCode.DecodedQRCodeStatus status)
{
    private const string k_tag = "BRL";

    /// <summary>The letter that stands for each type of code, by the type's number.</summary>
    private const string k_letters = "ARLS";

    public enum QRCodeType { ASSET = 0, MULTIPLAYER_ROOM = 1, LOGIN_TOKEN = 2, SPECIAL = 3 }

    public enum DecodedQRCodeStatus { OK = 0, INVALID = 1 }

    public static string TextOf(QRCodeType type, string content) => $"{k_tag}:{k_letters[(int)type]}:{content}";

    public static DecodedQRCode Read(int codeTrackingId, string? text) =>
        text?.Split(':') is [k_tag, [var letter], var content] && k_letters.IndexOf(letter) is >= 0 and var type
            ? new DecodedQRCode((QRCodeType)type, content, codeTrackingId, DecodedQRCodeStatus.OK)
            : new DecodedQRCode(QRCodeType.ASSET, null, codeTrackingId, DecodedQRCodeStatus.INVALID);
}
