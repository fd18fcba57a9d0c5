using Brelun.UI;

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
}
