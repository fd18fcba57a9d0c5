/*
 * Plays a user who drags new pictures and models out of the main menu, and checks where they come
 * to stand on a table. Each test starts two worlds, works the first by scripts of mouse and
 * keyboard steps through Drive, and measures inside that world through In. Screen places go back
 * and forth between fractions of the view, counted upwards, and pixels of a 1280 by 720 window,
 * counted downwards.
 */
using Brelun.UI;
using Brelun.Xr;
using Platform.Graphics;
using Platform.Input;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.Placing;

/// <summary>What comes out of the menu onto a table on which others stand.</summary>
public sealed class NewAmongOthersTests : ArrivingTest
{
    /// <summary>It stood there before, and is out of the way only while something is carried.</summary>
    [Theory]
    [InlineData("Pictures", "Image", -0.2f)]
    [InlineData("Pictures", "Image", -0.4f)]
    [InlineData("3D models", "Model", -0.4f)]
    public void The_menu_comes_back_to_where_it_does_not_hide_it(string tab, string card, float height)
    {
        (World me, _) = StartTogether();
        Drive(me, $"clear\nwait 1\n{Find(tab, card)}");
        Vector2 place = In(me, () =>
        {
            MainMenuManager.Instance.BringWindowAlong();
            (Rect menu, Rect picture) = (WindowsInView.AreaOf(UIManager.Instance.MainMenu!), WindowsInView.Picture);
            // A fraction of the view; -0.4 menu heights below the middle is still on the menu,
            // whose lower edge is at -0.5.
            return (menu.Middle + new Vector2(0, height * menu.Height) - new Vector2(picture.X, picture.Y)) / picture.Size;
        });
        // Turns the fraction into mouse pixels with y flipped: (0.5, 0.25) becomes 640 540.
        Drive(me, FormattableString.Invariant($"wait 0.5\nmouse \"{CardOf(card)}\"\nwait 0.4\ndrag {place.X * 1280} {720 - place.Y * 720} 0.6\nwait 3"));
        In(me, () =>
        {
            Rect seen = WindowsInView.AreaSeenFrom(GameUtils.EyePose, ThingsOf(me).Single().SceneObject.ColliderWorldBounds()!.Value);
            Rect menu = WindowsInView.AreaOf(UIManager.Instance.MainMenu!);
            Assert.True(menu.SharedWith(seen) < 0.15f * seen.Surface, $"{menu} hides {seen}");
            Assert.True(menu.SharedWith(WindowsInView.Picture) > 0.95f * menu.Surface, $"{menu} is cut off");
        });
    }

    /// <summary>A picture that stands is no wall, beside which there is room for another one.</summary>
    [Fact]
    public void Led_onto_a_picture_that_stands_another_one_stands_right_before_that()
    {
        (World me, _) = StartTogether();
        Drive(me, "clear\nwait 1\n" + Find("Pictures", "Image"));
        // The second drag ends at y 530 instead of 560, so 30 pixels higher.
        for (int i = 0; i < 2; i++)
            Drive(me, $"mouse \"{CardOf("Image")}\"\nwait 0.4\ndrag 900 {560 - 30 * i} 0.6\nwait 2");
        Bounds[] boxes = In(me, () => Array.ConvertAll(ThingsOf(me), static picture => picture.SceneObject.ColliderWorldBounds()!.Value));
        Assert.All(boxes, static box => Assert.Equal(HomeRoom.TableTop.Y, box.Min.Y, 0.006f));
        // Index 0 is taken as the first picture, so ThingsOf must list them in the order they
        // came.
        Assert.True(boxes[1].Center.Z < boxes[0].Center.Z);
        Assert.InRange(Vector3.Distance(boxes[0].Center, boxes[1].Center), 0, 0.15f);
    }

    /// <summary>It gets its size only where it stands.</summary>
    [Fact]
    public void Keys_for_the_size_leave_a_new_picture_where_it_is()
    {
        (World me, _) = StartTogether();
        Drive(me, $"clear\nwait 1\n{Find("Pictures", "Image")}mouse \"{CardOf("Image")}\"\nwait 0.4");
        // Sent by hand, because the button has to stay down through the whole next script, in
        // which the key is pressed; the matching ButtonUp follows after it.
        In(me, () => me.Desk.Send(new DeskEvent(DeskEventKind.ButtonDown) { Key = Key.MouseLeft, Position = me.Desk.Position }));
        Drive(me, "wait 0.2\nmouse 700 100 0.6\nwait 0.6\nkeyboard RightBracket 0.8\nwait 0.3");
        In(me, () => me.Desk.Send(new DeskEvent(DeskEventKind.ButtonUp) { Key = Key.MouseLeft, Position = me.Desk.Position }));
        Run(3);
        Vector3 seen = In(me, () => GameCamera.main.ToViewport(ThingsOf(me).Single().Transform.Position));
        Assert.InRange(Vector2.Distance(new Vector2(seen.X * 1280, 720 - seen.Y * 720), new Vector2(700, 100)), 0, 20);
    }
}
