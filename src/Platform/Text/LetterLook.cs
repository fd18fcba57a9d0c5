namespace Platform.Text;

/// <summary>What markup can change from letter to letter. Lengths are in metres.</summary>
internal record struct LetterLook(int Font, float Size, float Depth, float Z, Colour32 Colour);

/// <summary>A stretch of text with one look; it reaches to the next one.</summary>
internal readonly record struct TextRun(int Start, LetterLook Look, float GapBefore = 0, TextJustify? Justify = null);
