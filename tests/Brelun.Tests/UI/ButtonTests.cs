using Brelun.UI;
using Platform;
using Platform.Audio;

namespace Brelun.Tests.UI;

public sealed class ButtonTests : WidgetTest
{
    [Fact]
    public void A_held_repeating_button_clicks_at_once_then_after_a_delay_then_steadily()
    {
        var button = Watch(Make<UIButton3DWithRepeat>(Vector3.Zero), "A");
        Pointer.Aim(Vector3.Zero);
        Frames();
        Pointer.Press();
        Frames();
        Assert.Equal("A+ Ad Ac", Events());
        Seconds(0.6f);
        Assert.Equal("", Events());
        Seconds(0.14f);
        Assert.Equal("Ac", Events());
        Seconds(0.34f);
        Assert.Equal("Ac", Events());

        button.SetInteractionEnabled(false);
        Seconds(1);
        Assert.Equal("A- Au", Events());
    }

    [Fact]
    public void A_click_is_heard_at_its_button_even_if_what_it_does_fails()
    {
        var button = Watch(Make<UIButton3D>(new Vector3(0.01f, 0, 0)), "A");
        button.AddOnClickListener(() => throw new InvalidOperationException("out of order"));
        button.AddOnClickListener(() => Note("next"));
        Log.Expect("out of order");
        Click(Vector3.Zero);
        Assert.Equal("A+ Ad Au Ac next", Events());
        AudioSource click = World.FindAll<AudioSource>().Single(source => source.Clip == UiSounds.s_click);
        Assert.True(click.IsPlaying);
        Assert.Equal(button.Transform.Position, click.Transform.Position);
    }

    [Theory]
    [InlineData("https://example.org/a?b", true)]
    [InlineData("http://example.org", true)]
    [InlineData("file:///etc/hosts", false)]
    [InlineData("/bin/true", false)]
    [InlineData("--help", false)]
    public void Only_web_pages_are_handed_to_the_browser(string address, bool isOpened)
    {
        var browser = new Browser();
        World.SetService<I_Browser>(browser);
        var button = Make<UIOpenExternalLinkButton>(Vector3.Zero, link =>
        {
            link.m_url = address;
            link.m_popupMenu = World.CreateObject("Popup", link.SceneObject);
        });
        if (!isOpened)
            Log.Expect("Not a web address");
        button.OnOpenPressed();
        Assert.Equal(isOpened ? [new Uri(address)] : [], browser.Opened);
    }

    [Fact]
    public void A_caption_for_highlight_shows_only_under_the_pointer()
    {
        Platform.Scene.SceneObject caption = null!;
        Make<UIButton3D>(Vector3.Zero, button =>
        {
            button.m_showTextOnHighlight = true;
            button.m_textContainer = caption = World.CreateObject("Caption", button.SceneObject);
        });
        Assert.False(caption.IsActive);
        Pointer.Aim(Vector3.Zero);
        Frames(2);
        Assert.True(caption.IsActive);
        Assert.Equal(-0.0025f, caption.Transform.LocalPosition.Z, 5);
        Pointer.Aim(Vector3.UnitY);
        Seconds(0.5f);
        Assert.False(caption.IsActive);
    }

    [Fact]
    public void A_caption_too_long_for_its_button_is_cut_and_shown_in_full_under_the_pointer()
    {
        const string name = "A holiday in the mountains with Aunt Eleanor";
        UIButton3D button = null!;
        World.Instantiate(Ui.Part<UIPage3D>("Page", (_, ui) => ui.Column(0.08f, () => button = ui.Button("Short", Icons.Save, () => { }))));
        button.SetButtonText(name);
        Frames();
        Assert.True(button.m_myText!.GetTextBoundsUnscaled().Size.X < 0.08f - UiStyle.k_captionAfterIcon);

        Pointer.Aim(button.m_myModel!.Transform.Position);
        Frames(2);
        Assert.Equal(name, Assert.Single(World.FindAll<UITag>()).GetTextString());
        Pointer.Aim(Vector3.UnitY);
        Seconds(0.5f);
        Assert.Empty(World.FindAll<UITag>());

        // As a button for the last step back does, which nobody could press again.
        Pointer.Aim(button.m_myModel!.Transform.Position);
        Frames(2);
        button.SetInteractionEnabled(false);
        Pointer.Aim(Vector3.UnitY);
        Seconds(0.5f);
        Assert.Empty(World.FindAll<UITag>());
    }

    [Fact]
    public void A_model_shows_the_look_of_its_state()
    {
        UI3DModel model = Make<UIButton3D>(Vector3.Zero).m_myModel!;
        Frames();
        Assert.Same(model.m_defaultMaterial, model.GetActiveMaterial());
        model.SetClickedState(true);
        model.SetHighlightedState(true);
        Assert.Same(model.m_clickedMaterial, model.GetActiveMaterial());
        model.SetAllowHighlightWhenPressed(true);
        model.SetHighlightedState(true);
        Assert.Same(model.m_highlightedMaterial, model.GetActiveMaterial());
        model.SetHighlightedState(false);
        Assert.Same(model.m_clickedMaterial, model.GetActiveMaterial());
        model.SetClickedState(false);
        Assert.Same(model.m_defaultMaterial, model.GetActiveMaterial());
    }

    [Fact]
    public void A_widget_looks_off_only_after_a_moment()
    {
        UIButton3D button = Make<UIButton3D>(Vector3.Zero);
        UI3DModel model = button.m_myModel!;
        var renderer = model.Get<Platform.Graphics.MeshRenderer>()!;
        Frames();
        button.SetInteractionEnabled(false);
        Seconds(0.1f);
        Assert.Same(model.m_defaultMaterial, renderer.Material);
        Seconds(0.1f);
        model.SetHighlightedState(true);
        Assert.Same(World.Service<UiAssets>().Off, renderer.Material);
        Assert.Same(model.m_highlightedMaterial, model.GetActiveMaterial());
        button.SetInteractionEnabled(true);
        Assert.Same(model.m_highlightedMaterial, renderer.Material);
    }

    private sealed class Browser : I_Browser
    {
        public List<Uri> Opened { get; } = [];

        public Task<bool> Open(Uri address)
        {
            Opened.Add(address);
            return Task.FromResult(true);
        }
    }
}
