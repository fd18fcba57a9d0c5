/*
 * Checks where the arrow keys take the pointer among buttons and things, using scripts of key and
 * mouse commands run by Drive. Each test starts a world as on a first start, gets past the opening
 * question and then plays its own script. Most of the results are read through WayTo, which
 * measures how far the pointer is from the button with a given caption; under 0.02 of the
 * picture's height counts as being on it. Press builds on the same measure to walk to a button
 * arrow by arrow and push Enter.
 */
using Brelun.Manipulation;
using Brelun.UI;
using Brelun.Xr;

namespace Brelun.Tests.Controls;

public sealed class KeyPointerTests : RoomTest
{
    private World m_world = null!;

    [Fact]
    public void Keys_alone_lead_from_the_first_question_to_a_saved_scene()
    {
        m_world = Start(isFirstStart: true);
        Drive(m_world, "keyboard F5\nuntil 5 No\nwait 0.6\nkeyboard Escape\nuntil 5 Home\nspawn Horse 0 0.95 1\nwait 1");
        // The order is the path through the menus: each caption must be showing by the time its
        // turn comes.
        foreach (string button in (string[])["Mode", "Create", "Scene", "Save scene", "Save", "03 Empty"])
            Press(button);
        Drive(m_world, "until 5 Saved");
    }

    [Fact]
    public void Arrows_lead_to_what_is_seen_beside()
    {
        m_world = Start(isFirstStart: true);
        Drive(m_world, "keyboard F5\nuntil 5 No\nwait 0.6\nmouse No\nwait 0.2\nkeyboard Left\nwait 0.2");
        Assert.True(In(m_world, () => WayTo("Yes")).Length() < 0.02f);
    }

    /// <summary>The menu is turned: in the picture its rows slant, and the tabs above reach farther to the right.</summary>
    [Theory]
    [InlineData("Inventory", Icons.Help)]
    [InlineData("Discover", "Drive the car")]
    [InlineData("Mode", "Drive the car")]
    public void The_right_arrow_leads_from_the_menu_s_list_into_its_page(string from, string to)
    {
        m_world = Start(isFirstStart: true);
        Drive(m_world, $"keyboard F5\nuntil 5 No\nwait 0.6\nkeyboard Escape\nuntil 5 Home\nwait 0.6\nmouse {from}\nwait 0.2\nkeyboard Right\nwait 0.2");
        Assert.True(In(m_world, () => WayTo(to)).Length() < 0.02f);
    }

    [Theory]
    [InlineData("New", "New", "Right", "Voxel model")]
    [InlineData("Multiplayer", "Go Online", "Up", "Settings")]
    public void An_arrow_leads_to_what_is_beside_and_not_to_what_is_aside(string page, string from, string arrow, string to)
    {
        m_world = Start(isFirstStart: true);
        Drive(m_world, "keyboard F5\nuntil 5 No\nwait 0.6\nkeyboard Escape\nuntil 5 Home\nwait 0.6");
        In(m_world, () => GameSettings.Instance.SetEnablePlayMode(false));
        Drive(m_world, $"wait 0.2\nmouseclick {page}\nwait 0.6\nmouse \"{from}\"\nwait 0.2\nkeyboard {arrow}\nwait 0.2");
        Assert.True(In(m_world, () => WayTo(to)).Length() < 0.02f);
    }

    [Fact]
    public void From_an_empty_corner_every_arrow_leads_to_something_and_the_first_to_the_answer_of_a_question()
    {
        m_world = Start(isFirstStart: true);
        Drive(m_world, "keyboard F5\nuntil 5 No\nwait 0.6\nmouse 1270 10\nwait 0.2\nkeyboard Up\nwait 0.2");
        Assert.True(In(m_world, () => WayTo("Yes")).Length() < 0.02f);
        // The same arrow from the same corner now has to lead to the other answer, so what came
        // before counts.
        Drive(m_world, "mouse 1270 10\nwait 0.2\nkeyboard Up\nwait 0.2");
        Assert.True(In(m_world, () => WayTo("No")).Length() < 0.02f);
    }

    [Fact]
    public void Who_calls_the_main_menu_by_its_key_is_in_it()
    {
        m_world = Start(isFirstStart: true);
        // The first Tab puts the menu away and the second calls it back, after Down has moved the
        // pointer in the scene.
        Drive(m_world, "keyboard F5\nuntil 5 No\nwait 0.6\nkeyboard Escape\nuntil 5 Home\nwait 0.6\nkeyboard Tab\nwait 0.6\n"
            + "spawn Horse 0 0.95 1\nwait 1\nkeyboard Down\nwait 0.2\nkeyboard Tab\nwait 0.8");
        Assert.True(In(m_world, () => WayTo("Drive the car")).Length() < 0.02f);
    }

    [Fact]
    public void What_was_drawn_near_and_put_down_can_be_taken_again_at_once()
    {
        m_world = Start(isFirstStart: true);
        Drive(m_world, "keyboard F5\nuntil 5 No\nwait 0.6\nkeyboard Escape\nuntil 5 Home\nkeyboard Tab\nwait 0.6\nclear\nspawn Horse 0 0.95 1.3\nwait 1\n"
            + "keyboard Down\nwait 0.2\nkeyboard Enter down\nwait 0.5\nkeyboard Down 2\nwait 0.2\nkeyboard Enter up\nwait 2");
        Vector3 place = m_world.FindAll<Interactible>().First(static thing => thing.SceneObject.Name.StartsWith("Horse")).Transform.Position;
        // It started at Z 1.3, so this proves that holding Enter and Down did pull it nearer.
        Assert.InRange(place.Z, 0.6f, 1.1f);
        // The pointer hasn't been moved since Enter was let go; it must already aim at the thing.
        Assert.True(In(m_world, () => Aim.Find(m_world, m_world.Desk.Position).IsOnThing));
    }

    /// <summary>As a person does: always by the arrow that points there.</summary>
    private void Press(string button)
    {
        const int mostSteps = 15;
        Drive(m_world, $"until 3 \"{button}\"\nwait 0.6");
        // The distance is checked before each arrow, so the button has to be reached within 14 of
        // them.
        for (int step = 0; step < mostSteps; step++)
        {
            Vector2 way = In(m_world, () => WayTo(button));
            if (way.Length() < 0.02f)
            {
                Drive(m_world, "keyboard Enter\nwait 0.3");
                return;
            }
            // Takes the longer axis: a way of (0.3, -0.1) gives Right, (-0.1, -0.3) gives Down.
            string arrow = MathF.Abs(way.X) > MathF.Abs(way.Y) ? way.X > 0 ? "Right" : "Left" : way.Y > 0 ? "Up" : "Down";
            Drive(m_world, $"keyboard {arrow}\nframes 3");
        }
        Assert.Fail($"no way to {button}");
    }

    private Vector2 WayTo(string button)
    {
        // Captions may be broken over lines, hence the replaced break. The first active match
        // wins, and First throws if there is none.
        UIText3D text = m_world.FindAll<UIText3D>().First(text => text.SceneObject.IsActiveInHierarchy && $"{text.GetTextString()}".Replace("<br>", " ") == button);
        Vector3 seen = GameCamera.main.ToViewport(text.SceneObject.GetAbove<UIElement3D>()!.SceneObject.GetBelow<UI3DModel>()!.GetCenterWorldPosition());
        // X is scaled by the aspect so that both axes count in picture heights; positive Y is up.
        return (new Vector2(seen.X, seen.Y) - m_world.Desk.Position) * new Vector2(GameCamera.main.Aspect, 1);
    }
}
