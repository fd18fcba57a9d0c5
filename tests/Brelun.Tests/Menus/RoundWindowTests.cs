using Brelun.UI;
using Brelun.VoxelEditor;
using Platform.Maths;

namespace Brelun.Tests.Menus;

public sealed class RoundWindowTests : RoomTest
{
    [Theory]
    [InlineData("click Build", false)]
    [InlineData("click Build\nwait 0.3\nclick Airplanes", true)]
    [InlineData("click Build\nwait 0.3\nclick Airplanes\nwait 0.3\nclick Mode\nwait 0.3\nclick Build", true)]
    [InlineData("click Scene\nclick \"Save scene\"\nclick Save", true)]
    public void Round_menus_fit_their_window_which_grows_for_two_rings(string way, bool grows)
    {
        World world = Start();
        In(world, () => GameSettings.Instance.SetEnablePlayMode(false));
        Spawn(world, new Vector3(0.5f, 1, 1));
        Drive(world, way + "\nwait 0.3");
        In(world, () =>
        {
            MainMenuWindow menu = world.FindAll<MainMenuWindow>().Single();
            UIPage3D page = (UIPage3D)menu.m_pagesCentralWindow.GetCurrentActivePage()!;
            var disc = UIWindowBody.GroundOf(page.SceneObject)!;
            float radius = disc.Size.X / 2 * disc.Transform.LocalScale.X;
            Vector3 middle = menu.Transform.ToLocalPoint(disc.Transform.Position);
            Assert.Equal(grows, menu.m_body.IsWide);
            Vector3 ground = menu.m_body.m_ground.Transform.LocalPosition, size = menu.m_body.m_box.Size;
            var lowerRight = new Vector2(ground.X + size.X / 2, ground.Y - size.Y / 2);
            Assert.True(middle.X + radius < lowerRight.X && middle.Y - radius > lowerRight.Y && middle.Y + radius < menu.m_body.m_size.Y / 2, $"{middle} {radius}");
        });
    }

    [Theory]
    [InlineData("Airplanes")]
    [InlineData("Cars")]
    public void Names_and_pictures_lie_on_their_own_fields(string page)
    {
        World world = Start();
        In(world, () => GameSettings.Instance.SetEnablePlayMode(false));
        Drive(world, $"click Build\nwait 0.3\nclick {page}\nwait 0.5");
        In(world, () =>
        {
            ButtonBuildPremade[] buttons = [.. world.FindAll<ButtonBuildPremade>()];
            Assert.NotEmpty(buttons);
            foreach (ButtonBuildPremade button in buttons)
            {
                Bounds letters = button.m_myText!.GetTextBoundsUnscaled();
                Vector3 photo = new Vector3(button.m_photo.m_size, 0) / 2;
                float left = letters.Min.X, right = letters.Max.X;
                // A "p" may reach down to the joint.
                AssertOnField(button, button.m_myText.GetTextObject()!,
                    [letters.Max, letters.Max with { X = left }, letters.Center with { X = left }, letters.Center with { X = right }]);
                AssertOnField(button, button.m_photo.SceneObject, [photo with { X = 0 }, photo with { Y = 0 }, -photo with { X = 0 }, -photo with { Y = 0 }]);
            }
        });
    }

    private static void AssertOnField(ButtonBuildPremade button, SceneObject part, Vector3[] corners)
    {
        var field = (UIButton3DModelArc)button.m_myModel!;
        foreach (Vector3 corner in corners)
        {
            Vector3 place = field.Transform.ToLocalPoint(part.Transform.ToWorldPoint(corner));
            float radius = new Vector2(place.X, place.Y).Length(), angle = MathF.Atan2(place.Y, place.X) / MathF.Tau * field.segments;
            Assert.True(radius > field.innerRadius && radius < field.outerRadius && angle is > 0 and < 1, $"{button.SceneObject.Name} {part.Name}: {radius} {angle}");
        }
    }
}
