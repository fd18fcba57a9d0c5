using Brelun.UI;

namespace Brelun.Tests.UI;

public sealed class ToggleTests : WidgetTest
{
    [Fact]
    public void A_toggle_switches_when_the_press_ends()
    {
        UIToggle3D toggle = Watch(Make<UIToggle3D>(Vector3.Zero), "T");
        Pointer.Aim(Vector3.Zero);
        Frames();
        Pointer.Press();
        Frames();
        Assert.False(toggle.IsToggled());
        Pointer.Release();
        Frames();
        Assert.True(toggle.IsToggled());
        Assert.Equal("T+ Tc", Events());
    }

    [Fact]
    public void A_group_keeps_one_on_and_its_twin_shows_the_same()
    {
        (UIToggleGroup group, UIToggle3D[] toggles) = MakeGroup(3);
        (UIToggleGroup twin, UIToggle3D[] others) = MakeGroup(3);
        (group.m_twinToggleGroup, twin.m_twinToggleGroup) = (twin, group);
        group.OnTogglePressedEvents.Add(() => Note("group"));
        twin.OnTogglePressedEvents.Add(() => Note("twin"));

        toggles[1].SetToggleState(true, performCallbacks: true);
        group.SetActiveToggleByIndex(2);
        // In a group a toggle can't be switched off.
        toggles[2].SetToggleState(false, performCallbacks: true);
        Assert.Equal([false, false, true], toggles.Select(t => t.IsToggled()));
        Assert.Equal([false, false, true], others.Select(t => t.IsToggled()));
        Assert.Equal("group group group", Events());

        Log.Expect("i don't have that index: 3 Group");
        group.SetActiveToggleByIndex(3);
        Assert.Equal(2, group.GetActiveToggleIndex());
    }

    [Fact]
    public void An_index_waits_for_its_toggle()
    {
        var group = World.CreateObject("Group").Add<UIToggleGroup>();
        group.SetToggleVisualByIndex(2);
        Assert.True(group.HasActiveToggle());
        Assert.Equal(2, group.GetActiveToggleIndex());
        UIToggle3D[] toggles = [.. Enumerable.Range(0, 3).Select(_ => Make<UIToggle3D>(Vector3.Zero, t => t.m_toggleGroup = group))];
        Frames();
        Assert.True(toggles[2].IsToggled());
        Assert.Equal(2, group.GetActiveToggleIndex());
    }

    /// <summary>The group comes after its toggles, and lists them in an order of its own.</summary>
    private (UIToggleGroup Group, UIToggle3D[] Toggles) MakeGroup(int count)
    {
        UIToggle3D[] toggles = [];
        var group = World.Instantiate(new Template("Group", scope =>
        {
            SceneObject last = World.CreateObject("Last", scope.Root);
            toggles = [.. Enumerable.Range(0, count).Select(_ => Make<UIToggle3D>(Vector3.Zero, parent: scope.Root))];
            last.Add<UIToggleGroup>(g =>
            {
                g.m_togglesToPreregister = [.. toggles.Reverse()];
                foreach (UIToggle3D toggle in toggles)
                    toggle.m_toggleGroup = g;
            });
            last.Name = "Group";
        })).GetBelow<UIToggleGroup>()!;
        Array.Reverse(toggles);
        return (group, toggles);
    }

    [Fact]
    public void One_that_wakes_under_the_pointer_can_be_pressed_at_once()
    {
        UIToggle3D toggle = Make<UIToggle3D>(Vector3.Zero);
        toggle.SetInteractionEnabled(false);
        Pointer.Aim(Vector3.Zero);
        Frames(3);
        toggle.SetInteractionEnabled(true);
        Pointer.Press();
        Frames();
        Pointer.Release();
        Frames();
        Assert.True(toggle.IsOn);
    }
}
