using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.UI;
using Brelun.Xr;
using Platform.Input;
using Platform.Maths;
using Platform.Xr;

namespace Brelun.Tests.Controls;

/// <summary>The cards before the view do what their keys do, for who has only a mouse.</summary>
public sealed class CardTests : RoomTest
{
    private const string k_showHorse = "mouse 640 200\nwait 0.2\nspawn Horse 0 0.95 1\nwait 0.5\n";

    private World m_world = null!;

    [Fact]
    public void The_card_of_a_thing_opens_its_menu_though_the_mouse_passes_others()
    {
        m_world = Start();
        Drive(m_world, $"{k_showHorse}spawn SoccerCar -0.2 0.95 0.9\nmouse /Stage/Horse\nwait 0.5");
        Drive(m_world, "mouse F 0.6\nwait 0.5\nkeyboard MouseLeft 0.1\nuntil 1 Connect");
        Assert.Equal("Horse", In(m_world, () => m_world.Find<UIHeadline>()!.SceneObject.GetBelow<UIText3D>()!.GetTextString()));
    }

    /// <summary>The card that says what can be done with it comes there, too.</summary>
    [Fact]
    public void A_thing_in_the_corner_of_the_cards_can_be_taken()
    {
        m_world = Start();
        Drive(m_world, $"{k_showHorse}mouse /Stage/Horse\nwait 0.3\ndrag 130 670 0.6\nwait 1\nmouse 640 560\nwait 0.8");
        Drive(m_world, "mouse 130 670 0.3\nwait 0.5\nuntil 1 F\nkeyboard MouseLeft down\nwait 0.5");
        Assert.True(In(m_world, () => m_world.Find<HorseCharacterController>()!.Get<Interactible>()!.IsInHand));
    }

    /// <summary>The cards of the keys and of the menu stand there, and after what was put down.</summary>
    [Fact]
    public void Cards_make_room_for_a_thing_in_their_corner()
    {
        m_world = Start();
        Drive(m_world, "mouse 640 200\nwait 0.2\nspawn SoccerBall 0 0.95 1\nwait 0.5\nmouse /Stage/SoccerBall\nwait 0.3\ndrag 60 684 0.6\nwait 1");
        Drive(m_world, "mouse 640 560\nwait 0.8\nuntil 1 Tab\nmouse /Stage/SoccerBall\nwait 0.5\nkeyboard MouseLeft down\nwait 0.5");
        Assert.True(In(m_world, () => m_world.Find<Ball_RealtimeNetwork>()!.Get<Interactible>()!.IsInHand));
    }

    [Fact]
    public void Cards_stay_side_by_side_and_are_up_only_while_something_stands_in_their_corner()
    {
        m_world = Start();
        Drive(m_world, $"{k_showHorse}spawn SoccerCar -0.63 0.93 0.72\nwait 1");
        Assert.Equal(1, FindSide());
        Drive(m_world, "mouse /Stage/Horse\nwait 0.6\nuntil 1 F");
        Assert.Equal(1, FindSide());
        Drive(m_world, "mouse /Stage/SoccerCar\nwait 0.3\ndrag 700 560 0.6\nwait 1");
        Assert.Equal(-1, FindSide());

        int FindSide() => In(m_world, () => m_world.FindAll<UIBeforeCamera>().Select(static card => MathF.Sign(card.Area.Middle.Y)).Distinct().Single());
    }

    [Fact]
    public void The_card_of_a_thing_hides_no_other_where_they_stand_side_by_side()
    {
        m_world = Start();
        Drive(m_world, "mouse 640 200\nwait 0.2\n" + string.Concat(Enumerable.Range(0, 7).Select(static i =>
            FormattableString.Invariant($"spawn SoccerCar {i * 0.2f - 0.6f} 0.93 0.72\n"))) + "wait 1\nmouse 130 640\nwait 0.6\nuntil 1 F");
        In(m_world, () =>
        {
            List<Rect> cars = WindowsInView.FindAreas(Beacon.FindColliders(m_world));
            UIBeforeCamera card = m_world.FindAll<UIBeforeCamera>().Last();
            Assert.DoesNotContain(cars, card.Area.Touches);
        });
    }

    /// <summary>The card says so, and a page may have put the caret into its field.</summary>
    [Fact]
    public void Ctrl_and_Z_bring_back_what_was_removed_though_an_empty_field_has_the_caret()
    {
        m_world = Start();
        In(m_world, () => GameSettings.Instance.SetEnablePlayMode(false));
        Drive(m_world, $"{k_showHorse}mouse /Stage/Horse\nwait 0.5\nkeyboard F\nwait 1\nmouseclick Remove\nwait 1\nmouseclick Discover\nwait 1");
        In(m_world, () =>
        {
            UIInputTextField field = m_world.Find<I_HasMainField>()!.MainField!;
            UIManager.Instance.ConnectKeyboardTo(field);
            field.SetTextString("a");
        });
        const string undo = "keyboard LeftControl down\nkeyboard Z\nkeyboard LeftControl up\nwait 1";
        Drive(m_world, undo);
        Assert.Null(m_world.Find<HorseCharacterController>());
        Drive(m_world, $"key Backspace\n{undo}");
        Assert.NotNull(m_world.Find<HorseCharacterController>());
        Drive(m_world, "type b");
    }

    /// <summary>The car stands still there, the airplane shakes.</summary>
    [Theory]
    [InlineData("SoccerCar", "0.93 0.6 3.1")]
    [InlineData("Biplane", "2.2 0.1 3.7")]
    public void Whoever_drives_against_something_is_told_which_key_frees_the_toy(string toy, string place)
    {
        const string words = "Something is in its way";
        m_world = Start();
        Drive(m_world, $"mouse 640 300\nspawn {toy} {place}\nwait 1\nride /Stage/{toy}\nwait 1");
        Assert.DoesNotContain(words, Drive(m_world, "keyboard W 1\ntexts"));
        Assert.Contains(words, Drive(m_world, "keyboard W down\nwait 4\ntexts"));
        Assert.DoesNotContain(words, Drive(m_world, "keyboard W up\nkeyboard R\nwait 0.1\ntexts"));
    }

    [Fact]
    public void The_menu_comes_and_keys_are_shown_at_a_click()
    {
        m_world = Start();
        Drive(m_world, "until 5 Multiplayer\nmouse 640 200\nwait 0.5");
        In(m_world, () => MainMenuManager.Instance.DismissMainMenu());
        Drive(m_world, "wait 0.2\nmouseclick Tab\nuntil 1 Multiplayer");
        Drive(m_world, "mouseclick F1\nuntil 1 \"Look and walk\"\nmouseclick Close\nwait 0.3\nuntil 1 Multiplayer");
    }

    [Fact]
    public void Whoever_turns_away_from_the_menu_is_told_how_it_comes()
    {
        m_world = Start();
        Drive(m_world, "until 5 Multiplayer\nmouse 640 200\nwait 0.5");
        In(m_world, () => MainMenuManager.Instance.BringWindowAlong());
        Drive(m_world, "wait 0.2");
        Assert.False(HasMenuCard());
        Drive(m_world, "keyboard E 1\nwait 0.2");
        Assert.True(HasMenuCard());
        Drive(m_world, "mouseclick Tab\nwait 0.5\nuntil 1 Multiplayer");
        Assert.False(HasMenuCard());

        bool HasMenuCard() => In(m_world, () => m_world.FindAll<UIBeforeCamera>().Any(static card =>
            card.SceneObject.GetAllBelow<UIText3D>().Any(static text => text.m_text == "Tab")));
    }

    /// <summary>A phone may hang in the corner beside them, and the keys of a toy above.</summary>
    [Theory]
    [MemberData(nameof(EveryShapeWindowTests.Shapes), MemberType = typeof(EveryShapeWindowTests))]
    public void Cards_are_whole_and_never_lie_on_each_other(int width, int height)
    {
        m_world = Start();
        In(m_world, () =>
        {
            (GameCamera.main.Aspect, GameCamera.main.Height) = ((float)width / height, height);
            foreach ((Vector2 side, float size) in (ReadOnlySpan<(Vector2, float)>)[(new(1, -1), 0.1f), (-Vector2.One, 0.16f), (-Vector2.One, 0.05f),
                (Vector2.One, 0.14f), (-Vector2.One, 0.12f)])
                UIBeforeCamera.Show(Ui.Window<UIWindow3D>("Card", theme: 0, (_, ui) => ui.Frame("Card", size)), side);
        });
        Drive(m_world, "frames 3");
        In(m_world, () =>
        {
            Rect[] cards = [.. m_world.FindAll<UIBeforeCamera>().Select(AreaOf)];
            var picture = Rect.Between(-WindowsInView.HalfPicture, WindowsInView.HalfPicture);
            Assert.InRange(cards.Length, 5, 9);
            for (int i = 0; i < cards.Length; i++)
            {
                Assert.Equal(cards[i].Width * cards[i].Height, cards[i].SharedWith(picture), 1e-5f);
                Assert.All(cards[..i], other => Assert.Equal(0, other.SharedWith(cards[i]), 1e-6f));
            }
        });
    }

    [Fact]
    public void Keys_on_the_card_of_a_toy_are_held_two_at_a_time_and_the_last_card_leads_out()
    {
        m_world = Start();
        Drive(m_world, $"{k_showHorse}mouse /Stage/Horse\nwait 0.5\nkeyboard MouseRight 0.1\nuntil 1 Connect\nwait 0.3\nmouseclick Connect\nwait 10");
        Vector3 start = Horse;
        Drive(m_world, "mouse W\nkeyboard MouseLeft down\nwait 0.3\nmouse A 0.1\nwait 0.3");
        Assert.True(m_world.Desk.IsHeld(Key.W) && m_world.Desk.IsHeld(Key.A));
        Drive(m_world, "mouse D 0.1\nwait 0.1");
        Assert.True(m_world.Desk.IsHeld(Key.W) && m_world.Desk.IsHeld(Key.D) && !m_world.Desk.IsHeld(Key.A));
        Drive(m_world, "keyboard MouseLeft up\nwait 0.1");
        Assert.False(m_world.Desk.IsHeld(Key.W) || m_world.Desk.IsHeld(Key.D));
        Assert.True(Vector3.Distance(start, Horse) > 0.02f);
        Drive(m_world, "mouseclick \"Get off\"\nwait 1");
        Assert.Null(In(m_world, () => GameManager.Instance.m_localConnectedToy));
    }

    [Fact]
    public void Cards_stay_where_they_are_when_a_toys_view_comes_nearer()
    {
        m_world = Start();
        Drive(m_world, "until 5 Multiplayer\nmouse 640 200\nwait 0.5");
        (Vector3 Place, Vector3 Beside)[] before = FindCards();
        In(m_world, () => GameCamera.main.FieldOfView = 15);
        Drive(m_world, "frames 2");
        foreach (((Vector3 Place, Vector3 Beside) was, (Vector3 Place, Vector3 Beside) now) in before.Zip(FindCards()))
            Assert.True(Vector3.Distance(was.Place, now.Place) < 0.01f && Vector3.Distance(was.Beside, now.Beside) < 0.01f, $"{was} {now}");
        Assert.NotEmpty(before);
    }

    [Fact]
    public void The_keys_for_a_held_thing_hide_no_other_and_stand_still_while_it_is_carried()
    {
        m_world = Start();
        In(m_world, () => GameSettings.Instance.SetEnablePlayMode(false));
        Drive(m_world, $"{k_showHorse}spawn SoccerCar 0.3 0.95 1\nmouse /Stage/Horse\nwait 0.5\nmouseclick /Stage/Horse\nwait 0.7");
        UIBeforeCamera card = CardOfCarried;
        Vector3 place = card.Transform.LocalPosition;
        CheckHidesNothing(card);
        Drive(m_world, "mouse 560 600 0.3\nwait 0.3");
        Assert.Equal(place, card.Transform.LocalPosition);
    }

    /// <summary>Also if it comes anew at the other rim, as the card of all keys was open.</summary>
    [Theory]
    [InlineData(900, 90)]
    [InlineData(620, 3)]
    public void The_keys_for_a_held_thing_leave_the_rim_where_it_rests_and_come_back(int x, int y)
    {
        m_world = Start();
        In(m_world, () => GameSettings.Instance.SetEnablePlayMode(false));
        Drive(m_world, $"{k_showHorse}mouse /Stage/Horse\nwait 0.5\nmouseclick /Stage/Horse\nwait 0.7");
        Vector3 place = CardOfCarried.Transform.LocalPosition;
        Assert.True(place.Y > 0);
        Drive(m_world, $"mouse {x} {y} 0.3\nwait 1.5");
        Assert.True(CardOfCarried.Transform.LocalPosition.Y < 0);
        Drive(m_world, "keyboard F1\nwait 0.3\nkeyboard F1\nwait 0.3");
        Assert.True(CardOfCarried.Transform.LocalPosition.Y < 0);
        Drive(m_world, "mouse 560 400 0.3\nwait 1.5");
        Assert.Equal(place, CardOfCarried.Transform.LocalPosition);
    }

    /// <summary>Beside it in one row, in two, or at the other rim.</summary>
    /// <param name="y">Where the mouse rests with the thing, of 720.</param>
    [Theory]
    [InlineData(1280, 720, 690)]
    [InlineData(1280, 800, 690)]
    [InlineData(900, 700, 690)]
    [InlineData(800, 600, 400)]
    public void The_keys_for_a_held_thing_hide_nothing_of_the_menu(int width, int height, int y)
    {
        m_world = Start();
        In(m_world, () =>
        {
            GameSettings.Instance.SetEnablePlayMode(false);
            (GameCamera.main.Aspect, GameCamera.main.Height) = ((float)width / height, height);
        });
        Drive(m_world, $"until 5 Multiplayer\n{k_showHorse}mouse /Stage/Horse\nwait 0.5\nmouseclick /Stage/Horse\nwait 1");
        Assert.False(In(m_world, () => CardOfCarried.LiesOnWindow));
        Drive(m_world, $"mouse 900 {y} 0.3\nwait 1.5");
        Assert.False(In(m_world, () => CardOfCarried.LiesOnWindow));
    }

    /// <summary>It follows the mouse, but for the way to the card that speaks of it.</summary>
    [Theory]
    [InlineData(1280, 720)]
    [InlineData(800, 600)]
    [InlineData(600, 1000)]
    public void With_the_mouse_alone_a_held_thing_is_made_larger(int width, int height)
    {
        m_world = Start();
        In(m_world, () =>
        {
            GameSettings.Instance.SetEnablePlayMode(false);
            (GameCamera.main.Aspect, GameCamera.main.Height) = ((float)width / height, height);
        });
        Drive(m_world, $"{k_showHorse}mouse /Stage/Horse\nwait 0.5\nmouseclick /Stage/Horse\nwait 1");
        CheckIsAtRim();
        Interactible horse = In(m_world, () => m_world.FindObject("/Stage/Horse")!.Get<Interactible>()!);
        (Vector3 before, float size) = (Horse, horse.m_currentScale);
        Drive(m_world, "mouse \"]\" 0.3\nwait 1");
        Assert.True(Vector3.Distance(before, Horse) < 0.02f, $"{before} {Horse}");
        Vector3 card = FindCard();
        Drive(m_world, "keyboard MouseLeft 0.8\nwait 0.3");
        Assert.True(horse.m_currentScale > size * 1.5f && horse.IsInHand);
        Assert.Equal(card, FindCard());
        Drive(m_world, "mouse 500 560 0.3\nwait 1");
        Assert.True(Vector3.Distance(before, Horse) > 0.1f);
        Drive(m_world, "keyboard MouseLeft 0.1\nwait 1");
        Assert.False(horse.IsInHand);

        Vector3 FindCard() => CardOfCarried.Transform.LocalPosition;

        // The mouse that carries something goes to a place, and clicks there.
        void CheckIsAtRim() => In(m_world, () =>
        {
            const float inner = 0.6f;
            Assert.Equal(0, AreaOf(CardOfCarried).SharedWith(Rect.Between(-inner * WindowsInView.HalfPicture, inner * WindowsInView.HalfPicture)));
        });
    }

    private UIBeforeCamera CardOfCarried =>
        In(m_world, () => m_world.FindAll<UIText3D>().Single(static text => text.m_text == "Click: put down").SceneObject.GetAbove<UIBeforeCamera>()!);

    [Theory]
    [InlineData(0.05f)]
    [InlineData(0.5f)]
    public void What_is_carried_behind_its_card_is_put_down_there(float seconds)
    {
        m_world = Start();
        In(m_world, () => GameSettings.Instance.SetEnablePlayMode(false));
        Drive(m_world, $"{k_showHorse}mouse /Stage/Horse\nwait 0.5\nmouseclick /Stage/Horse\nwait 1");
        Vector3 words = In(m_world, () => m_world.FindAll<UIText3D>().Single(static text => text.m_text == "Click: put down").Transform.Position);
        Vector2 mouse = ToPicture(words);
        Drive(m_world, FormattableString.Invariant($"mouse {mouse.X} {mouse.Y} 0.3\nwait {seconds}\nkeyboard MouseLeft 0.1\nwait 1"));
        Assert.False(In(m_world, () => m_world.FindObject("/Stage/Horse")!.Get<Interactible>()!.IsInHand));
        // On the ground below the mouse.
        Assert.InRange(MathF.Abs(mouse.X - ToPicture(Horse).X), 0, 80);

        Vector2 ToPicture(Vector3 place) => In(m_world, () => GameCamera.main.ToViewport(place)) is var seen
            ? new Vector2(seen.X * 1280, (1 - seen.Y) * 720) : default;
    }

    /// <summary>On its way to the key the mouse has just passed other places.</summary>
    [Theory]
    [InlineData(0.02f)]
    [InlineData(0.3f)]
    public void Escape_puts_down_where_the_mouse_rested_before_it_came_to_a_key_of_the_card(float seconds)
    {
        m_world = Start();
        In(m_world, () => GameSettings.Instance.SetEnablePlayMode(false));
        Drive(m_world, $"{k_showHorse}mouse /Stage/Horse\nwait 0.5\nmouseclick /Stage/Horse\nwait 1");
        Vector3 before = Horse;
        Drive(m_world, FormattableString.Invariant($"mouse \"]\" 0.3\nwait {seconds}\nkeyboard Escape 0.1\nwait 1.5"));
        Assert.InRange(Vector3.Distance(before, Horse), 0, 0.03f);
    }

    [Fact]
    public void The_keys_for_a_held_thing_leave_the_place_free_where_it_will_stand()
    {
        m_world = Start();
        Drive(m_world, $"{k_showHorse}mouse /Stage/Horse\nwait 0.5\nkeyboard MouseLeft down\nwait 0.7");
        In(m_world, () =>
        {
            UIBeforeCamera card = m_world.FindAll<UIText3D>().Single(text => text.m_text == "Let go: put down").SceneObject.GetAbove<UIBeforeCamera>()!;
            var horse = new Bounds(m_world.FindObject("/Stage/Horse")!.Transform.Position, new Vector3(0.1f));
            Vector3 eye = GameCamera.main.Transform.Position, behindCard = eye + Vector3.Normalize(card.Transform.Position - eye);
            var landing = new Bounds(behindCard, new Vector3(0.05f));
            card.StandClearOf(horse, [landing], static () => []);
            Assert.Equal(0, WindowsInView.AreaSeenFrom(GameUtils.EyePose, landing).SharedWith(AreaOf(card)));
        });
    }

    [Fact]
    public void Who_drives_keeps_the_hand_at_the_side_wherever_the_toy_goes()
    {
        m_world = Start();
        Drive(m_world, "mouse 640 200\nwait 0.2\nspawn FlyingCar 0 0.95 0.9\nwait 0.5\ncall /Stage/FlyingCar Transform.set_LocalEuler 0,80,0");
        Drive(m_world, "ride /Stage/FlyingCar\nmouse 900 620\nwait 1.5");
        SimulatedRig rig = m_world.Xr.Rig;
        Assert.InRange(Vector3.Distance(rig.Right.Pose.Position, rig.Head.Position), 0.4f, 0.8f);
    }

    /// <summary>Ahead at the right, where they usually are, stands a horse.</summary>
    [Fact]
    public void The_keys_of_a_toy_come_to_a_corner_where_they_hide_no_other()
    {
        m_world = Start();
        Drive(m_world, "mouse 640 200\nwait 0.2\nspawn FlyingCar 0 0.95 0.9\nspawn Horse 0.6 0.95 1.3\nwait 0.5\nride /Stage/FlyingCar\nwait 1.5");
        UIBeforeCamera card = In(m_world, () => m_world.FindAll<UIText3D>().Single(text => text.m_text == "Steer").SceneObject.GetAbove<UIBeforeCamera>()!);
        Assert.True(card.Transform.LocalPosition.X < 0 || card.Transform.LocalPosition.Y < 0);
        CheckHidesNothing(card);
    }

    [Fact]
    public void What_was_removed_comes_back_at_a_click_long_after()
    {
        m_world = Start();
        Drive(m_world, $"{k_showHorse}mouse /Stage/Horse\nwait 0.5\nkeyboard F\nuntil 1 Remove\nwait 0.3\nmouseclick Remove\nmouse 900 200\nwait 9");
        Assert.Null(m_world.FindObject("/Stage/Horse"));
        Drive(m_world, "mouseclick \"Bring it back\"\nuntil 1 /Stage/Horse");
    }

    [Fact]
    public void The_offer_to_bring_something_back_goes_to_the_corner_when_another_thing_is_taken()
    {
        m_world = Start();
        Drive(m_world, $"{k_showHorse}spawn SoccerCar 0.3 0.95 1\nmouse /Stage/Horse\nwait 0.5\nkeyboard F\nuntil 1 Remove\nwait 0.3\nmouseclick Remove\nwait 0.5");
        Assert.Single(m_world.FindAll<BringBackCard>());
        Drive(m_world, "mouse /Stage/SoccerCar\nwait 0.5\nkeyboard MouseLeft down\nwait 0.5");
        Assert.Empty(m_world.FindAll<BringBackCard>());
        Assert.NotNull(In(m_world, () => m_world.FindAll<UIText3D>().Single(static text => text.m_text == BringBackCard.k_words).SceneObject.GetAbove<UIBeforeCamera>()));
    }

    [Fact]
    public void Nothing_behind_the_page_of_keys_hears_a_press_on_it()
    {
        m_world = Start();
        Drive(m_world, $"{k_showHorse}keyboard F1\nwait 0.5\nmouse /Stage/Horse\nwait 0.3\nkeyboard MouseLeft 0.1\nwait 0.5");
        Assert.False(In(m_world, () => m_world.FindObject("/Stage/Horse")!.Get<Interactible>()!.IsInHand));
    }

    [Theory]
    [InlineData("keyboard MouseRight 0.8")]
    [InlineData("keyboard MouseRight down\nmouse 646 200\nwait 0.1\nkeyboard MouseRight up")]
    public void A_right_click_may_be_slow_or_shaky(string click)
    {
        m_world = Start();
        Drive(m_world, $"{k_showHorse}mouse /Stage/Horse\nwait 0.5");
        Vector2 mouse = m_world.Desk.Position * new Vector2(1280, -720) + new Vector2(6, 720);
        Drive(m_world, click.Replace("646 200", FormattableString.Invariant($"{mouse.X} {mouse.Y}")) + "\nuntil 1 Connect");
    }

    private void CheckHidesNothing(UIBeforeCamera card) => In(m_world, () =>
    {
        Rect hidden = AreaOf(card);
        Assert.All(WindowsInView.FindAreas(Beacon.FindColliders(m_world)), thing => Assert.Equal(0, thing.SharedWith(hidden)));
    });

    private static Rect AreaOf(UIBeforeCamera card)
    {
        Vector3 place = card.Transform.LocalPosition;
        Vector2 half = card.Size * card.Transform.LocalScale.X / 2 / place.Z, middle = new Vector2(place.X, place.Y) / place.Z;
        return Rect.Between(middle - half, middle + half);
    }

    /// <summary>In the picture.</summary>
    private (Vector3 Place, Vector3 Beside)[] FindCards() => In(m_world, () => m_world.FindAll<UIBeforeCamera>().Select(card =>
        (GameCamera.main.ToViewport(card.Transform.Position), GameCamera.main.ToViewport(card.Transform.ToWorldPoint(new Vector3(0.05f, 0, 0))))).ToArray());

    private Vector3 Horse => In(m_world, () => m_world.FindObject("/Stage/Horse")!.Transform.Position);
}
