using Brelun.UI;

namespace Brelun.Tests.UI;

public sealed class SliderTests : WidgetTest
{
    private const float k_length = 0.1f;

    [Fact]
    public void Hovering_previews_and_pressing_sets()
    {
        UISlider3D slider = MakeSlider(0, 10, 0.5f);
        slider.m_onValueChanged.Add(() => Note("changed"));
        Frames();
        Pointer.Aim(new Vector3(0.37f * k_length, 0, 0));
        Frames(4);
        Assert.Equal("3.5", slider.m_myText!.GetTextString());
        Assert.Equal(0, slider.GetValue());
        Assert.True(slider.m_previewHandle.IsActive);
        Assert.True(slider.m_plusButton!.GetActive());
        Assert.Equal("", Events());

        Pointer.Press();
        Frames(2);
        Assert.Equal(3.5f, slider.GetValue());
        Assert.Equal(0.35f * k_length, slider.m_handle.Transform.LocalPosition.X, 5);
        Assert.False(slider.m_previewHandle.IsActive);
        Assert.Equal("changed", Events());

        int texts = World.FindAll<FloatingText>().Count;
        Pointer.Release();
        Frames();
        Assert.Equal("changed", Events());
        Assert.Equal(texts + 1, World.FindAll<FloatingText>().Count);

        slider.IncreaseValue();
        Assert.Equal(4, slider.GetValue());
        slider.SetValue(10);
        Events();
        slider.IncreaseValue();
        Assert.Equal(10, slider.GetValue());
        Assert.Equal("", Events());
    }

    [Fact]
    public void No_number_rises_over_the_buttons_for_single_steps()
    {
        MakeSlider(0, 10, 1);
        Frames();
        Pointer.Aim(new Vector3(k_length, 0, 0));
        Frames(4);
        Pointer.Press();
        Frames(2);
        Pointer.Release();
        Frames();
        Assert.Empty(World.FindAll<FloatingText>());
    }

    [Fact]
    public void A_pressed_handle_follows_a_pointer_that_jumps_away()
    {
        UISlider3D slider = MakeSlider(0, 10, 0);
        var neighbour = Watch(Make<UIButton3D>(new Vector3(0.8f * k_length, 0.03f, 0)), "N");
        Pointer.Aim(new Vector3(0.2f * k_length, 0, 0));
        Frames(4);
        Pointer.Press();
        Frames();
        foreach ((Vector3 target, float value) in (ReadOnlySpan<(Vector3, float)>)
            [(neighbour.Transform.Position, 8), (new Vector3(0.3f * k_length, 0.4f, 0), 3), (new Vector3(3, 0, 0), 10), (new Vector3(0, 0, -3), 10)])
        {
            Pointer.Aim(target);
            Seconds(0.6f);
            Assert.Equal(value, slider.GetValue(), 0.1f);
        }
        Pointer.Release();
        Frames();
        Pointer.Aim(neighbour.Transform.Position);
        Seconds(0.6f);
        Assert.Equal(10, slider.GetValue());
        Assert.Equal("N+", Events());
    }

    [Fact]
    public void A_quick_way_out_and_back_is_no_change_of_focus()
    {
        UISlider3D slider = Watch(MakeSlider(0, 10, 1), "S");
        var pointer = new BodyPartPointerEventData(BPNode.RightHand);
        slider.OnPointerEnter(pointer);
        Frames(3);
        slider.OnPointerExit(pointer);
        Frames();
        slider.OnPointerEnter(pointer);
        Frames(3);
        Assert.Equal("S+", Events());
        slider.OnPointerExit(pointer);
        slider.m_plusButton!.OnPointerEnter(pointer);
        Frames(3);
        Assert.Equal("S-", Events());
        Assert.True(slider.m_plusButton.GetActive());
        slider.m_plusButton.OnPointerExit(pointer);
        Frames(3);
        Assert.False(slider.m_plusButton.GetActive());
    }

    [Theory]
    [InlineData(0, 10, 3.5, 10, "10.0")]
    [InlineData(0, 100, 15, 100, "100")]
    [InlineData(0, 359, 2, 359, "359")]
    [InlineData(0, 1, 0, 0.129, "0.13")]
    [InlineData(0, 10, 0.5, 3.7, "3.5")]
    [InlineData(-5, 5, 0.25, -1.3, "-1.25")]
    [InlineData(0, 10, 1, 99, "10")]
    public void Values_are_stepped_within_their_limits(float min, float max, float step, float set, string shown)
    {
        UISlider3D slider = MakeSlider(min, max, step);
        slider.SetValue(set);
        Assert.Equal(shown, slider.m_myText!.GetTextString());
        Assert.Equal(Number(shown), slider.GetValue(), 0.006f);
    }

    [Fact]
    public void Every_hundredth_reads_as_its_percentage()
    {
        UISlider3D slider = MakeSlider(0, 1, 0.01f, s => s.m_displayAsPercentage = true);
        for (int percent = 0; percent <= 100; percent++)
        {
            slider.SetValue(percent / 100f);
            Assert.Equal($"{percent}%", slider.m_myText!.GetTextString());
        }
    }

    [Theory]
    [InlineData(UIArcSlider.ArcSliderOrientation.UP, 100, 9)]
    [InlineData(UIArcSlider.ArcSliderOrientation.UP, 50, 4)]
    [InlineData(UIArcSlider.ArcSliderOrientation.DOWN, 0, 0)]
    public void An_arc_goes_from_left_to_right(UIArcSlider.ArcSliderOrientation orientation, float value, int index)
    {
        var slider = World.CreateObject("Arc").Add<UIArcSlider>(s =>
        {
            s.m_orientation = orientation;
            s.m_arcTogglePrefab = new Template("Toggle", scope =>
            {
                var arc = scope.Child("Arc").Add<UIButton3DModelArc>();
                scope.Add<UIToggle3D>(toggle => toggle.m_myModel = arc);
            });
        });
        slider.m_onValueChanged.Add(() => Note("changed"));
        slider.SetValue(value);
        Assert.Equal("changed", Events());
        Assert.Equal(index, slider.GetActiveToggleIndex());
        Assert.Equal(index / 9f * 100, slider.GetValue(), 0.01f);
        float[] places = [.. slider.SceneObject.GetAllBelow<UIToggle3D>().OrderBy(slider.GetToggleIndex).Select(toggle => toggle.m_myModel!.GetCenterWorldPosition().X)];
        Assert.Equal(places.Order(), places);
    }

    private UISlider3D MakeSlider(float min, float max, float step, Action<UISlider3D>? configure = null) =>
        World.Instantiate(new Template("Slider", scope =>
        {
            UI3DModel model = AddModel(scope, new Vector2(k_length, 0.01f), new Vector2(k_length / 2, 0));
            var text = scope.Child("Text").Add<UIText3D>();
            scope.Add<UISlider3D>(slider =>
            {
                slider.m_myModel = model;
                slider.m_handle = scope.Child("Handle");
                slider.m_previewHandle = scope.Child("Preview");
                slider.m_textContainer = text.SceneObject;
                slider.m_myText = text;
                slider.m_plusButton = Make<UIButton3D>(new Vector3(k_length, -1, 0), parent: scope.Root);
                slider.m_minusButton = Make<UIButton3D>(new Vector3(0.8f * k_length, -1, 0), parent: scope.Root);
                (slider.m_minXValue, slider.m_maxXValue, slider.m_defaultXValue, slider.m_valueStep) = (min, max, min, step);
                configure?.Invoke(slider);
            });
        })).Get<UISlider3D>()!;
}
