/*
 * Clicks widgets and calls up menus with a simulated desk pointer, at one or more scene frames to
 * a picture, and checks that a press acts on what lies under the pointer at that moment. The click
 * test lays out a widget sheet, presses a chosen spot on one widget after another and compares the
 * recorded clicks and the widget's new state with that spot. Pictures lets time pass and needs
 * m_framesInPicture, which a test must set first. A third test only measures how far colliders
 * stand before their window.
 */
using Brelun.Manipulation;
using Brelun.UI;
using Platform.Input;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.Controls;

/// <summary>Nobody waits until the pointer has come to rest: what stands under its tip at the press is meant.</summary>
public sealed class GalleryClickTests : RoomTest
{
    /// <summary>In parts of what a press can choose: off its middle, where the widget begins.</summary>
    private static readonly Vector2 s_part = new(0.7f, 0.4f);

    /// <summary>
    /// Filled by the listeners that ShowWidgets adds and emptied before each widget's turn, so it
    /// holds one turn's clicks, strays included.
    /// </summary>
    private readonly List<UIElement3D> m_clicked = [];
    private readonly World m_world;
    private readonly World.Visit m_visit;
    private readonly Desk m_desk;

    /// <summary>Scene frames for one that is seen.</summary>
    private int m_framesInPicture;

    public GalleryClickTests()
    {
        m_world = Start();
        m_visit = m_world.Enter();
        MainMenuManager.Instance.DismissMainMenu();
        m_desk = new Desk(m_world);
    }

    /// <param name="picturesThere">Between the pointer's arrival and the press: none takes 50 ms.</param>
    [Theory]
    [InlineData(4, 0)]
    [InlineData(2, 0)]
    [InlineData(2, 1)]
    [InlineData(1, 0)]
    [InlineData(1, 2)]
    public void Every_widget_does_at_once_what_stands_under_the_pointer(int framesInPicture, int picturesThere)
    {
        m_framesInPicture = framesInPicture;
        UIElement3D[] widgets = ShowWidgets();
        // A selection that came out empty would let the loop below pass untested.
        Assert.True(widgets.Length > 15);
        var faults = new List<string>();
        foreach (UIElement3D widget in widgets)
        {
            m_clicked.Clear();
            Vector3 place = PlaceOn(widget);
            m_desk.Move(m_desk.ToWindow(place));
            Pictures(picturesThere);
            m_desk.Press(Key.MouseLeft);
            Pictures(1);
            m_desk.Release(Key.MouseLeft);
            // Integer division keeps this near half a second: 30 / 4 gives 7 pictures of 4 frames,
            // which is 28 frames.
            Pictures(30 / framesInPicture);
            if (FindFault(widget, place) is { } fault)
                faults.Add($"{widget.GetType().Name} {widget.SceneObject.Name}: {fault}");
            m_desk.Press(Key.Escape);
            m_desk.Release(Key.Escape);
            Pictures(20 / framesInPicture);
        }
        Assert.True(faults.Count == 0, string.Join("\n", faults));
    }

    /// <summary>Though the mouse comes from another thing, and goes on there.</summary>
    [Theory]
    [InlineData(4)]
    [InlineData(2)]
    [InlineData(1)]
    public void The_key_for_a_menu_means_the_thing_under_the_pointer(int framesInPicture)
    {
        m_framesInPicture = framesInPicture;
        Drive(m_world, "clear\nwait 1\nspawn Horse -0.3 0.95 1\nspawn SoccerCar 0.3 0.95 1\nwait 1");
        foreach ((string other, string thing) in new[] { ("Horse", "SoccerCar"), ("SoccerCar", "Horse") })
        {
            Vector2 from = m_desk.ToWindow(MiddleOf(other));
            m_desk.Move(from);
            Pictures(60 / framesInPicture);
            m_desk.Move(m_desk.ToWindow(MiddleOf(thing)));
            m_desk.Press(Key.F);
            Pictures(1);
            m_desk.Release(Key.F);
            m_desk.Move(from);
            Pictures(60 / framesInPicture);
            // The thing is recognised by place, not by name: its centre must lie in the edited
            // bounds, and null fails as well.
            Bounds? edited = ((I_BesideThing)m_world.Find<EditModeContextMenu>()!).Thing?.WorldBounds;
            Assert.True(edited?.Contains(MiddleOf(thing)), $"no menu of {thing}");
            m_desk.Press(Key.Escape);
            m_desk.Release(Key.Escape);
            Pictures(60 / framesInPicture);
        }

        Vector3 MiddleOf(string thing) => m_world.FindObject($"/Stage/{thing}")!.ColliderWorldBounds()!.Value.Center;
    }

    /// <summary>What lies level with its window is found now and then only.</summary>
    [Fact]
    public void Every_widget_stands_before_its_window()
    {
        var faults = new List<string>();
        foreach (UIElement3D widget in m_world.FindAll<UIElement3D>(inactiveToo: true))
        {
            SceneObject? window = widget.SceneObject;
            // Climbs from the widget itself to the nearest object whose child Body is on the
            // background layer; widgets without one are skipped.
            while (window is not null && window.FindChild("Body")?.Layer != Layers.UI_BACKGROUND)
                window = window.Parent;
            if (window is null || widget is UIElementGrabHandle || widget.m_myModel.OrNull()?.Get<BoxCollider>() is not { } box)
                continue;
            // The front is the face at the lower local Z: centre 0 and depth 0.02 give -0.01. In
            // the Body's space it must lie at -k_hair or below.
            Vector3 front = box.Transform.ToWorldPoint(box.Center - new Vector3(0, 0, box.Size.Z / 2));
            if (window.FindChild("Body")!.Transform.ToLocalPoint(front).Z > -UiStyle.k_hair)
                faults.Add(widget.SceneObject.Path);
        }
        Assert.True(faults.Count == 0, string.Join("\n", faults));
    }

    private string? FindFault(UIElement3D widget, Vector3 place)
    {
        // A second click, or one that also reached a neighbour, is a fault before any value is
        // looked at.
        if (m_clicked.Count != 1 || m_clicked[0] != widget)
            return $"clicked {string.Join(", ", m_clicked.Select(clicked => clicked.SceneObject.Name))}";
        Vector3 local = widget.Transform.ToLocalPoint(place);
        // Sliders with steps of 1 or more pass on their click alone, since such a step may round
        // away from the pressed part.
        return widget switch
        {
            UIInputTextField field when UIManager.Instance.m_keyboardInstance!.GetReceiverConnectedTo() != field => "nobody can type",
            UISlider3D { m_valueStep: 0 or < 1 } slider when !IsAt(slider) => $"stands at {slider.GetValues()}",
            UIButton3DColorPicker disc when Distance(disc.GetPickedColor(), ColorDisc.At(new Vector2(local.X, local.Y), disc.m_diskRadius)) > 0.05f =>
                $"shows {disc.GetPickedColor()}",
            _ => null,
        };

        static bool IsAt(UISlider3D slider)
        {
            (float x, float y) = slider.GetValues();
            return Is(x, s_part.X, slider.m_minXValue, slider.m_maxXValue) && (!slider.m_useYAxis || Is(y, s_part.Y, slider.m_minYValue, slider.m_maxYValue));
        }

        // Compares shares of the range: from 0 to 10, a press at part 0.7 is met by 6.5 but not by
        // 6.3.
        static bool Is(float value, float part, float min, float max) => MathF.Abs((value - min) / (max - min) - part) < 0.06f;

        static float Distance(Colour a, Colour b) => Vector3.Distance(new Vector3(a.R, a.G, a.B), new Vector3(b.R, b.G, b.B));
    }

    /// <summary>Those of the gallery that are at rest and can be pressed.</summary>
    private UIElement3D[] ShowWidgets()
    {
        SceneObject sheet = m_world.Instantiate(WidgetSheet.Template);
        Pose head = m_world.Xr.Rig.Head;
        sheet.Transform.SetPose(head.Position + head.Forward * 0.8f, head.Rotation);
        Pictures(72);
        // The caption marks the column to take: widgets count when their model's centre is within
        // 0.05 of its X.
        float column = sheet.GetAllBelow<UIText3D>().First(text => text.GetTextString() == nameof(SlabState.Rest)).Transform.Position.X;
        UIElement3D[] widgets = [.. sheet.GetAllBelow<UIElement3D>().Where(widget =>
            widget is not UISliderEnd && widget.m_myModel is { IsActiveAndEnabled: true } model && model.Get<Collider>() is not null
            && MathF.Abs(model.GetCenterWorldPosition().X - column) < 0.05f)];
        foreach (UIElement3D widget in widgets)
            widget.AddOnClickListener(() => m_clicked.Add(widget));
        return widgets;
    }

    private static Vector3 PlaceOn(UIElement3D widget)
    {
        // Slider offsets start at the widget's local origin, so part 0.7 of a width of 0.2 is X
        // 0.14. On the disc, (0.7, 0.4) of the radius is 0.81 from the middle, still inside.
        Vector3 size = GameUtils.GetLocalSize(widget.m_myModel!.SceneObject);
        return widget switch
        {
            UISlider3D { m_useYAxis: true } => widget.Transform.ToWorldPoint(new Vector3(s_part * new Vector2(size.X, size.Y), 0)),
            UISlider3D => widget.Transform.ToWorldPoint(new Vector3(s_part.X * size.X, 0, 0)),
            UIButton3DColorPicker disc => widget.Transform.ToWorldPoint(new Vector3(s_part * disc.m_diskRadius, 0)),
            _ => widget.m_myModel.GetCenterWorldPosition(),
        };
    }

    private void Pictures(int count)
    {
        for (int picture = 0; picture < count; picture++)
            for (int left = m_framesInPicture; left > 0; left--)
            {
                // Tells the desk how far off the picture is: with 4 frames it reads 4, 3, 2, 1
                // before the successive steps.
                m_world.Desk.FramesToPicture = left;
                Step(1, 1 / 60f);
            }
    }

    public override void Dispose()
    {
        // The visit is closed first, in reverse of the order of opening.
        m_visit.Dispose();
        base.Dispose();
    }
}
