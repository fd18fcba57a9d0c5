using Brelun.UI;
using Platform.Graphics;
using Platform.Maths;

namespace Brelun.Tests.UI;

public sealed class ColourPickerTests : WidgetTest
{
    private const float k_radius = 0.02f;

    [Theory]
    [InlineData(0, 0, false, 1, 1, 1)]
    [InlineData(0.5, 0, false, 0, 1, 1)]
    [InlineData(-0.5, 0, false, 1, 0, 0)]
    [InlineData(1, 0, false, 0, 0, 0)]
    [InlineData(0, 3, false, 0, 0, 0)]
    [InlineData(0.75, 0, false, 0, 0.5, 0.5)]
    [InlineData(0.5, 0, true, 0.6667, 0.6667, 0.6667)]
    public void The_disc_has_its_colours_in_place(float x, float y, bool isGrey, float r, float g, float b)
    {
        Colour colour = ColorDisc.At(new Vector2(x, y) * k_radius, k_radius, isGrey);
        Assert.Equal(r, colour.R, 0.001f);
        Assert.Equal(g, colour.G, 0.001f);
        Assert.Equal(b, colour.B, 0.001f);
    }

    [Theory]
    [InlineData("#D9564A", "Red")]
    [InlineData("#E88B3A", "Orange")]
    [InlineData("#835A3C", "Brown")]
    [InlineData("#6BA84F", "Green")]
    [InlineData("#E08CA2", "Pink")]
    [InlineData("#6FAFDB", "Light blue")]
    [InlineData("#3A3542", "Dark grey")]
    [InlineData("#FFFFFF", "White")]
    [InlineData("#000000", "Black")]
    public void A_colour_has_a_name(string colour, string name) => Assert.Equal(name, ColourNames.Of(Colour.Hex(colour)));

    [Fact]
    public void The_drawn_disc_shows_what_is_picked()
    {
        Texture picture = World.Service<UiAssets>().Colours.Texture!;
        for (int x = 4; x < picture.Width; x += 24)
            for (int y = 4; y < picture.Height; y += 24)
            {
                var point = new Vector2((x + 0.5f) / picture.Width - 0.5f, 0.5f - (y + 0.5f) / picture.Height) * 2 * k_radius;
                Colour picked = ColorDisc.At(point, k_radius);
                int pixel = (y * picture.Width + x) * 4;
                Assert.Equal(picked.R * 255, picture.Pixels[pixel], 1f);
                Assert.Equal(picked.G * 255, picture.Pixels[pixel + 1], 1f);
                Assert.Equal(picked.B * 255, picture.Pixels[pixel + 2], 1f);
            }
    }

    [Fact]
    public void Picking_tells_colours_only_while_pressed()
    {
        Material looks = new(Shading.Unlit, Colour.White);
        UIButton3DColorPicker picker = Make<UIButton3DColorPicker>(Vector3.Zero, p =>
        {
            var swatch = World.CreateObject("Swatch", p.SceneObject);
            var renderer = swatch.Add<MeshRenderer>(r => r.Material = looks);
            p.m_colorContainer = swatch.Add<UIColorContainer>(c => c.m_colorIconRenderer = renderer);
            p.m_insideModelRenderer = p.m_outsideModelRenderer = renderer;
            p.m_colorMaterialInside = p.m_colorMaterialOutside = p.m_grayscaleMaterialInside = p.m_grayscaleMaterialOutside = looks;
        });
        picker.OnColorPickedEvents.Add(() => Note("picked"));
        Pointer.Aim(new Vector3(k_radius / 2, 0, 0));
        Frames(3);
        Assert.Equal("", Events());
        Assert.True(picker.m_colorContainer.SceneObject.IsActive);
        Assert.Equal(1, picker.GetPickedColor().G, 0.01f);
        Assert.Equal(0, picker.GetPickedColor().R, 0.01f);

        Pointer.Press();
        Frames(2);
        Assert.Equal("picked", Events());
        Assert.Equal(Colour.White, looks.Colour);
    }
}
