using Brelun.Manipulation;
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

    /// <param name="free">Millimetres around the letters.</param>
    [Theory]
    [InlineData("", 2.5f)]
    [InlineData("click Airplanes", 2)]
    [InlineData("click Cars", 2.5f)]
    public void Names_and_pictures_lie_on_their_own_fields_away_from_the_edges(string way, float free)
    {
        World world = Start();
        In(world, () => GameSettings.Instance.SetEnablePlayMode(false));
        Drive(world, $"click Build\nwait 0.3\n{way}\nwait 0.5");
        In(world, () => AssertOnFields(world, free));
    }

    [Theory]
    [InlineData("Edit Model", "Edit Physics", "Save", "Publish", "Remove", "Lock", "Placement")]
    [InlineData("Edit Physics", "Placement", "Edit Physics", "Placement", "Edit Physics", "Placement", "Edit Physics", "Placement")]
    public void Long_names_take_two_lines(params string[] names)
    {
        World world = Start();
        In(world, () =>
        {
            var menu = new OptionsMenuGenerator.MenuPage();
            foreach (string name in names)
                menu.childPages.Add(new() { title = name, iconPrefab = UIManager.Instance.m_deleteIconPrefab });
            OptionsMenuGenerator.Instance.GenerateOptionsMenuFromData(menu, "Menu", WindowThemeManager.Instance.GetWindowTheme(2));
        });
        Step(2);
        In(world, () => AssertOnFields(world, 2));
    }

    private static void AssertOnFields(World world, float free)
    {
        UIButton3D[] buttons = [.. world.FindAll<UIButton3D>().Where(button => button.m_myModel is UIButton3DModelArc { segments: > 1 })];
        Assert.NotEmpty(buttons);
        foreach (UIButton3D button in buttons)
        {
            Bounds letters = button.m_myText!.GetTextBoundsUnscaled();
            (Vector3 least, Vector3 most) = (letters.Min, letters.Max);
            // A "p" may reach farther down.
            AssertOnField(button, button.m_myText.GetTextObject()!, free,
                [most, most with { X = least.X }, letters.Center with { X = least.X }, letters.Center with { X = most.X }]);
            if (button is not ButtonBuildPremade premade)
                continue;
            Vector3 photo = new Vector3(premade.m_photo.m_size, 0) / 2;
            AssertOnField(button, premade.m_photo.SceneObject, 0, [photo with { X = 0 }, photo with { Y = 0 }, -photo with { X = 0 }, -photo with { Y = 0 }]);
        }
    }

    private static void AssertOnField(UIButton3D button, SceneObject part, float free, Vector3[] corners)
    {
        var field = (UIButton3DModelArc)button.m_myModel!;
        foreach (Vector3 corner in corners)
        {
            Vector3 place = button.Transform.ToLocalPoint(part.Transform.ToWorldPoint(corner));
            (float inner, float outer, float left, float right) = field.FindRoomAround(new Vector2(place.X, place.Y));
            float least = MathF.Min(MathF.Min(inner, outer), MathF.Min(left, right)) * 1000;
            Assert.True(least >= free, $"{button.SceneObject.Name}, {part.Name}: {least} mm");
        }
    }
}
