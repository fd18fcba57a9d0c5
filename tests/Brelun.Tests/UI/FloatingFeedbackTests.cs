using Brelun.UI;
using Platform.Graphics;

namespace Brelun.Tests.UI;

public sealed class FloatingFeedbackTests : WidgetTest
{
    private static FloatingTextManager Manager => FloatingTextManager.Instance;

    [Fact]
    public void Texts_that_come_too_soon_are_dropped()
    {
        Manager.Display("one", Vector3.UnitZ);
        Seconds(0.3f);
        Manager.Display("two", Vector3.UnitZ);
        Seconds(0.3f);
        Manager.Display("three", Vector3.UnitZ);
        Assert.Equal(["one", "three"], World.FindAll<FloatingText>().Select(text => text.m_myText.GetTextString()));
    }

    [Theory]
    [InlineData(4, 0.05, 0.03)]
    [InlineData(0.25, 0.00625, 0.00375)]
    public void Far_texts_are_larger(float distance, float size, float depth)
    {
        Manager.Display("Hi", Vector3.UnitZ * distance);
        UIText3D text = World.Find<FloatingText>()!.m_myText;
        Assert.Equal(size, text.m_size, 1e-5f);
        Assert.Equal(depth, text.m_depth, 1e-5f);
    }

    [Fact]
    public void A_text_opens_rises_and_shrinks_away()
    {
        Manager.Display("Hi", Vector3.UnitZ);
        FloatingText text = World.Find<FloatingText>()!;
        Assert.Equal(0.05f, text.m_myText.Transform.LocalScale.X);
        Seconds(0.3f);
        Assert.InRange(text.m_myText.Transform.LocalScale.X, 1, 1.11f);
        Assert.True(text.Transform.Position.Y > 0);
        Seconds(1.6f);
        Assert.Equal(1, text.Transform.LocalScale.X);
        Seconds(1.1f);
        Assert.Empty(World.FindAll<FloatingText>());
    }

    [Fact]
    public void A_breadcrumb_flies_to_its_end_and_goes()
    {
        Manager.ShowBreadcrumb(Vector3.Zero, Vector3.UnitZ, 0.5f, 1);
        FloatingBreadcrumb crumb = World.Find<FloatingBreadcrumb>()!;
        Seconds(1);
        Assert.Equal(0.5f, crumb.Transform.Position.Z, 0.001f);
        Assert.True(crumb.SceneObject.GetBelow<ParticleSystem>()!.Count > 10);
        Seconds(1.2f);
        Assert.Empty(World.FindAll<FloatingBreadcrumb>());
    }
}
