using Brelun.Menus;
using Brelun.UI;

namespace Brelun.Tests.Menus;

public sealed class RoundWindowTests : RoomTest
{
    [Theory]
    [InlineData("click Build")]
    [InlineData("click Build\nwait 0.3\nclick Airplanes")]
    [InlineData("click Scene\nclick \"Save scene\"\nclick Save")]
    public void Round_menus_fit_their_window_which_grows_for_them(string way)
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
            Assert.True(menu.m_body.IsWide);
            var lowerRight = new Vector2(menu.m_body.m_wideSize.X - menu.m_body.m_size.X / 2, menu.m_body.m_size.Y / 2 - menu.m_body.m_wideSize.Y);
            Assert.True(middle.X + radius < lowerRight.X && middle.Y - radius > lowerRight.Y && middle.Y + radius < menu.m_body.m_size.Y / 2, $"{middle} {radius}");
        });
    }
}
