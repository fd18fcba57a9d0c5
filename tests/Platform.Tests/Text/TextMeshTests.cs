/*
 * Checks the meshes and measurements that TextMeshGenerator makes from text. Tests of shape build
 * a mesh through MeshOf and add up its triangles with AreaFacing and Volume. Tests of line
 * breaking, cutting and the caret need only Measure. The last tests change one text object
 * repeatedly, because its mesh keeps its arrays from text to text.
 */
using System.Numerics;
using Platform.Graphics;
using Platform.Maths;
using Platform.Text;

namespace Platform.Tests.Text;

public sealed class TextMeshTests : WorldTest
{
    private TextMeshGenerator Generator => World.Service<TextMeshGenerator>();

    [Theory]
    [InlineData(Fonts.Plain)]
    [InlineData(Fonts.Round)]
    [InlineData(Fonts.Slab)]
    [InlineData(Fonts.Typewriter)]
    [InlineData(Fonts.Bold)]
    public void Every_letter_is_a_closed_body_as_deep_as_asked(int font)
    {
        const float depth = 0.5f;
        for (char letter = '!'; letter <= 'ÿ'; letter++)
        {
            // Control characters, the soft hyphen and the no-break space have nothing to show, and
            // the angle brackets would be read as markup.
            if (char.IsControl(letter) || letter is '\u00AD' or '\u00A0' or '<' or '>')
                continue;
            Mesh mesh = MeshOf(letter.ToString(), new TextStyle { Font = font, Size = 1, Depth = depth, IsSolid = true });
            double front = AreaFacing(mesh, -1), back = AreaFacing(mesh, 1);
            Assert.True(front > 0.01, $"'{letter}' shows nothing");
            Assert.Equal(front, back, 1e-4);
            // Only a closed body with all its triangles turned outwards has the volume front times
            // depth, for example 0.3 * 0.5 = 0.15. A missing or flipped wall shows up here even if
            // both faces are right.
            Assert.Equal(front * depth, Volume(mesh), 1e-4);
        }
    }

    [Theory]
    [InlineData("你好漢字")]
    [InlineData("こんにちは")]
    [InlineData("안녕하세요")]
    [InlineData("สวัสดี")]
    [InlineData("😀❤️🚗")]
    public void Letters_of_other_scripts_are_no_boxes(string text)
    {
        var style = new TextStyle { Size = 1, IsSolid = true };
        // This character lies in the private use area, so its shape is taken as the box that
        // stands for a missing letter.
        int box = MeshOf("\uE123", style).TriangleCount;
        // Runes keep an emoji whole where chars would split it. The variation selector U+FE0F
        // after the heart is skipped, having no shape of its own.
        foreach (string letter in text.EnumerateRunes().Where(rune => rune.Value != 0xFE0F).Select(rune => rune.ToString()))
            Assert.NotEqual(box, MeshOf(letter, style).TriangleCount);
        Assert.InRange(MeshOf(text, style).Bounds.Size.Y, 0.8f, 2.5f);
    }

    [Fact]
    public void Walls_too_low_to_be_seen_are_left_out()
    {
        var label = new TextStyle { Size = 0.0056f, Depth = 0.0006f, ZAnchor = ZAnchor.Back };
        Mesh mesh = MeshOf("Label", label);
        // The second sub-mesh holds the walls. Leaving them out must not move the front, which
        // still lies at the full depth.
        Assert.Empty(mesh.SubMeshes[1]);
        Assert.Equal(-0.0006f, mesh.Bounds.Min.Z, 1e-6);
        Assert.NotEmpty(MeshOf("Label", label with { Depth = 0.0075f }).SubMeshes[1]);
    }

    [Fact]
    public void The_anchor_lies_at_the_origin()
    {
        foreach (TextAnchor anchor in Enum.GetValues<TextAnchor>())
        {
            Bounds box = MeshOf("HH<br>H", new TextStyle { Size = 1, Depth = 0.5f, Anchor = anchor, ZAnchor = ZAnchor.Back }).Bounds;
            // Anchors run row by row from the top left, three to a row, and both divisions by 3
            // work on integers. Anchor 5 gives x = 2 / 2 = 1 and y = 1 - 1 / 2 = 0.5, the middle
            // of the right edge. That point of the box must lie at zero.
            float x = (int)anchor % 3 / 2f, y = 1 - (int)anchor / 3 / 2f;
            Assert.Equal(0, box.Min.X + x * box.Size.X, 1e-4);
            Assert.Equal(0, box.Min.Y + y * box.Size.Y, 1e-4);
            Assert.Equal(-0.5f, box.Min.Z, 1e-4);
        }
    }

    [Fact]
    public void Long_lines_break_between_words_and_long_words_within()
    {
        var style = new TextStyle { Size = 1, LineWidth = 8 };
        TextSize size = Generator.Measure("Some words that wrap", style);
        Assert.True(size.Width <= 8);
        Assert.Equal(3, size.Lines);
        // A word without spaces has to be split to keep to the width.
        Assert.True(Generator.Measure("Incomprehensibilities", style) is { Width: <= 8, Lines: > 1 });
    }

    [Theory]
    [InlineData("Some words that wrap", 1, true)]
    [InlineData("Some words that wrap", 2, true)]
    [InlineData("Some words that wrap", 3, false)]
    [InlineData("Some", 1, false)]
    [InlineData("So<br>me", 1, true)]
    [InlineData("Incomprehensibilities", 1, true)]
    public void What_goes_beyond_the_last_line_is_cut(string text, int lines, bool isCut)
    {
        var style = new TextStyle { Size = 1, LineWidth = 8, MostLines = lines };
        TextSize size = Generator.Measure(text, style);
        Assert.Equal(isCut, size.IsCut);
        Assert.InRange(size.Width, 2, 8);
        Assert.InRange(size.Lines, 1, lines);
        // The sign for the cut counts towards the width: the one line left of "So<br>me" must
        // measure like "So…". This holds for all rows alike, as it uses none of their values
        // except the shared width.
        Assert.Equal(Generator.Measure("So…", style).Width, Generator.Measure("So<br>me", style with { MostLines = 1 }).Width);
    }

    [Theory]
    [InlineData("Some words that wrap", 2, "words that wrap", 2)]
    [InlineData("One<br>two<br>six", 2, "two<br>six", 2)]
    [InlineData("One<br>two<br>", 2, "two<br>", 2)]
    [InlineData("One<br>two", 1, "two", 1)]
    public void What_is_being_typed_shows_its_end(string text, int lines, string end, int linesOfEnd)
    {
        var style = new TextStyle { Size = 1, LineWidth = 8, MostLines = lines, KeepsCaret = true, Justify = TextJustify.Left };
        // With KeepsCaret the beginning is dropped instead of the end. The text must measure as if
        // only its end had been typed, caret included. A final <br> counts as a line of its own,
        // so "two<br>" fills both lines.
        TextSize alone = Generator.Measure(end, style), size = Generator.Measure(text, style);
        Assert.Equal((linesOfEnd, linesOfEnd), (alone.Lines, size.Lines));
        Assert.Equal(alone.Width, size.Width, 1e-4f);
        Assert.Equal(alone.Caret.X, size.Caret.X, 1e-4f);
    }

    [Fact]
    public void Pairs_of_letters_move_together()
    {
        var style = new TextStyle { Size = 1 };
        // Both sides have two A and two V, so without kerning the widths would be about the same.
        float apart = Generator.Measure("AA", style).Width + Generator.Measure("VV", style).Width;
        Assert.True(Generator.Measure("AVAV", style).Width < apart - 0.2f);
    }

    [Fact]
    public void Another_text_reuses_the_mesh_and_leaves_nothing_of_the_old_one()
    {
        using var visit = World.Enter();
        var style = new TextStyle { Size = 1, Depth = 0.5f };
        SceneObject text = Generator.MakeText("Wide text", style);
        Mesh mesh = text.Get<MeshRenderer>()!.Mesh!;
        Vector3[] points = mesh.Vertices;
        Generator.UpdateText(text, "Narrow", style);
        // The array is the same object, so it may hold more points than the new text needs. The
        // bounds must come from the new letters alone.
        Assert.Same(points, mesh.Vertices);
        Assert.Equal(Generator.Measure("Narrow", style).Width, mesh.Bounds.Size.X, 1e-4);
        Generator.UpdateText(text, "", style);
        Assert.Equal(0, mesh.Bounds.Size.X);
    }

    [Theory]
    [InlineData(0.0001f)]
    [InlineData(0.5f)]
    public void A_text_that_is_deleted_letter_by_letter_can_be_drawn_throughout(float depth)
    {
        using var visit = World.Enter();
        var style = new TextStyle { Size = 1, Depth = depth };
        for (int length = 1; length < 60; length++)
        {
            // Three repeats make 66 characters, enough for the longest slice of 59.
            string letters = string.Concat(Enumerable.Repeat("Grandmother's birthday", 3))[..length];
            SceneObject text = Generator.MakeText(letters, style);
            for (int left = length; left >= 0; left--)
            {
                Generator.UpdateText(text, letters[..left], style);
                Mesh mesh = text.Get<MeshRenderer>()!.Mesh!;
                // The text shrinks in place, so an index left from a longer one could point past
                // the vertices, which can't be drawn.
                Assert.All(mesh.SubMeshes, indices => Assert.DoesNotContain(indices, index => index >= mesh.Vertices.Length));
            }
        }
    }

    private Mesh MeshOf(string text, TextStyle style)
    {
        using var visit = World.Enter();
        return Generator.MakeText(text, style).Get<MeshRenderer>()!.Mesh!;
    }

    /// <summary>
    /// Corners keep their order from the index list, since the order decides the sign of the sums
    /// below.
    /// </summary>
    private static IEnumerable<(Vector3 A, Vector3 B, Vector3 C)> Triangles(Mesh mesh) =>
        from indices in mesh.SubMeshes
        from corner in indices.Chunk(3)
        select (mesh.Vertices[corner[0]], mesh.Vertices[corner[1]], mesh.Vertices[corner[2]]);

    /// <summary>
    /// Half the Z of the cross product is the signed area seen along Z. The triangle (0,0), (1,0),
    /// (0,1) gives 0.5 for direction 1 and nothing for -1. Upright walls add nothing either way.
    /// </summary>
    private static double AreaFacing(Mesh mesh, int direction) =>
        Triangles(mesh).Sum(t => Math.Max(0, direction * Vector3.Cross(t.B - t.A, t.C - t.A).Z / 2));

    /// <summary>
    /// Adds the signed volumes of the tetrahedra between each triangle and the origin. For a closed
    /// body the parts outside cancel out, wherever it lies.
    /// </summary>
    private static double Volume(Mesh mesh) => Triangles(mesh).Sum(t => Vector3.Dot(t.A, Vector3.Cross(t.B, t.C)) / 6);
}
