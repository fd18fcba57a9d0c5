using Brelun.UI;
using Platform.Graphics;
using Platform.Maths;
using Platform.Text;

namespace Brelun.Tests.UI;

public sealed class TextWidgetTests : WorldTest
{
    private readonly World.Visit m_visit;

    public TextWidgetTests()
    {
        m_visit = World.Enter();
        World.CreateObject("Text").Add<TextService>();
    }

    public override void Dispose()
    {
        m_visit.Dispose();
        base.Dispose();
    }

    [Fact]
    public void A_text_is_built_when_it_first_has_letters_and_again_only_when_they_change()
    {
        UIText3D text = Make("");
        Assert.Empty(text.SceneObject.Children);
        text.SetText("Hi");
        Mesh mesh = MeshOf(text);
        int version = mesh.Version;
        text.SetText("Hi");
        Assert.Equal(version, mesh.Version);
        text.SetText("Ho");
        Assert.NotEqual(version, mesh.Version);
        Assert.Same(mesh, MeshOf(text));
        text.SceneObject.DestroyNow();
        Assert.True(mesh.IsDestroyed);
    }

    [Theory]
    [InlineData(TextJustify.Left, 0f)]
    [InlineData(TextJustify.Center, -0.5f)]
    [InlineData(TextJustify.Right, -1f)]
    public void A_text_begins_where_its_alignment_says(TextJustify alignment, float leftEdge)
    {
        UIText3D text = Make("Wide text", t => t.m_alignment = alignment);
        Bounds box = MeshOf(text).Bounds;
        float left = text.SceneObject.Children[0].Transform.LocalPosition.X + box.Min.X;
        Assert.Equal(leftEdge * box.Size.X, left, 1e-4);
    }

    [Fact]
    public void Nonsense_in_a_template_is_repaired()
    {
        UIText3D text = Make("Hi", t => (t.m_size, t.m_depth, t.m_lineWidth) = (0, -1, -1));
        Assert.Equal((0.01f, 0.0075f, 0f), (text.m_size, text.m_depth, text.m_lineWidth));
        Log.Expect("Invalid size");
        Log.Expect("Invalid depth");
        Log.Expect("negative line width");
    }

    [Fact]
    public void A_copy_takes_text_and_shape_but_keeps_its_colours()
    {
        UIText3D original = Make("Hi", t => (t.m_size, t.m_frontColor) = (0.02f, Colour.Black));
        UIText3D copy = Make("Other");
        original.Clone(copy);
        Assert.Equal(("Hi", 0.02f, UiStyle.s_cream), (copy.m_text, copy.m_size, copy.m_frontColor));
        Assert.Equal(MeshOf(original).Bounds.Size.X, MeshOf(copy).Bounds.Size.X, 1e-5);
    }

    [Fact]
    public void A_copied_tree_has_letters_of_its_own()
    {
        UIText3D original = Make("Hi");
        UIText3D copy = World.Clone(original.SceneObject).Get<UIText3D>()!;
        copy.SetText("Something longer");
        Assert.Single(copy.SceneObject.Children);
        Assert.True(MeshOf(copy).Bounds.Size.X > 2 * MeshOf(original).Bounds.Size.X);
    }

    [Fact]
    public void Every_icon_is_in_the_font()
    {
        foreach (System.Reflection.FieldInfo icon in typeof(Icons).GetFields())
            Assert.True(Fonts.All[Fonts.Icons].Has(char.ConvertToUtf32((string)icon.GetRawConstantValue()!, 0)), icon.Name);
    }

    private UIText3D Make(string content, Action<UIText3D>? configure = null) => World.CreateObject("Label").Add<UIText3D>(text =>
    {
        text.m_text = content;
        configure?.Invoke(text);
    });

    private static Mesh MeshOf(UIText3D text) => text.SceneObject.Children[^1].Get<MeshRenderer>()!.Mesh!;
}
