using Brelun.Manipulation;
using Brelun.UI;
using Brelun.VoxelEditor;
using Brelun.Xr;
using Platform.Graphics;

namespace Brelun.Tests.Menus;

public sealed class ReadableTests : RoomTest
{
    /// <summary>In narrow pictures two windows have no room beside each other if all letters are that large.</summary>
    /// <param name="points">Of the smallest capitals.</param>
    [Theory]
    [InlineData(1280, 720, 7.5f)]
    [InlineData(1024, 768, 7.1f)]
    [InlineData(1080, 1920, 7.4f)]
    public void Each_page_of_the_menu_is_whole_and_readable(int width, int height, float points)
    {
        World world = Start();
        using World.Visit visit = world.Enter();
        GameSettings.Instance.SetEnablePlayMode(false);
        Drive(world, "mouse 640 200\nwait 0.1");
        (GameCamera.main.Aspect, GameCamera.main.Height) = ((float)width / height, height);
        Run(0.1f);
        UIWindow3D menu = UIManager.Instance.GetMainMenu()!;
        var pages = menu.SceneObject.GetAllBelow<UIPage3D>(inactiveToo: true).Where(page => page.GetParentWindow() is MainMenuCentralWindow).ToList();
        Assert.True(pages.Count > 20);
        Assert.All(pages, page =>
        {
            page.GetParentWindow()!.ShowPage(page);
            Run(0.05f);
            AssertIsWhole(menu.SceneObject, UIWindowBody.GroundOf(menu.SceneObject)!.Size);
            AssertIsReadable(menu.SceneObject, points);
        });
        Drive(world, "keyboard F1\nwait 0.1");
        Assert.All(world.FindAll<UIBeforeCamera>(), card =>
        {
            AssertIsWhole(card.SceneObject, new Vector3(card.Size, 0));
            AssertIsReadable(card.SceneObject, points);
        });
    }

    [Fact]
    public void The_largest_window_is_whole_and_its_pages_come_to_the_hand_with_Alt()
    {
        World world = Start();
        using World.Visit visit = world.Enter();
        GameSettings.Instance.SetEnablePlayMode(false);
        (GameCamera.main.Aspect, GameCamera.main.Height) = (16f / 9, 720);
        Drive(world, """
            mouse 640 200
            wait 0.2
            mouseclick New
            wait 0.5
            mouseclick "Voxel model"
            wait 0.6
            mouseclick Create
            until 5 "Grab Model"
            wait 0.6
            """);
        SceneObject editor = world.Find<VoxelEditWindow>()!.SceneObject;
        AssertIsWhole(editor, UIWindowBody.GroundOf(editor)!.Size);
        Drive(world, """
            mouse 900 340
            wait 0.4
            """);
        PlayerAvatarHandUI hand = PlayerManager.Instance.m_localPlayer!.GetBodyPart(BPNode.RightHand)!.GetHandUI()!;
        Assert.True(hand.IsHidden);
        Drive(world, """
            keyboard LeftAlt down
            until 2 "Stamp mode"
            """);
        Assert.False(hand.IsHidden);
    }

    private static void AssertIsWhole(SceneObject window, Vector3 size)
    {
        Transform body = UIWindowBody.GroundOf(window)?.Transform ?? window.Transform;
        for (int i = 0; i < 4; i++)
        {
            Vector3 corner = GameCamera.main.ToViewport(body.ToWorldPoint(new Vector3(((i & 1) - 0.5f) * size.X, ((i >> 1) - 0.5f) * size.Y, 0)));
            Assert.True(corner is { X: > 0 and < 1, Y: > 0 and < 1 }, $"{window.Name}: a corner at {corner}");
        }
    }

    private static void AssertIsReadable(SceneObject window, float points)
    {
        Camera eye = GameCamera.main;
        foreach (UIText3D text in window.GetAllBelow<UIText3D>())
        {
            bool isIcon = text.m_text.Length == 0 || char.IsSurrogate(text.m_text[0]);
            Vector3 foot = text.Transform.Position, head = foot + text.Transform.Up * (text.m_size * text.Transform.WorldScale.Y);
            float capital = MathF.Abs(eye.ToViewport(head).Y - eye.ToViewport(foot).Y) * eye.Height;
            Assert.True(isIcon || capital >= points, $"{capital}: {text.m_text}");
        }
    }
}
