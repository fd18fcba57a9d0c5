using HarfBuzzSharp;
using SkiaSharp;

namespace Platform.Text;

/// <summary>
/// One TrueType file: outlines, widths and kerning, all in em. Opened when first used.
/// </summary>
[AnyThread]
public sealed class Font
{
    // "fi" as one glyph could not carry two colours, nor could a cursor stand in it.
    private static readonly Feature[] s_features = [Off("liga"), Off("clig"), Off("calt")];

    [ThreadStatic]
    private static HarfBuzzSharp.Buffer? s_buffer;

    private readonly Lazy<Source> m_source;
    private readonly float m_givenCapHeight;

    internal Font(string name, string file, float capHeight = 0, float baseLine = 0)
    {
        Name = name;
        m_givenCapHeight = capHeight;
        BaseLine = baseLine;
        File = Path.Combine(AppContext.BaseDirectory, "fonts", file);
        m_source = new Lazy<Source>(() => new Source(File));
    }

    public string Name { get; }
    public string File { get; }

    /// <summary>Height of the capital letters. For icons the side of their square.</summary>
    public float CapHeight => m_givenCapHeight > 0 ? m_givenCapHeight : m_source.Value.CapHeight;

    /// <summary>Where the capital letters stand. Below 0 for icons, whose squares reach below the line.</summary>
    public float BaseLine { get; }

    public bool Has(int codePoint) => GlyphOf(codePoint) != 0;

    internal uint GlyphOf(int codePoint) => m_source.Value.Shaper.TryGetNominalGlyph((uint)codePoint, out uint glyph) ? glyph : 0;

    /// <summary>The glyphs of one line in order with kerned widths, appended to the list.</summary>
    internal void Shape(ReadOnlySpan<char> line, List<ShapedGlyph> into)
    {
        if (line.IsEmpty)
            return;
        Source source = m_source.Value;
        HarfBuzzSharp.Buffer buffer = s_buffer ??= new HarfBuzzSharp.Buffer();
        buffer.ClearContents();
        buffer.AddUtf16(line);
        buffer.GuessSegmentProperties();
        source.Shaper.Shape(buffer, s_features);
        ReadOnlySpan<GlyphInfo> infos = buffer.GetGlyphInfoSpan();
        ReadOnlySpan<GlyphPosition> positions = buffer.GetGlyphPositionSpan();
        float scale = 1f / source.UnitsPerEm;
        for (int i = 0; i < infos.Length; i++)
            into.Add(new ShapedGlyph(
                (int)infos[i].Codepoint,
                (int)infos[i].Cluster,
                positions[i].XAdvance * scale,
                new Vector2(positions[i].XOffset, positions[i].YOffset) * scale));
    }

    internal GlyphShape ShapeOf(int glyph, GlyphDetail detail)
    {
        // Two threads may make the same shape: either one serves.
        GlyphShape?[] shapes = m_source.Value.Shapes[(int)detail];
        return shapes[glyph] ??= GlyphExtruder.Extrude(m_source.Value.OutlineOf(glyph), m_source.Value.UnitsPerEm, detail);
    }

    private static Feature Off(string tag) => new(Tag.Parse(tag), 0);

    private sealed class Source
    {
        private readonly SKFont m_font;

        internal Source(string path)
        {
            SKTypeface typeface = SKTypeface.FromFile(path) ?? throw new FileNotFoundException($"No font in {path}");
            UnitsPerEm = typeface.UnitsPerEm;
            m_font = new SKFont(typeface, UnitsPerEm) { Hinting = SKFontHinting.None, Subpixel = true, LinearMetrics = true };
            CapHeight = m_font.Metrics.CapHeight / UnitsPerEm;
            using var blob = Blob.FromFile(path);
            Shaper = new HarfBuzzSharp.Font(new Face(blob, 0));
            Shaper.SetScale(UnitsPerEm, UnitsPerEm);
            Shaper.SetFunctionsOpenType();
            Shapes = [.. Enum.GetValues<GlyphDetail>().Select(_ => new GlyphShape?[typeface.GlyphCount])];
        }

        internal int UnitsPerEm { get; }
        internal float CapHeight { get; }
        internal HarfBuzzSharp.Font Shaper { get; }
        internal GlyphShape?[][] Shapes { get; }

        internal SKPath? OutlineOf(int glyph) => m_font.GetGlyphPath((ushort)glyph);
    }
}

/// <summary>Lengths in em; the cluster is the place of the letter in the shaped line.</summary>
internal readonly record struct ShapedGlyph(int Glyph, int Cluster, float Advance, Vector2 Offset);
