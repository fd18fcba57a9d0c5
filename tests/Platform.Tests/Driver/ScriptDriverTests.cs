/*
 * Runs short scripts against a test world and checks the answers, the input and the passing of
 * time. Run takes turns between the driver and the world, one Advance and then one Step, until the
 * script is done, and collects the written lines in m_answers. Tests that care about single frames
 * listen to World.Flushing, which shows them the input as the game sees it.
 */
using System.Numerics;
using Platform.Driver;
using Platform.Graphics;
using Platform.Input;

namespace Platform.Tests.Driver;

public sealed class ScriptDriverTests : WorldTest
{
    private readonly List<string> m_answers = [];

    private bool Run(params string[] lines)
    {
        var output = new StringWriter();
        var driver = new ScriptDriver(World, new ScriptSource(lines), output, new DriverCommands());
        // The limit turns a script that never ends into a failed test. No Step follows the Advance
        // that finishes it, so the clock counts only frames the script needed.
        for (int i = 0; i < 1000 && !driver.IsDone; i++)
        {
            driver.Advance();
            if (!driver.IsDone)
                Step();
        }
        Assert.True(driver.IsDone);
        m_answers.AddRange(output.ToString().Split('\n', StringSplitOptions.RemoveEmptyEntries));
        return !driver.HasFailed;
    }

    [Fact]
    public void A_line_that_fails_says_why_and_the_next_one_runs()
    {
        Assert.False(Run("aim right /nowhere", "  # a remark", "say \"go \\\"on\\\"\"", "fly"));
        // The remark gives no answer, and the failed first line doesn't keep the later ones from
        // running.
        Assert.Equal(["error no target /nowhere", "ok go \"on\"", "error no command fly; try help"], m_answers);
    }

    [Fact]
    public void Waiting_lets_game_time_pass()
    {
        Assert.True(Run("wait 0.5", "frames 3"));
        // Half a second takes 36 frames, at 72 a second, and three more make 39.
        Assert.Equal(39, World.Clock.Frame);
    }

    [Fact]
    public void A_press_reaches_button_and_trigger_in_the_same_frame()
    {
        int button = NamedInputs.FindButton("MO_CO_SELECT_RIGHT"), trigger = NamedInputs.FindAxis("CONTROLLER_RIGHT_TRIGGER");
        var seen = new List<string>();
        World.Flushing.Add(() =>
        {
            if (World.Input.WentDown(button))
                seen.Add($"down {World.Input.Axis(trigger)}");
            if (World.Input.WentUp(button))
                seen.Add($"up {World.Input.Axis(trigger)}");
        });
        Assert.True(Run("press right select", "press right select 0.2"));
        // The trigger is read in the very frame in which the button changes; if it came a frame
        // late, this would say "down 0".
        Assert.Equal(["down 1", "up 0", "down 1", "up 0"], seen);
    }

    [Fact]
    public void Aiming_turns_the_hand_to_the_middle_of_the_target()
    {
        SceneObject box = World.CreateObject("Box");
        box.Transform.Position = new Vector3(1, 1, 3);
        // The mesh reaches from 0 to 2 in height, so its middle is at (1, 2, 3) in the world. Seen
        // from the hand at (0, 1, 0) that is the direction (1, 1, 3).
        box.Add<MeshRenderer>(r => r.Mesh = new Mesh { Vertices = [new(0, 0, 0), new(0, 2, 0)] });
        Assert.True(Run("hand right 0 1 0", "aim right /Box"));
        Assert.True(Vector3.Distance(World.Xr.Rig.Right.Pose.Forward, Vector3.Normalize(new Vector3(1, 1, 3))) < 1e-5f);
    }

    [Fact]
    public void A_thumb_lands_in_the_middle_and_slides_out()
    {
        var touches = new List<float>();
        // -1 stands for no thumb on the pad, which a thumb resting at 0 must not be mistaken for.
        World.Flushing.Add(() => touches.Add(World.Xr.Rig.Right.Thumb?.Y ?? -1));
        Assert.True(Run("thumb right 0 1", "thumb right off"));
        Assert.Equal(0, touches[0]);
        Assert.Contains(1f, touches);
        Assert.Equal(-1, touches[^1]);
    }

    [Fact]
    public void Members_are_read_and_called_by_name()
    {
        SceneObject o = World.CreateObject("A");
        World.CreateObject("B", o).Add<Camera>();
        Assert.True(Run("call /A SceneObject.SetActive false", "get /A SceneObject.IsActive", "get /A/B Camera.FieldOfView",
            "call /A Transform.ToWorldPoint 1,2,3", "count B"));
        // A method without a result answers a bare ok. B is still found and read although its
        // parent has been switched off.
        Assert.Equal(["ok", "ok False", "ok 50", "ok 1,2,3", "ok 1"], m_answers);
    }
}
