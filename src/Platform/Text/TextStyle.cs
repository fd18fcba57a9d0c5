namespace Platform.Text;

/// <summary>How a text is set. Lengths are in metres.</summary>
public record struct TextStyle()
{
    /// <summary>Way from one base line to the next, in multiples of the size.</summary>
    public const float k_linePitch = 1.9f;

    /// <summary>Index into <see cref="Fonts.All"/>.</summary>
    public int Font { get; set; }

    /// <summary>Height of the capital letters.</summary>
    public float Size { get; set; } = 0.01f;

    public float Depth { get; set; } = 0.0075f;

    /// <summary>Longer lines are broken between words; 0 leaves them whole.</summary>
    public float LineWidth { get; set; }

    /// <summary>If there is more, the last of them ends with "…"; 0 for no limit.</summary>
    public int MostLines { get; set; }

    /// <summary>
    /// For what is being typed: of a long text the part with <see cref="TypedText.k_caret"/> is shown, which is
    /// <see cref="MostLines"/>, or as much of one line as there is room for.
    /// </summary>
    public bool KeepsCaret { get; set; }

    /// <summary>Number of the letter that the shown part began with. It moves no farther than the caret asks for.</summary>
    public int FirstShown { get; set; }

    /// <summary>Distance of lines, in multiples of the usual one.</summary>
    public float LineSpacing { get; set; } = 1;

    /// <summary>Way that is added after each letter, in multiples of the size.</summary>
    public float LetterSpacing { get; set; }

    /// <summary>Letters below each other, lines beside each other.</summary>
    public bool IsVertical { get; set; }

    public TextJustify Justify { get; set; } = TextJustify.Center;
    public TextAnchor Anchor { get; set; } = TextAnchor.MiddleCenter;
    public ZAnchor ZAnchor { get; set; } = ZAnchor.Front;
    public Colour FrontColour { get; set; } = Colour.White;
    public Colour SideColour { get; set; } = Colour.White;

    /// <summary>
    /// Behind each letter lies a slightly larger plate of this colour, for texts before any ground; solid letters go
    /// through it. Clear for none.
    /// </summary>
    public Colour PlateColour { get; set; } = Colour.Clear;

    /// <summary>Closed at the back and with finer curves, for texts that people walk around.</summary>
    public bool IsSolid { get; set; }
}

public enum TextJustify { Left, Center, Right }

/// <summary>Which face of the letters lies at the object's origin. They are read looking along +z.</summary>
public enum ZAnchor { Front, Middle, Back }

/// <summary>
/// Which point of the text lies at the object's origin. The text reaches from the top of the first line's capital
/// letters to the base line of the last.
/// </summary>
public enum TextAnchor
{
    UpperLeft, UpperCenter, UpperRight,
    MiddleLeft, MiddleCenter, MiddleRight,
    LowerLeft, LowerCenter, LowerRight,
}
