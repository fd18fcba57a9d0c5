using Brelun.UI;
using Platform.Graphics;
using Platform.Physics;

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

    [Fact]
    public void An_answer_follows_another_text_at_once_but_not_itself()
    {
        Manager.Display("one");
        Manager.DisplayAnswer("two");
        Manager.DisplayAnswer("two");
        Assert.Equal(["one", "two"], World.FindAll<FloatingText>().Select(text => text.m_myText.GetTextString()));
    }

    [Theory]
    [InlineData(0.1f, true)]
    [InlineData(0.6f, false)]
    public void A_text_passes_before_what_would_hide_half_of_it(float aside, bool isInTheWay)
    {
        SceneObject picture = World.CreateObject("Picture");
        picture.Layer = Layers.StaticObj;
        Transform eye = GameUtils.Eye.Transform;
        picture.Transform.Position = eye.Position + eye.Forward * 0.7f + eye.Right * aside;
        picture.Add<BoxCollider>(box => box.Size = new Vector3(0.15f, 0.3f, 0.01f));
        Frames(2);
        Manager.Display("Somebody else holds it");
        float distance = Vector3.Distance(World.Find<FloatingText>()!.Transform.Position, eye.Position);
        Assert.Equal(isInTheWay, distance < 0.7f);
    }

    [Fact]
    public void Texts_stand_below_each_other()
    {
        foreach (string text in (string[])["one", "two", "three"])
        {
            Manager.Display(text, Vector3.UnitZ);
            Seconds(0.6f);
        }
        float[] heights = [.. World.FindAll<FloatingText>().Select(text => text.m_myText.Transform.Position.Y)];
        Assert.True(heights is [var one, var two, var three] && one - two > 0.015f && two - three > 0.015f, string.Join(' ', heights));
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
    public void A_text_makes_way_for_a_window_that_opens_after_it()
    {
        Manager.Display("Hi", Vector3.UnitZ);
        Transform letters = World.Find<FloatingText>()!.m_myText.Transform;
        Seconds(0.3f);
        Assert.Equal(0, letters.Position.X, 0.001f);
        World.Instantiate(WindowOf(0.3f)).Transform.Position = new Vector3(0, 0, 0.9f);
        Frames(2);
        Assert.InRange(letters.Position.X, 0.15f, 0.3f);
    }

    [Fact]
    public void Cards_of_a_corner_stay_apart_when_the_middle_one_goes()
    {
        Template card = WindowOf(0.05f);
        UIBeforeCamera[] cards = [.. Enumerable.Range(0, 3).Select(_ => UIBeforeCamera.Show(card, -Vector2.One))];
        Frames();
        float gap = GapBetween(cards[0], cards[1]);
        Assert.InRange(gap, 0.001f, 0.01f);
        Assert.Equal(gap, GapBetween(cards[1], cards[2]), 1e-5f);
        cards[1].SceneObject.Destroy();
        Frames();
        Assert.Equal(gap, GapBetween(cards[0], cards[2]), 1e-5f);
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

    /// <summary>In their own measure.</summary>
    private static float GapBetween(UIBeforeCamera left, UIBeforeCamera right) =>
        (right.Transform.LocalPosition.X - left.Transform.LocalPosition.X) / left.Transform.LocalScale.X - (left.Size.X + right.Size.X) / 2;

    private Template WindowOf(float width)
    {
        World.CreateObject("Themes").Add<WindowThemeManager>();
        return Ui.Window<UIWindow3D>("Window", theme: 0, (_, ui) => ui.Frame("Window", width));
    }
}
