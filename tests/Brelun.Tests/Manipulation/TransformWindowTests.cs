using Brelun.Manipulation;
using Brelun.Tests.Physics;
using Brelun.UI;
using Brelun.Xr;
using Platform.Input;
using Platform.Maths;

namespace Brelun.Tests.Manipulation;

public sealed class TransformWindowTests : HandTest
{
    private static readonly string[] s_captions = ["X", "Y", "Z", "Scale", "Width", "Height", "Length"];

    private readonly World m_world;
    private readonly Interactible m_cube;

    public TransformWindowTests()
    {
        m_world = StartWithThings();
        m_cube = Make(new Vector3(0, 1.4f, 1.5f), new Vector3(359.7f, 20.2f, 0));
    }

    private Interactible Make(Vector3 place, Vector3 euler)
    {
        Interactible cube = In(m_world, () => Cube.Spawn(place));
        cube.Transform.LocalEuler = euler;
        Step(2);
        return cube;
    }

    private static UIInputNumericWithButtons FieldOf(TransformWindow window, string caption) =>
        window.SceneObject.GetAllBelow<UIInputNumericWithButtons>(inactiveToo: true)[Array.IndexOf(s_captions, caption)];

    private void Type(TransformWindow window, string caption, string text)
    {
        UIInputNumericWithButtons field = FieldOf(window, caption);
        In(m_world, () =>
        {
            field.SetTextString(text);
            field.m_onInputCompleteEvents.Run();
        });
        Run(0.1f);
    }

    [Fact]
    public void Numbers_place_the_object_and_nonsense_does_not()
    {
        TransformWindow window = OpenPlacement(m_world, m_cube);
        Run(0.2f);
        Assert.True(m_cube.Transform.LocalRotation.AngleTo(Rotation.FromEuler(359, 20, 0)) < 0.1f);

        Type(window, "Y", "1.1");
        Type(window, "Width", "0.4");
        Assert.Equal(1.1f, m_cube.Transform.LocalPosition.Y, 1e-4f);
        Assert.Equal(2, m_cube.m_currentScale, 1e-4f);
        Assert.Equal(0.4f, m_cube.GetBoundingBoxSize().Z, 1e-3f);
        foreach (string nonsense in (string[])["abc", "NaN", "Infinity", "0", "-1", ""])
        {
            Type(window, "Scale", nonsense);
            Type(window, "Width", nonsense);
        }
        Type(window, "X", "NaN");
        Assert.Equal(2, m_cube.m_currentScale, 1e-4f);
        Assert.Equal(0, m_cube.Transform.LocalPosition.X, 1e-4f);

        In(m_world, window.StopTransforming);
        Step(2);
        Assert.False(m_cube.GetBeacon()!.IsLocked() || m_cube.GetBeacon()!.IsBeingHandled());
    }

    [Fact]
    public void A_copied_placement_is_pasted_within_the_other_parent()
    {
        Interactible other = Make(new Vector3(1, 1, 2), Vector3.Zero);
        NetworkObject parent = SpawnItem<NetworkObject>(m_world, InternalItems.EmptyGroup, new Vector3(1, 0, 0));
        Run(0.1f);
        In(m_world, () => parent.AdoptChild(other.Get<NetworkObject>(), Vector3.Zero, Quaternion.Identity, Vector3.Zero));
        TransformWindow window = OpenPlacement(m_world, m_cube), second = OpenPlacement(m_world, other);
        Vector3 before = other.Transform.LocalPosition;
        Click(m_world, window, "Copy");
        Click(m_world, second, "Paste");
        Run(0.2f);
        Assert.True(Vector3.Distance(m_cube.Transform.LocalPosition, other.Transform.LocalPosition) < 1e-4f);
        Assert.True(m_cube.Transform.LocalRotation.AngleTo(other.Transform.LocalRotation) < 0.1f);
        In(m_world, m_world.Service<RemovedThings>().BringBackLatest);
        Run(0.2f);
        Assert.True(Vector3.Distance(before, other.Transform.LocalPosition) < 1e-3f);
    }

    [Fact]
    public void A_toy_with_the_pasted_placement_of_another_comes_to_stand_beside_that()
    {
        Drive(m_world, "mouse 640 200\nwait 0.2\nspawn SoccerCar 0 0.95 1\nspawn Horse 0.4 0.95 1\nwait 1");
        Transform car = m_world.FindObject("/Stage/SoccerCar")!.Transform, horse = m_world.FindObject("/Stage/Horse")!.Transform;
        Vector3 place = car.Position, before = horse.Position;
        float apart = 0;
        foreach ((string toy, string button) in ((string, string)[])[("SoccerCar", "Copy"), ("Horse", "Paste")])
        {
            Drive(m_world, $"mouse /Stage/{toy}\nwait 0.7\nkeyboard F\nuntil 1 Placement\nwait 0.3\nmouseclick Placement\nwait 0.8\nmouseclick {button}\nwait 0.5");
            apart = Vector3.Distance(place, horse.Position);
            In(m_world, m_world.Find<TransformWindow>()!.StopTransforming);
            Run(1.5f);
        }
        Assert.True(Vector3.Distance(place, car.Position) < 0.01f, $"the car was pushed to {car.Position}");
        Assert.InRange(apart, 0.05f, 0.4f);
        Assert.Equal(apart, Vector3.Distance(place, horse.Position), 0.02f);
        Drive(m_world, "keyboard LeftControl down\nkeyboard Z\nkeyboard LeftControl up\nwait 3");
        Assert.True(Vector3.Distance(before, horse.Position) < 0.01f, $"the horse stands at {horse.Position}");
    }

    [Theory]
    [InlineData("Scale")]
    [InlineData("Width")]
    [InlineData("X")]
    public void Who_only_looks_into_a_field_changes_nothing(string caption)
    {
        In(m_world, () => m_cube.LocalScaleTo(1.23456f));
        m_cube.Transform.LocalPosition = new Vector3(0.12345f, 1.4f, 1.5f);
        TransformWindow window = OpenPlacement(m_world, m_cube);
        Run(0.2f);
        In(m_world, () => FieldOf(window, caption).m_onInputCompleteEvents.Run());
        Run(0.2f);
        Assert.Equal(1.23456f, m_cube.m_currentScale, 1e-6f);
        Assert.Equal(0.12345f, m_cube.Transform.LocalPosition.X, 1e-6f);
    }

    /// <summary>By a key, by a press elsewhere, or because the window closes.</summary>
    public enum Leaving { Enter, Escape, PressElsewhere, ClosedWindow }

    /// <param name="kept">It is no number: all stays as it was.</param>
    [Theory]
    [InlineData("", true)]
    [InlineData("-", true)]
    [InlineData(".", true)]
    [InlineData("-.", true)]
    [InlineData("0", false)]
    [InlineData("-5", false)]
    [InlineData("99999999999999999999999999999999999999999", false)]
    public void Whatever_is_left_in_a_field_the_object_stays_sensible(string typed, bool kept)
    {
        var faults = new List<string>();
        foreach (Leaving way in Enum.GetValues<Leaving>())
            foreach (string caption in s_captions)
            {
                Vector3 place = m_cube.Transform.LocalPosition;
                TransformWindow window = OpenPlacement(m_world, m_cube);
                Run(0.1f);
                UIInputNumericWithButtons field = FieldOf(window, caption);
                In(m_world, () =>
                {
                    UIWindow3D page = field.SceneObject.GetAbove<UIWindow3D>()!;
                    page.ShowPage(field.SceneObject.GetAbove<UIPage3D>()!);
                    UIManager.Instance.ConnectKeyboardTo(field);
                    m_world.Text.Press(TextKey.Backspace);
                    m_world.Text.Type(typed);
                    Leave(way, window);
                });
                Run(0.1f);
                bool hasMoved = Vector3.Distance(place, m_cube.Transform.LocalPosition) > 1e-4f, isSized = m_cube.m_currentScale is > 0 and < 10_001;
                if (kept && (hasMoved || MathF.Abs(m_cube.m_currentScale - 1) > 1e-4f) || !isSized || m_cube.Transform.LocalPosition.Length() > 200
                    || field.IsAlive() && !(field.GetNumericValue(out float shown) && MathF.Abs(shown) < 10_001))
                    faults.Add($"{caption}, {way}: at {m_cube.Transform.LocalPosition}, {m_cube.m_currentScale} times as large, shows \"{field.GetTextString()}\"");
                In(m_world, () =>
                {
                    if (window.IsAlive())
                        window.StopTransforming();
                    m_cube.Transform.LocalPosition = place;
                    m_cube.LocalScaleTo(1);
                });
                Run(0.1f);
            }
        Assert.True(faults.Count == 0, string.Join("\n", faults));
    }

    private void Leave(Leaving way, TransformWindow window)
    {
        if (way == Leaving.ClosedWindow)
            window.StopTransforming();
        else if (way == Leaving.PressElsewhere)
            UIManager.Instance.m_keyboardInstance!.NotePress(null);
        else
            m_world.Text.Press(way == Leaving.Enter ? TextKey.Enter : TextKey.Escape);
    }

    /// <summary>The thing that is put elsewhere has one of the friend's in its way, and may have physics itself.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_friend_sees_it_arrive_without_a_sweep(bool hasPhysics)
    {
        World own = StartWithThings(online: true), friend = StartWithThings(online: true);
        Vector3 table = HomeRoom.TableTop + new Vector3(0, 0.06f, 0);
        Interactible thing = In(own, () => hasPhysics ? Brick.Spawn(table - Vector3.UnitX * 0.4f).Get<Interactible>()! : Cube.Spawn(table - Vector3.UnitX * 0.4f));
        SceneObject inWay = In(friend, () => Brick.Spawn(table)).SceneObject;
        Run(2);
        Vector3 before = inWay.Transform.Position;
        TransformWindow window = OpenPlacement(own, thing);
        Run(0.5f);
        In(own, () =>
        {
            FieldOf(window, "X").SetTextString("0.4");
            FieldOf(window, "X").m_onInputCompleteEvents.Run();
        });
        float farthest = -1;
        for (int i = 0; i < 72; i++)
        {
            Step();
            farthest = MathF.Max(farthest, SeenBy(friend, thing)!.Transform.LocalPosition.X);
        }
        In(own, window.StopTransforming);
        Run(1);
        Assert.Equal(0.4f, farthest, 0.01f);
        Assert.True(Vector3.Distance(before, inWay.Transform.Position) < 0.002f, $"{before} {inWay.Transform.Position}");
    }

    [Fact]
    public void A_pasted_placement_is_taken_back_once_a_friend_lets_go()
    {
        World own = StartWithThings(online: true), friend = StartWithThings(online: true);
        Interactible thing = In(own, () => Cube.Spawn(new Vector3(0, 1.4f, 1.5f))), other = In(own, () => Cube.Spawn(new Vector3(1, 1.4f, 1.5f)));
        Run(1);
        Vector3 before = thing.Transform.LocalPosition;
        foreach ((Interactible edited, string button) in ((Interactible, string)[])[(other, "Copy"), (thing, "Paste")])
        {
            TransformWindow window = OpenPlacement(own, edited);
            Run(0.2f);
            Click(own, window, button);
            In(own, window.StopTransforming);
            Run(1);
        }
        Interactible seen = SeenBy(friend, thing)!;
        In(friend, () => seen.LocalInteractionBegin(BPNode.RightHand, lockBeaconLocallyToo: true));
        Run(1);
        for (int i = 0; i < 2; i++)
        {
            In(own, own.Service<RemovedThings>().BringBackLatest);
            Run(0.3f);
            Assert.Contains("Somebody else holds it", In(own, () => own.FindAll<FloatingText>().Select(text => text.m_myText.GetTextString()).ToArray()));
        }
        In(friend, () => seen.LocalInteractionEnd(BPNode.RightHand));
        Run(1);
        Assert.Equal(1, thing.Transform.LocalPosition.X, 0.01f);
        In(own, own.Service<RemovedThings>().BringBackLatest);
        Run(3);
        Assert.All([thing, seen], place => Assert.Equal(0, Vector3.Distance(before, place.Transform.LocalPosition), 0.01f));
    }
}
