namespace Brelun.UI;

public static partial class UiStyle
{
    // Slabs: how far they stand above their ground, and how they take the light.
    public const float k_slabHeight = 0.003f;
    public const float k_slabBevel = 0.0007f;
    public const float k_slabShadow = 0.5f;
    public const float k_slabFade = 0.13f;

    public const float k_windowRadius = 0.014f;
    public const float k_windowThickness = 0.006f;
    public const float k_windowBevel = 0.001f;
    public const float k_plateRadius = 0.008f;
    public const float k_backRim = 0.012f;
    public const float k_plateHeight = 0.0012f;
    public const float k_widgetRadius = 0.006f;
    public const float k_cellRadius = 0.004f;

    /// <summary>Height of buttons, toggles, fields and tabs.</summary>
    public const float k_widgetHeight = 0.018f;

    /// <summary>Height of slabs with a caption of two lines.</summary>
    public const float k_twoLinesHeight = 0.026f;

    /// <summary>Height of the few main choices of a window.</summary>
    public const float k_largeHeight = 0.024f;

    /// <summary>Side of a button with a big icon above its caption.</summary>
    public const float k_tileHeight = 0.058f;

    /// <summary>Height of a button that says what it is for.</summary>
    public const float k_purposeHeight = 0.046f;

    // Buttons with a picture.
    public const float k_tileRadius = 0.0075f;
    public const float k_aroundPicture = 0.0025f;

    // Rockers of toggles, trays of choices.
    public const float k_rockerWidth = 0.02f;
    public const float k_rockerHeight = 0.01f;
    public const float k_rockerKnob = 0.0076f;
    public const float k_rockerInset = 0.005f;
    public const float k_knobHeight = 0.0012f;
    public const float k_trayInset = 0.002f;
    public const float k_cellInset = 0.004f;
    public const float k_grooveHeight = 0.0003f;
    public const float k_grooveEdge = 0.0003f;

    /// <summary>Distance between two faces of which the nearer one must win.</summary>
    public const float k_hair = 0.0001f;

    // Sliders.
    public const float k_trackHeight = 0.007f;
    public const float k_handleWidth = 0.026f;
    public const float k_handleHeight = 0.016f;
    public const float k_handleRadius = 0.005f;
    public const float k_sliderLabelHeight = 0.014f;
    public const float k_leastSliderWidth = 0.08f;
    public const float k_stepWidth = 0.018f;
    public const float k_stepHeight = 0.014f;

    // Text fields, popups, colour discs, pads for two values at once.
    public const float k_leastFieldWidth = 0.06f;
    public const float k_fieldEdge = 0.0007f;
    public const float k_popupPadding = 0.005f;

    /// <summary>Popups stand in front of all that lies around.</summary>
    public const float k_popupLift = 0.006f;

    /// <summary>Width of names in tables.</summary>
    public const float k_entryName = 0.079f;

    public const float k_historyWidth = 0.17f;
    public const float k_helpWidth = 0.15f;
    public const float k_discRadius = 0.02f;

    /// <summary>Size of the largest disc from side to side. In a popup it leaves the window's title free.</summary>
    public const float k_largestDisc = 0.088f;

    public const float k_discRim = 0.0015f;
    public const float k_swatch = 0.0056f;
    public const float k_padSide = 0.04f;
    public const float k_padKnob = 0.0105f;
    public const float k_padCross = 0.03f;
    public const float k_padLine = 0.0005f;

    // Keys that are only shown.
    public const float k_capSide = 0.013f;
    public const float k_capHeight = 0.0016f;
    public const float k_betweenCaps = 0.0025f;

    /// <summary>Way from the first cap of a line to its words.</summary>
    public const float k_keyWords = 0.0355f;

    /// <summary>Height of slabs with a key and what it does.</summary>
    public const float k_keySlabHeight = 0.02f;

    /// <summary>Size of keys that the mouse presses on a card.</summary>
    public const float k_pressedCapWidth = 0.018f, k_pressedCapHeight = 0.0155f;

    /// <summary>Way from the first of the keys that the mouse presses on a card to the words of their line.</summary>
    public const float k_pressedKeyWords = 0.0435f;

    /// <summary>Way from one key of the keyboard to the next.</summary>
    public const float k_keyPitch = k_widgetHeight + k_betweenEquals;

    // Names of icon buttons.
    public const float k_tagHeight = 0.009f;
    public const float k_tagInset = 0.004f;

    /// <summary>Width of an explanation's letters. Longer names take further lines.</summary>
    public const float k_tagWidth = 0.14f;

    public const int k_tagLines = 4;

    /// <summary>How far an explanation lies over the widget above it.</summary>
    public const float k_tagLap = 0.0005f;

    public const float k_belowWidget = 0.003f;

    public const float k_grabBarWidth = 0.07f;
    public const float k_grabBarHeight = 0.007f;
    public const float k_aboveGrabBar = 0.008f;

    // Round menus.
    public static readonly (float Inner, float Outer) s_innerRing = (0.03f, 0.08f), s_outerRing = (0.085f, 0.135f);
    public const float k_wheelMiddle = 0.024f;
    public const float k_wheelRim = 0.003f;

    /// <summary>Radius of the disc behind a round menu with so many rings of buttons.</summary>
    public static float WheelRadius(int rings) => (rings < 2 ? s_innerRing : s_outerRing).Outer + k_wheelRim;

    public const float k_handFrameHeight = 0.0055f;
    public const float k_ringThickness = 0.0075f;

    // Found things.
    public static readonly Vector2 s_card = new(0.0366f, 0.0304f), s_cardPicture = s_card - new Vector2(0.005f);

    /// <summary>Way from card to card in a grid.</summary>
    public static readonly Vector2 s_cardPitch = s_card + new Vector2(k_betweenEquals);

    // Gaps.
    public const float k_betweenEquals = 0.004f;
    public const float k_betweenGroups = 0.01f;
    public const float k_betweenSliders = 0.012f;
    public const float k_betweenTexts = 0.006f;
    public const float k_betweenColumns = 0.008f;
    public const float k_belowText = 0.007f;
    public const float k_belowTitle = 0.009f;
    public const float k_windowPadding = 0.008f;
    public const float k_platePadding = 0.01f;

    /// <summary>Way from the edge of a slab to its caption.</summary>
    public const float k_captionInset = 0.007f;

    public const float k_iconInset = 0.005f;

    /// <summary>Way from the edge of a slab to a caption that follows an icon.</summary>
    public const float k_captionAfterIcon = 0.019f;

    // Cap heights.
    /// <summary>Window and page titles, single letters on ring buttons; in the round font.</summary>
    public const float k_titleText = 0.008f;

    /// <summary>The few main choices of a window.</summary>
    public const float k_largeText = 0.006f;

    public const float k_labelText = 0.0056f;

    /// <summary>Groups of three, captions in ring buttons.</summary>
    public const float k_tightText = 0.0052f;

    /// <summary>Units, tags, details. Nothing is smaller.</summary>
    public const float k_smallText = 0.0052f;

    /// <summary>Greatest width that a text asks for: longer ones may be broken into lines.</summary>
    public const float k_mostWidthAskedFor = 0.06f;

    /// <summary>How far letters and icons stand out of their slab.</summary>
    public const float k_letterDepth = 0.0006f;

    // Sides of the squares that icons fill.
    public const float k_smallIcon = 0.01f;
    public const float k_largeIcon = 0.013f;
    public const float k_tileIcon = 0.024f;
    public const float k_ringIcon = 0.018f;
    public const float k_petalIcon = 0.009f;
    public const float k_stepIcon = 0.008f;
}
