namespace Brelun.UI;

/// <summary>
/// The look of the interface in one place. Cool colours show where the user points, warm ones what is chosen, ivory
/// what can be moved; nothing else glows. Lengths are in metres.
/// </summary>
public static partial class UiStyle
{
    /// <summary>Colour of windows, and of discs behind round menus.</summary>
    public static readonly Colour s_body = Colour.Hex("#251D3D");

    /// <summary>Colour of pages and popups: a flat step on the body.</summary>
    public static readonly Colour s_plate = Colour.Hex("#30274C");

    /// <summary>Colour in the middle of a window's back.</summary>
    public static readonly Colour s_backField = Colour.Hex("#4A3F74");

    /// <summary>Colour of every widget at rest.</summary>
    public static readonly Colour s_slab = Colour.Hex("#43386B");

    public static readonly Colour s_pointed = Colour.Hex("#5650A6");

    /// <summary>Colour of what is pressed or on.</summary>
    public static readonly Colour s_ember = Colour.Hex("#9A4D2E");

    /// <summary>Colour of tracks, text fields and trays of toggle groups.</summary>
    public static readonly Colour s_groove = Colour.Hex("#171029");

    /// <summary>Colour of a text field that can't be used.</summary>
    public static readonly Colour s_fieldOff = Colour.Hex("#231B3C");

    /// <summary>Colour of the edge of a text field that must still be filled.</summary>
    public static readonly Colour s_missing = Colour.Hex("#D6596B");

    public static readonly Colour s_off = Colour.Hex("#2F2749");

    /// <summary>Colour of what can be moved.</summary>
    public static readonly Colour s_ivory = Colour.Hex("#F6DFC0");

    public static readonly Colour s_ivoryOff = Colour.Hex("#9B8FA6");

    /// <summary>Colour of filled tracks, progress and edges of ember slabs.</summary>
    public static readonly Colour s_honey = Colour.Hex("#ECA866");

    public static readonly Colour s_honeyOff = Colour.Hex("#785242");

    /// <summary>Colour of pointer, window beam and edges of slabs that are pointed at.</summary>
    public static readonly Colour s_periwinkle = Colour.Hex("#7E84FF");

    public static readonly Colour s_cream = Colour.Hex("#FFE6C6");
    public static readonly Colour s_letterSide = Colour.Hex("#310E65");

    /// <summary>Colour of units, details and second lines, only on body or plate.</summary>
    public static readonly Colour s_soft = Colour.Hex("#D9CCD5");

    /// <summary>Colour of placeholders and of letters on disabled widgets.</summary>
    public static readonly Colour s_dim = Colour.Hex("#A498AE");

    /// <summary>Colour of letters on ivory, and of the ground of tags and floating texts.</summary>
    public static readonly Colour s_ink = Colour.Hex("#2A2044");

    /// <summary>Colour of the ground of errors, which always have an icon and words too.</summary>
    public static readonly Colour s_wine = Colour.Hex("#7F2B46");

    /// <summary>Colour of the shadow below slabs.</summary>
    public static readonly Colour s_shadow = Colour.Hex("#0A0618");

    /// <summary>Colour that marks what a hand has.</summary>
    public static readonly Colour s_held = new(0, 1, 0);
}
