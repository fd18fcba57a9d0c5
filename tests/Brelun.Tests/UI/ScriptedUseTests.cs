using Brelun.UI;
using Brelun.Xr;

namespace Brelun.Tests.UI;

/// <summary>Widgets used by a script through the simulated hand, in a whole program.</summary>
public sealed class ScriptedUseTests : RoomTest
{
    private static readonly Template s_window = Ui.Window<UIWindow3D>("Guest book", 0, (_, ui) =>
    {
        ui.Frame("Guest book", 0.24f);
        ui.TextField("Your name", () => { });
        ui.Toggle("Stay", () => { });
        ui.Choice(() => { }, "Low", "High");
        ui.Slider("Size", 0, 10, 1, () => { });
    });

    [Fact]
    public void A_person_can_fill_in_a_form()
    {
        World world = Start();
        SceneObject window = In(world, () =>
        {
            SceneObject made = world.Instantiate(s_window);
            Transform eye = GameCamera.main.Transform;
            made.Transform.SetPose(eye.Position + eye.Forward * 0.5f, eye.Rotation);
            return made;
        });

        string answers = Drive(world, """
            click "Your name"
            type "Ada"
            key Enter
            click Stay
            click High
            click Size
            wait 1
            texts
            """);

        Assert.Equal("Ada", window.GetBelow<UIInputTextField>()!.GetTextString());
        Assert.True(window.GetBelow<UIToggle3D>()!.IsToggled());
        Assert.Equal(1, In(world, () => window.GetBelow<UIToggleGroup>()!.GetActiveToggleIndex()));
        Assert.Equal(5, In(world, () => window.GetBelow<UISlider3D>()!.GetValue()));
        Assert.Contains("Guest book", answers);
    }
}
