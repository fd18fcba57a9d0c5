using Brelun.UI;
using Brelun.Xr;
using Platform.Audio;
using Platform.Graphics;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.UI;

public sealed class WindowPlacementTests : RoomTest
{
    private static readonly Template s_window = Ui.Window<UIWindow3D>("Test window", 1, (window, ui) =>
    {
        ui.Frame("Test", 0.24f);
        ui.Page("Small", () => ui.Button("One", () => { }));
    });

    private World m_world = null!;
    private PlayerUIPlacementModule m_module = null!;

    private static Transform Eye => GameCamera.main.Transform;
    private static Player LocalPlayer => PlayerManager.Instance.m_localPlayer!;

    [Theory]
    [InlineData(0.5f, null, 0.5f)]
    [InlineData(1f, 0.6f, 0.55f)]
    [InlineData(1f, 0.2f, 0.3f)]
    public void A_window_opens_below_the_horizon_before_what_stands_there(float idealDistance, float? wall, float expected)
    {
        using var visit = StartWithCompanion();
        LocalPlayer.GetBodyPartCursor(BPNode.CenterEye)!.ConfigureWith(new BodyPartCursorConfig { idealUIDistance = idealDistance, minUIDistance = 0.3f });
        Vector3 way = Rotation.FromEuler(25, Eye.Euler.Y, 0).Rotate(Vector3.UnitZ);
        if (wall is { } distance)
            AddWall(Eye.Position + way * distance, way);
        SceneObject window = Show();
        Assert.Equal(Eye.Position + way * expected, window.Transform.Position, Near);
        Assert.Equal(0, window.Transform.Forward.AngleTo(way), 0.5);
    }

    [Fact]
    public void The_main_menu_is_wholly_in_view_and_in_its_beam()
    {
        using var visit = StartWithCompanion();
        // As wide as that of a headset: below the horizon a monitor shows little.
        GameCamera.main.FieldOfView = 90;
        UIWindow3D menu = UIManager.Instance.GetMainMenu()!;
        Show(menu.SceneObject);
        AssertIsWhollyInView(menu);
        Vector3 beam = m_world.Find<PlayerAssistant>()!.m_myProjector.m_myCone.Transform.LocalScale;
        Vector3 body = menu.SceneObject.Children.First(child => child.Name == "Body").Get<BoxCollider>()!.Size;
        Assert.Equal(0.9f * body.X, beam.X, 1e-4);
        Assert.Equal(0.9f * body.Y, beam.Z, 1e-4);
    }

    [Theory]
    [InlineData(105, false)]
    [InlineData(-105, false)]
    [InlineData(115, true)]
    public void A_window_turns_to_a_user_who_walks_round_it_only_when_seen_from_behind(float degrees, bool turns)
    {
        using var visit = StartWithCompanion();
        SceneObject window = Show();
        (Vector3 place, Quaternion atFirst) = (window.Transform.Position, window.Transform.Rotation);
        MoveHead(place - Rotation.AngleAxis(degrees, Vector3.UnitY).Rotate(place - LocalPlayer.Transform.Position));
        RunModule(5);
        Assert.Equal(turns, window.Transform.Forward.AngleTo(place - LocalPlayer.Transform.Position) < 8);
        Assert.Equal(turns, window.Transform.Rotation.AngleTo(atFirst) > 0.1f);
    }

    [Fact]
    public void A_question_gives_way_to_the_window_before_it()
    {
        using var visit = StartWithCompanion();
        SceneObject window = Show();
        window.Get<UIWindow3D>()!.ShowPage(window.GetBelow<UIPage3D>(inactiveToo: true));
        window.Transform.Position += new Vector3(0.1f, 0.05f, 0);
        Vector3 place = window.Transform.Position;
        var answers = new List<string>();
        m_module.ShowTwoButtonModalDialog("Warning", "Really?", "Ok", "Cancel", null, null, () => answers.Add("ok"), null);
        Assert.False(window.IsActive);
        UIPage3D page = window.GetBelow<UIPage3D>(inactiveToo: true)!;
        // Another question on top makes neither of them be forgotten.
        m_module.ShowTwoButtonModalDialog("Warning", "Really, really?", "Ok", "Cancel", null, null, () => answers.Add("yes"), null);
        RunModule(0.2f);
        m_module.ModalDialogComplete();
        ModalDialog3D question = m_world.Find<ModalDialog3D>()!;
        Assert.Equal("Really?", question.m_body.GetTextString());
        Assert.False(window.IsActive);
        RunModule(0.5f);
        question.LeftButtonPressed();
        m_module.ModalDialogComplete();
        Assert.Equal(["ok"], answers);
        Assert.True(window.IsActive);
        Assert.Equal(place, window.Transform.Position, Near);
        Assert.Same(page, window.Get<UIWindow3D>()!.GetCurrentActivePage());
        Assert.False(m_module.IsShowingModalDialog());
    }

    [Fact]
    public void Answers_run_after_the_window_before_is_back()
    {
        m_world = Start();
        using var visit = m_world.Enter();
        SceneObject window = m_world.Instantiate(s_window);
        LocalPlayer.ShowUI(window, BPNode.CenterEye, null, true, false, false);
        bool wasBack = false;
        LocalPlayer.ShowTwoButtonModalDialog("Warning", "Really?", "Ok", "Cancel", null, null, () => wasBack = window.IsActive, null);
        Run(0.1f);
        ModalDialog3D dialog = m_world.Find<ModalDialog3D>()!;
        // The second half of the click that asked.
        dialog.LeftButtonPressed();
        Assert.True(LocalPlayer.IsShowingModalDialog());
        Run(0.5f);
        dialog.LeftButtonPressed();
        Assert.True(wasBack);
        Assert.False(dialog.SceneObject.IsActive);
    }

    [Fact]
    public void The_back_of_a_short_question_is_no_higher_than_its_front()
    {
        m_world = Start();
        using var visit = m_world.Enter();
        LocalPlayer.ShowTwoButtonModalDialog("Warning", "Really?", "Ok", "Cancel", null, null, null, null);
        BoxCollider front = UIWindowBody.GroundOf(m_world.Find<ModalDialog3D>()!.SceneObject)!;
        Mesh back = front.SceneObject.FindChild("Back")!.Get<MeshRenderer>()!.Mesh!;
        Assert.Equal(front.Size.Y, back.Bounds.Size.Y, 0.0001f);
    }

    [Fact]
    public void A_larger_page_widens_the_beam()
    {
        using var visit = StartWithCompanion();
        SceneObject window = Show();
        var projector = m_world.Find<PlayerAssistant>()!.m_myProjector;
        float before = projector.m_myCone.Transform.LocalScale.X;
        UIPage3D page = window.GetBelow<UIPage3D>(inactiveToo: true)!;
        m_world.CreateObject("Wide", page.SceneObject).Add<BoxCollider>(box => box.Size = new Vector3(0.6f, 0.01f, 0.01f));
        window.Get<UIWindow3D>()!.ShowPage(page);
        Assert.Equal(0.24f * 0.9f, before, 1e-4);
        Assert.Contains(m_world.FindAll<AudioSource>(), source => source.Clip == UiSounds.s_changed && source.IsPlaying);
        Assert.Equal(0.6f * 0.9f, projector.m_myCone.Transform.LocalScale.X, 1e-4);
    }

    [Fact]
    public void On_a_desktop_windows_open_at_the_upper_left_at_any_pitch()
    {
        m_world = Start();
        using var visit = m_world.Enter();
        m_world.Xr.Rig.Head = m_world.Xr.Rig.Head with { Rotation = Rotation.FromEuler(35, 0, 0) };
        Run(0.1f);
        UIWindow3D menu = UIManager.Instance.GetMainMenu()!;
        LocalPlayer.ShowUI(menu.SceneObject, BPNode.CenterEye, null, true, false, false);
        Vector3 seen = GameCamera.main.ToViewport(menu.Transform.Position);
        Assert.InRange(seen.X, 0.1f, 0.4f);
        Assert.Equal(0.72f, seen.Y, 0.01);
        AssertIsWhollyInView(menu);
        Quaternion atFirst = menu.Transform.Rotation;
        Run(2);
        Assert.Equal(0, menu.Transform.Rotation.AngleTo(atFirst), 0.1);
        menu.Transform.Rotation = atFirst * Rotation.FromEuler(0, 0, 10);
        Run(3);
        Assert.Equal(0, menu.Transform.Rotation.AngleTo(atFirst), 1.5);
    }

    [Fact]
    public void A_question_follows_the_view_until_all_of_it_is_there()
    {
        m_world = Start();
        using var visit = m_world.Enter();
        LocalPlayer.ShowTwoButtonModalDialog("Warning", "Really?", "Ok", "Cancel", null, null, null, null);
        Run(0.1f);
        ModalDialog3D question = m_world.Find<ModalDialog3D>()!;
        Vector3 atFirst = GameCamera.main.ToViewport(question.Transform.Position);
        m_world.Xr.Rig.Head = m_world.Xr.Rig.Head with { Rotation = Rotation.FromEuler(20, 60, 0) };
        Run(5);
        Assert.True(Vector3.Distance(atFirst, GameCamera.main.ToViewport(question.Transform.Position)) < 0.02f);
        Assert.InRange(question.Transform.Forward.AngleTo(GameCamera.main.Transform.Forward), 0, 10);
    }

    private World.Visit StartWithCompanion()
    {
        m_world = Start();
        World.Visit visit = m_world.Enter();
        UIManager.Instance.UseFixedUIPlacement(null);
        m_module = new PlayerUIPlacementModule(LocalPlayer);
        return visit;
    }

    private SceneObject Show() => Show(m_world.Instantiate(s_window));

    private SceneObject Show(SceneObject window)
    {
        m_module.ShowUI(window, BPNode.CenterEye, null, autoRotation: true, fastTracking: false, keepInView: false);
        return window;
    }

    private static void AssertIsWhollyInView(UIWindow3D window)
    {
        Rect area = window.GetRect();
        Vector2 half = new Vector2(area.Width, area.Height) / 2;
        foreach (Vector2 corner in (ReadOnlySpan<Vector2>)[half, -half, new(half.X, -half.Y), new(-half.X, half.Y)])
        {
            Vector3 seen = GameCamera.main.ToViewport(window.Transform.ToWorldPoint(new Vector3(corner, 0)));
            Assert.True(seen is { X: > 0 and < 1, Y: > 0 and < 1, Z: > 0 }, $"a corner is seen at {seen}");
        }
    }

    private void MoveHead(Vector3 position)
    {
        m_world.Xr.Rig.Head = m_world.Xr.Rig.Head with { Position = position };
        Run(0.05f);
    }

    private void RunModule(float seconds)
    {
        for (int i = 0; i < seconds * 72; i++)
        {
            Step();
            m_module.Update();
        }
    }

    private void AddWall(Vector3 place, Vector3 facing)
    {
        SceneObject wall = m_world.CreateObject("Wall");
        wall.Layer = Layers.StaticObj;
        wall.Transform.SetPose(place + facing * 0.05f, Rotation.LookRotation(facing));
        wall.Add<BoxCollider>(box => box.Size = new Vector3(3, 3, 0.1f));
    }

    private static bool Near(Vector3 a, Vector3 b) => Vector3.Distance(a, b) < 0.005f;
}
