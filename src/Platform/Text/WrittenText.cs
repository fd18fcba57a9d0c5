namespace Platform.Text;

/// <summary>A long solid text that is made beside the scene for <see cref="TextMeshGenerator.Use"/>.</summary>
[AnyThread]
public sealed class WrittenText
{
    private readonly TextStyle m_style;

    public WrittenText(string text, in TextStyle style)
    {
        (Text, m_style) = (text, style);
        var layout = new TextLayout();
        layout.Arrange(text, style);
        TextMeshWriter.Write(layout.Letters, style, Letters);
        if (style.PlateColour.A > 0)
            TextMeshWriter.WritePlates(layout.Letters, style, Plates);
        // Measured here, and not when the scene first asks.
        _ = (Letters.Bounds, Plates.Bounds);
    }

    public string Text { get; }
    internal Mesh Letters { get; } = new("Text");
    internal Mesh Plates { get; } = new("Text");

    internal bool IsOf(string text, in TextStyle style) => text == Text && style == m_style;
}
