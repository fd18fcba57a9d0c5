using Brelun.UI;
using Brelun.Xr;

namespace Brelun.Tests.UI;

public sealed class PointerRoutingTests : WidgetTest
{
    private readonly UIButton3D m_a;
    private readonly UIButton3D m_b;

    public PointerRoutingTests()
    {
        m_a = Watch(Make<UIButton3D>(Vector3.Zero), "A");
        m_b = Watch(Make<UIButton3D>(new Vector3(0.05f, 0, 0)), "B");
    }

    // A, B, off: aim there. 3f: frames. 0.5s: time. down, up, hide, kill, hush: one frame in which that happens.
    [Theory]
    [InlineData("A 1f B 3f", "A+")]
    [InlineData("A 1f B 4f", "A+ A- B+")]
    [InlineData("A 1f off 0.36s", "A+")]
    [InlineData("A 1f off 0.46s", "A+ A-")]
    [InlineData("A 1f off 0.2s A 5f off 0.3s", "A+ A-")]
    [InlineData("A 1f down up", "A+ Ad Au Ac")]
    [InlineData("A 1f down off 0.5s up", "A+ Ad A- Au")]
    [InlineData("off 1f down A 1f up", "A+")]
    [InlineData("A 0.9s", "A+")]
    [InlineData("A 2.2s", "A+ Ah")]
    [InlineData("A 1f down 1.2s", "A+ Ad")]
    [InlineData("A 1f hide", "A+ A-")]
    [InlineData("A 1f down hush 0.5s", "A+ Ad A- Au")]
    [InlineData("A 1f down hush up", "A+ Ad Au")]
    [InlineData("A 1f down kill B 1f up", "A+ Ad B+")]
    public void Events_follow_the_pointer(string steps, string expected)
    {
        foreach (string step in steps.Split(' '))
            Do(step);
        Assert.Equal(expected, Events());
    }

    [Fact]
    public void The_first_pointer_on_a_widget_keeps_it()
    {
        TestPointer second = TestPointer.Add(World, BPNode.LeftHand, new Vector3(0.1f, 0, -0.5f));
        second.Aim(Vector3.Zero);
        Frames();
        Pointer.Aim(Vector3.Zero);
        Frames(5);
        Assert.Equal("A+", Events());
        Assert.Same(m_a.m_myModel!.SceneObject, UIInputManager.Instance.GetFocusedElement(BPNode.LeftHand));
        Assert.Null(UIInputManager.Instance.GetFocusedElement(BPNode.RightHand));

        second.Aim(new Vector3(0, 1, 0));
        Seconds(0.5f);
        Assert.Equal("A- A+", Events());
        Assert.Same(m_a.m_myModel!.SceneObject, UIInputManager.Instance.GetFocusedElement(BPNode.RightHand));
    }

    [Fact]
    public void A_fingertip_pushed_into_a_button_stays_on_it()
    {
        Pointer.Transform.SetPose(new Vector3(0, 0, -0.02f), Quaternion.Identity);
        Frames();
        Pointer.Transform.Position = new Vector3(0, 0, 0.001f);
        Seconds(1);
        Assert.Equal("A+", Events().Replace(" Ah", ""));
    }

    [Fact]
    public void A_press_counts_once_when_the_slot_is_updated_twice()
    {
        Pointer.Aim(Vector3.Zero);
        Frames();
        m_a.AddOnPointerDownListener(() => UIInputManager.Instance.UpdateInput(BPNode.RightHand));
        Do("down");
        Assert.Equal("A+ Ad", Events());
    }

    [Fact]
    public void Switching_interaction_off_ends_a_press()
    {
        Pointer.Aim(Vector3.Zero);
        Frames();
        Do("down");
        m_a.SetInteractionEnabled(false);
        Do("up");
        Assert.Equal("A+ Ad A- Au", Events());
        Assert.False(m_a.IsBeingFocused());
    }

    [Fact]
    public void A_resting_pointer_allocates_nothing()
    {
        TestPointer.Add(World, BPNode.LeftHand, new Vector3(0.05f, 0, -0.5f)).Aim(m_b.Transform.Position);
        Pointer.Aim(m_a.Transform.Position);
        Seconds(2);
        Assert.Equal(0, Garbage.Of(() => Frames(100)));
    }

    private void Do(string step)
    {
        switch (step)
        {
            case "A": Pointer.Aim(m_a.Transform.Position); return;
            case "B": Pointer.Aim(m_b.Transform.Position); return;
            case "off": Pointer.Aim(new Vector3(0, 1, 0)); return;
            case "down": Pointer.Press(); break;
            case "up": Pointer.Release(); break;
            case "hide": Pointer.GetCursor().SetCursorVisibility(false); break;
            case "kill": m_a.SceneObject.Destroy(); break;
            case "hush": m_a.SetActive(false); break;
            default:
                if (step.EndsWith('f'))
                    Frames(int.Parse(step[..^1]));
                else
                    Seconds(Number(step[..^1]));
                return;
        }
        Frames();
    }
}
