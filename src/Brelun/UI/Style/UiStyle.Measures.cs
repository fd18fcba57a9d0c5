namespace Brelun.UI;

public static partial class UiStyle
{
    /// <summary>How far letters and icons stand out of their slab.</summary>
    public const float k_letterDepth = 0.0006f;

    /// <summary>Window and page titles, single letters on ring buttons; in the round font.</summary>
    public const float k_titleText = 0.008f;

    /// <summary>The few main choices of a window.</summary>
    public const float k_largeText = 0.006f;

    public const float k_labelText = 0.0056f;

    /// <summary>Groups of three, captions in ring buttons.</summary>
    public const float k_tightText = 0.0052f;

    /// <summary>Units, tags, details. Nothing is smaller.</summary>
    public const float k_smallText = 0.0048f;

    public const float k_iconOnButton = 0.01f;
    public const float k_iconOnRing = 0.018f;
}
