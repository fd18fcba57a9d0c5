/*
 * Plays clicks, drags and typing against widgets in a started product world and checks which of
 * them answer. Each test lays out its widgets through ShowBoard, turns a widget's place into
 * pixels with Desk.ToWindow, sends mouse events through the desk and lets frames pass with Step
 * before it looks at the result. In the tests of buttons, the widgets' callbacks note a number in
 * m_clicked, so that list tells which one answered, how often and in what order.
 */
using Brelun.UI;
using Brelun.Xr;
using Platform.Graphics;
using Platform.Input;

namespace Brelun.Tests.Controls;

/// <summary>The whole way of a click: mouse, hand, ray, widget.</summary>
public sealed class ClickTests : WorldTest
{
    private readonly List<int> m_clicked = [];
    private readonly World m_world;
    private readonly World.Visit m_visit;
    private readonly Desk m_desk;

    public ClickTests()
    {
        // The desk comes last, as its constructor puts an object with DeskControls into the world
        // that is made, entered and started here.
        m_world = AddWorld(new WorldOptions { Templates = Product.FindTemplates() });
        m_visit = m_world.Enter();
        Product.Start(m_world);
        m_desk = new Desk(m_world);
    }

    [Fact]
    public void Fifty_hasty_clicks_on_small_buttons_hit_fifty_times()
    {
        var buttons = new List<UIButton3D>();
        ShowBoard(ui => ui.Grid(8, () =>
        {
            for (int i = 0; i < 40; i++)
            {
                // The callback runs long after the loop. Had it captured i itself, each button
                // would add 40.
                int number = i;
                buttons.Add(ui.IconButton(Icons.Copy, "", () => m_clicked.Add(number)));
            }
        }));
        // A fixed seed gives the same fifty targets in each run, so a miss can be repeated.
        var random = new Random(3);
        for (int round = 0; round < 50; round++)
        {
            int wanted = random.Next(buttons.Count);
            m_clicked.Clear();
            // Move, press and release are sent with no frame between them, so the click must land
            // where the mouse is by then, not where the hand still points.
            m_desk.Move(m_desk.ToWindow(buttons[wanted].Transform.Position));
            m_desk.Press(Key.MouseLeft);
            m_desk.Release(Key.MouseLeft);
            Step(20);
            // Comparing the whole list fails on a miss, on a neighbour's number and on a click
            // that counts twice.
            Assert.Equal([wanted], m_clicked);
        }
    }

    [Theory]
    [InlineData(false, 0)]
    [InlineData(false, 0.1f)]
    [InlineData(true, 0)]
    [InlineData(true, 0.1f)]
    public void Bare_hands_click_what_is_under_the_mouse_however_long_their_arms_are(bool isReaching, float lead)
    {
        var buttons = new List<UIButton3D>();
        ShowBoard(ui => ui.Grid(5, () =>
        {
            for (int i = 0; i < 10; i++)
            {
                int number = i;
                buttons.Add(ui.IconButton(Icons.Copy, "", () => m_clicked.Add(number)));
            }
        }));
        BodyPartManager.Instance.SetHandTrackingEnabled(true);
        Step(50);
        m_world.Find<HandTrackingModule>()!.SetHandOffset(lead);
        if (isReaching)
            m_desk.Press(Key.V);
        for (int i = 0; i < buttons.Count; i++)
        {
            // As 7 and 10 share no factor, this visits each button once in the order 0, 7, 4, 1,
            // 8, 5, 2, 9, 6, 3, with a jump across the grid between most clicks.
            int wanted = i * 7 % buttons.Count;
            m_clicked.Clear();
            m_desk.Move(m_desk.ToWindow(buttons[wanted].Transform.Position));
            Step(30);
            m_desk.Press(Key.MouseLeft);
            Step(2);
            m_desk.Release(Key.MouseLeft);
            Step(30);
            Assert.Equal([wanted], m_clicked);
        }
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(10, false)]
    [InlineData(0, true)]
    [InlineData(10, true)]
    public void A_click_beside_a_button_never_presses_the_button_that_the_pointer_just_left(int framesBetween, bool isOnWindow)
    {
        UIButton3D button = null!;
        ShowBoard(ui =>
        {
            ui.Frame("Board", 0.3f);
            button = ui.IconButton(Icons.Copy, "", () => m_clicked.Add(0));
        });
        m_desk.Move(m_desk.ToWindow(button.Transform.Position));
        Step(20);
        // Either 0.1 to the side of the button on the board's plane, or a pixel near the upper
        // right corner of the picture. With framesBetween at 0 the press follows at once, while
        // the last frame still had the pointer on the button.
        m_desk.Move(isOnWindow ? m_desk.ToWindow(button.Transform.Position + new Vector3(0.1f, 0, 0)) : new Vector2(1200, 100));
        Step(framesBetween);
        m_desk.Press(Key.MouseLeft);
        Step(5);
        m_desk.Release(Key.MouseLeft);
        Step(20);
        Assert.Empty(m_clicked);
    }

    [Fact]
    public void A_double_click_does_nothing_to_what_its_first_half_brought()
    {
        UIButton3D first = null!, second = null!;
        ShowBoard(ui => ui.Stack(() =>
        {
            first = ui.Button("First", () => Answer(1));
            second = ui.Button("Second", () => Answer(2));
        }));
        m_desk.Move(m_desk.ToWindow(first.Transform.Position));
        Step(20);
        Click();
        // This second click begins 12 frames after the first one did, when Answer has already
        // hidden the first button and left the second. It must not count.
        Click();
        Step(60);
        Assert.Equal([1], m_clicked);
        // The mouse has not moved since the first click. After the 60 frames of rest the same
        // place presses the second button.
        Click();
        Assert.Equal([1, 2], m_clicked);

        void Answer(int number)
        {
            m_clicked.Add(number);
            // Each answer hides its own button and shows the other: after 1 only the second is
            // active, after 2 only the first.
            first.SetActive(number == 2);
            second.SetActive(number == 1);
        }

        void Click()
        {
            m_desk.Press(Key.MouseLeft);
            Step(5);
            m_desk.Release(Key.MouseLeft);
            Step(7);
        }
    }

    [Theory]
    [InlineData(0)]
    [InlineData(60)]
    public void A_press_that_slides_off_does_nothing(int framesAway)
    {
        UIElement3D[] widgets = [];
        ShowBoard(ui =>
        {
            ui.Frame("Board", 0.3f);
            widgets = [ui.IconButton(Icons.Copy, "", () => m_clicked.Add(0)), ui.Toggle("On", () => m_clicked.Add(1))];
        });
        foreach (UIElement3D widget in widgets)
        {
            m_desk.Move(m_desk.ToWindow(widget.Transform.Position));
            Step(20);
            m_desk.Press(Key.MouseLeft);
            Step(5);
            m_desk.Move(new Vector2(1200, 100));
            // With 0 frames the release arrives together with the move away, so the widget has had
            // no frame in which to notice that the pointer left.
            Step(framesAway);
            m_desk.Release(Key.MouseLeft);
            Step(60);
        }
        Assert.Empty(m_clicked);
        // The toggle is checked by its state too, as it could flip without calling back.
        Assert.False(((UIToggle3D)widgets[1]).IsToggled());
    }

    [Fact]
    public void A_dragged_slider_follows_the_mouse_off_its_window()
    {
        UISlider3D slider = null!;
        ShowBoard(ui => slider = ui.Slider("Size", 0, 10, 0.1f, () => { }));
        float length = GameUtils.GetLocalSize(slider.m_myModel!.SceneObject).X;
        // Takes the slider's origin as value 0 and the model's length as the full range of 10, so
        // value 2 lies at a fifth of the length.
        Vector3 PlaceOf(float value) => slider.Transform.ToWorldPoint(new Vector3(value / 10 * length, 0, 0));

        m_desk.Move(m_desk.ToWindow(PlaceOf(2)));
        m_desk.Press(Key.MouseLeft);
        Step(20);
        Assert.Equal(2, slider.GetValue(), 0.25f);
        // The step upwards leaves the slider but not its direction, so the value must still come
        // from the place along X.
        m_desk.Move(m_desk.ToWindow(PlaceOf(7) + 0.1f * Vector3.UnitY));
        Step(60);
        Assert.Equal(7, slider.GetValue(), 0.25f);
        m_desk.Release(Key.MouseLeft);
        Step(20);
        // With the button up, passing over 4 must leave the value at 7.
        m_desk.Move(m_desk.ToWindow(PlaceOf(4)));
        Step(20);
        Assert.Equal(7, slider.GetValue(), 0.25f);
    }

    public override void Dispose()
    {
        // The visit to the world ends before the base class clears up.
        m_visit.Dispose();
        base.Dispose();
    }

    /// <summary>Where the machine stalls, letters come before the field takes them.</summary>
    [Fact]
    public void The_window_asks_for_letters_from_the_press_on_a_field_on()
    {
        UIInputTextField field = null!;
        ShowBoard(ui => field = ui.TextField("", static () => { }));
        Assert.False(m_world.Text.IsWanted);
        m_desk.Move(m_desk.ToWindow(field.Transform.Position));
        m_desk.Press(Key.MouseLeft);
        Step(15);
        // The button is still down here: the field takes letters only after the release, yet the
        // window must already ask for them.
        Assert.Null(m_world.Text.Receiver);
        Assert.True(m_world.Text.IsWanted);
        m_desk.Release(Key.MouseLeft);
        m_desk.Press(Key.H, Key.H);
        m_desk.Type("h");
        Step(15);
        Assert.Equal("h", field.GetTextString());
    }

    [Fact]
    public void The_mark_of_the_mouse_hides_no_letters_while_one_types()
    {
        UIInputTextField field = null!;
        ShowBoard(ui => field = ui.TextField("", static () => { }));
        Vector2 place = m_desk.ToWindow(field.Transform.Position);
        m_desk.Move(place);
        Step(15);
        m_desk.Press(Key.MouseLeft);
        m_desk.Release(Key.MouseLeft);
        Step(15);
        Assert.True(IsMarkSeen());
        m_desk.Press(Key.H, Key.H);
        m_desk.Type("h");
        Step(2);
        Assert.False(IsMarkSeen());
        // One pixel each way is enough of a move to bring the mark back.
        m_desk.Move(place + Vector2.One);
        Step(2);
        Assert.True(IsMarkSeen());

        static bool IsMarkSeen()
        {
            SceneObject cursor = DeskControls.BodyPartOf(BPNode.RightHand)!.GetCursor()!.SceneObject;
            // One disabled renderer is enough for the mark to count as hidden.
            return cursor.FindChild($"{cursor.Name} cursor")!.GetAllBelow<MeshRenderer>().TrueForAll(static part => part.IsEnabled);
        }
    }

    private void ShowBoard(Action<Ui> layout)
    {
        SceneObject board = m_world.Instantiate(Ui.Window<Board>("Board", theme: 0, (_, ui) => layout(ui)));
        board.Transform.Position = new Vector3(0, 1.4f, 0.5f);
        // Gives the window time to be laid out and settle. Tests read widgets and their positions
        // right after this, and the variables they fill in the layout are null until it has run.
        Step(72);
    }

    public sealed class Board : UIWindow3D;
}
