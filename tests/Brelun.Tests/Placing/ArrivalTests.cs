/*
 * Brings toys, pictures, models and films into a room by mouse, inventory, search, code and
 * dropped file, and checks where they come to stand. Scripts of mouse and keyboard steps go
 * through Drive, Run lets things settle, and the boxes of the colliders are compared with the
 * table, the neighbours and the ray through the mouse. The three broadest tests lay the table with
 * SetTable and judge each arrival with FindFault, which gives a text or null. Scripts count pixels
 * from the top of a picture of 1280 × 720, while viewport places run from 0 to 1 from the bottom,
 * hence the many 1 - y / 720.
 */
using Brelun.Content;
using Brelun.Manipulation;
using Brelun.Menus;
using Brelun.Physics;
using Brelun.UI;
using Brelun.VoxelEngine;
using Brelun.Xr;
using Platform.Graphics;
using Platform.Input;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.Placing;

/// <summary>Whatever somebody pulls or drops into the room stands where the mouse let it go, and somebody else sees it there too.</summary>
public sealed class ArrivalTests : ArrivingTest
{
    /// <summary>What stands on the table before something comes.</summary>
    public enum Others
    {
        None,

        /// <summary>The first scene, and one more at the right of the mouse.</summary>
        Beside,

        /// <summary>The first scene with too little room between two of its things, under the mouse.</summary>
        Between,
    }

    [Theory]
    [InlineData(Others.None)]
    [InlineData(Others.Beside)]
    [InlineData(Others.Between)]
    public void Whatever_way_a_thing_comes_it_stands_where_it_was_put(Others others)
    {
        string picture = Path.Combine(ShelfFolder, "card.png");
        // Four bytes for each pixel: 20 × 10 × 4 = 800. The picture is twice as wide as high.
        File.WriteAllBytes(picture, PictureFile.ToPng(20, 10, [.. Enumerable.Repeat((byte)200, 800)]));
        (World me, World friend) = StartTogether();

        // Faults are gathered and not asserted one by one, so a single run tells of every thing
        // that stands wrong.
        var faults = new List<string>();
        // The order of the toys matters. The number in Build is how many pages to go back from
        // where the row before left the menu: the dragon follows the horse on the same page with
        // 0, and the flying car has to leave it with 1.
        foreach ((string name, string way) in (ReadOnlySpan<(string, string)>)
        [
            ("Horse", Build("Horse", 0, "Characters")),
            ("Blue dragon", Build("Blue dragon", 0)),
            ("Flying car", Build("Flying car", 1, "Cars")),
            ("Pickup truck", Build("Pickup truck", 0)),
            ("Biplane", Build("Biplane", 1, "Airplanes")),
            ("Glider", Build("Glider", 0)),
            ("Wind machine", Build("Wind machine", 1, "Tools")),
            ("Gravity", Build("Gravity", 0)),
            ("Owl", FromSlot(1)),
            ("Robot", FromSlot(2)),
            ("House", FromSlot(3)),
            ("Picture", $"mouse 900 560"),
        ])
        {
            // Clears away what the row before brought, so each thing meets the same table.
            Neighbour[] there = SetTable(me, others);
            Drive(me, way);
            // The script only led the mouse there. The file is dropped at the same point in
            // viewport measure: 900 / 1280 is 0.703, and 1 - 560 / 720 is 0.222.
            if (name == "Picture")
                In(me, () => me.DropFile(picture, new Vector2(900 / 1280f, 1 - 560 / 720f)));
            Run(0.8f);
            if (FindFault(me, friend, there) is { } fault)
                faults.Add($"{name}: {fault}");
        }
        Assert.True(faults.Count == 0, string.Join("\n", faults));
    }

    [Theory]
    [InlineData(Others.None)]
    [InlineData(Others.Beside)]
    [InlineData(Others.Between)]
    public void What_is_found_stands_where_it_was_put(Others others)
    {
        (World me, World friend) = StartTogether();
        var faults = new List<string>();
        foreach ((string name, bool isRead, string way) in (ReadOnlySpan<(string, bool, string)>)
        [
            ("Picture", true, Discover("Pictures", "Image", "Picture")),
            ("Picture out of the list", true, Discover("Pictures", "Image")),
            ("Library model", false, Discover("3D models", "Model", "Model")),
            ("Library model out of the list", false, Discover("3D models", "Model")),
            ("Film", true, Discover("Videos", "Video", "Film", Lines("mouseclick Accept", "type green", "key Enter"))),
            ("Film out of the list", true, Discover("Videos", "Video")),
            ("Thing behind a code", false, FromCode("BRL:A:owl")),
            ("Thing off the first card behind its code", false, FromCode("BRL:A:owl", isPulled: true)),
        ])
        {
            Neighbour[] there = SetTable(me, others);
            Drive(me, way);
            Run(2);
            // The front is given from outside here, as a film or a found model can't be told from
            // its kind in FindFault. What is read faces its user with its -Z side, the others with
            // +Z.
            if (FindFault(me, friend, there, isRead ? -Vector3.UnitZ : Vector3.UnitZ) is { } fault)
                faults.Add($"{name}: {fault}");
        }
        Assert.True(faults.Count == 0, string.Join("\n", faults));
    }

    /// <summary>Where the back of the sofa could carry them, too. They are as large as one can look at from the table.</summary>
    [Fact]
    public void Pictures_hang_on_the_wall_under_the_mouse_and_beside_each_other()
    {
        (World me, _) = StartTogether();
        Drive(me, "clear\nwait 1\n" + Find("Pictures", "Image"));
        // Both are let go at the same point, so the second one has to find a place beside the
        // first.
        for (int i = 0; i < 2; i++)
            Drive(me, $"mouse \"{CardOf("Image")}\"\nwait 0.4\ndrag 760 200 0.6\nwait 2");
        Vector3[] places = Array.ConvertAll(ThingsOf(me), static picture => picture.Transform.Position);
        Ray sight = SightThroughMouse(me, 760, 200);
        // Without its part along the sight, the way from the eye to the picture is its distance
        // from the line through the mouse: at most 2 cm.
        Assert.InRange((places[0] - sight.Origin).ProjectOnPlane(sight.Direction).Length(), 0, 0.02f);
        float width = ThingsOf(me)[0].SceneObject.ColliderWorldBounds()!.Value.Size.X;
        // Width over distance is how large it looks. At 4 m it may be 0.4 to 0.8 m wide.
        Assert.InRange(width / Vector3.Distance(sight.Origin, places[0]), 0.1f, 0.2f);
        // Middles at least one width apart can't overlap, and the gap between the two is at most a
        // quarter of a width.
        Assert.InRange(MathF.Abs(places[1].X - places[0].X), width, 1.25f * width);
        Assert.Equal(places[0].Y, places[1].Y, 0.01f);
    }

    /// <summary>It would else be shown where it might stand if the toy were a wall.</summary>
    [Fact]
    public void Led_onto_a_toy_a_new_picture_stays_at_the_mouse()
    {
        (World me, _) = StartTogether();
        In(me, () => LoadFirstScene(me));
        Run(2);
        Drive(me, $"{Find("Pictures", "Image")}mouse \"{CardOf("Image")}\"\nwait 0.4");
        // The button is sent by hand and stays down, because a drag in the script would let the
        // picture go at its end.
        In(me, () => me.Desk.Send(new DeskEvent(DeskEventKind.ButtonDown) { Key = Key.MouseLeft, Position = me.Desk.Position }));
        Run(0.2f);
        Drive(me, "mouse 690 610 0.6\nwait 0.6");
        // Still held, so this is the pose in the hand and not that of a thing which has come to
        // stand.
        Vector3 place = In(me, () => me.FindAll<PulledOut>().Single(static pulled => pulled.IsHeld).Pose.Position);
        Ray sight = SightThroughMouse(me, 690, 610);
        Assert.InRange((place - sight.Origin).ProjectOnPlane(sight.Direction).Length(), 0, 0.05f);
    }

    /// <summary>Behind the back of the shelf nobody would see it.</summary>
    [Theory]
    [InlineData(1200, 60, 1.613f, 1.832f)]
    [InlineData(1180, 200, 0.873f, 1.227f)]
    [InlineData(1190, 290, 0.473f, 0.847f)]
    public void Led_into_the_shelf_a_new_picture_stands_on_the_board_there(int x, int y, float board, float roof)
    {
        // Board and roof are the heights between which it has to fit. The first row leaves 1.832 -
        // 1.613, about 0.22 m, so the picture must be made small enough for that.
        World me = StartWithPictureAt(x, y);
        Bounds box = In(me, () => ThingsOf(me)[0].SceneObject.ColliderWorldBounds()!.Value);
        Assert.Equal(board, box.Min.Y, 0.01f);
        Assert.InRange(box.Max.Y, board, roof);
        // The depth of its middle: this keeps it inside the shelf, neither before the boards nor
        // behind the back.
        Assert.InRange(box.Center.Z, 3.4f, 3.86f);
    }

    /// <summary>There is no room for a large one between them and the sofa.</summary>
    [Theory]
    [InlineData(700, 215)]
    [InlineData(940, 215)]
    [InlineData(1040, 215)]
    public void Below_the_frames_a_picture_is_smaller_and_hangs_where_it_was_let_go(int x, int y)
    {
        World me = StartWithPictureAt(x, y);
        Ray sight = SightThroughMouse(me, x, y);
        // The middle may lie 15 cm off the line of sight, more than on the free wall, as it has to
        // find room under the frames.
        Assert.InRange((ThingsOf(me)[0].Transform.Position - sight.Origin).ProjectOnPlane(sight.Direction).Length(), 0, 0.15f);
    }

    /// <summary>It is larger than toys are, and nobody knows how large before it is here.</summary>
    [Theory]
    [InlineData(0.2f)]
    [InlineData(0.3f)]
    public void A_found_model_touches_nobody_in_a_gap_that_is_too_small(float gap)
    {
        (World me, World friend) = StartTogether();
        Drive(me, "clear\nwait 1");
        // Its middle will be a little above the table.
        Ray sight = SightThroughMouse(me);
        // How far along the ray that height is reached: from an eye at 1.5 m down to 0.9 m with a
        // slope of -0.5 it is -0.6 / -0.5 = 1.2 m. The point is then put down onto the table,
        // where the owls stand.
        Vector3 pointed = sight.At((HomeRoom.TableTop.Y + 0.1f - sight.Origin.Y) / sight.Direction.Y) with { Y = HomeRoom.TableTop.Y };
        // The 0.07 is half the width of an owl, so that the gap is measured between their sides.
        // For 0.2 they stand 0.17 m to the left and right of the point.
        NetworkObject[] neighbours = In(me, () => new[] { -1, 1 }.Select(side =>
            Figures.Owl.Spawn(pointed + new Vector3(side * (gap / 2 + 0.07f), 0, 0), 180).Get<NetworkObject>()!).ToArray());
        Run(1);
        // Taken after a second of rest, so that the owls' own settling doesn't count as a push.
        Vector3[] places = Array.ConvertAll(neighbours, static owl => owl.Transform.Position);
        Drive(me, Discover("3D models", "Model", "Model"));
        Run(5);

        NetworkObject model = ThingsOf(me).Single(thing => thing is SketchfabNetworkObject);
        Bounds box = model.SceneObject.ColliderWorldBounds()!.Value;
        // Wider than either gap, so the model can't stay between the owls and has to go aside.
        Assert.Equal(0.39f, box.Size.X, 0.03f);
        Assert.Equal(HomeRoom.TableTop.Y, box.Min.Y, 0.01f);
        Assert.All(neighbours, owl => Assert.False(owl.SceneObject.ColliderWorldBounds()!.Value.Intersects(box)));
        // Neither owl may have moved by 3 mm: the model has to find room, not make it.
        Assert.True(places.Zip(neighbours).All(static pair => Vector3.Distance(pair.First, pair.Second.Transform.Position) < 0.003f));
        float aside = (box.Center - sight.Origin).ProjectOnPlane(sight.Direction).Length();
        Assert.True(aside < 0.15f, $"it stands {aside} m beside the mouse");
        NetworkObject copy = SeenBy(friend, model)!;
        Assert.True(Vector3.Distance(copy.Transform.Position, model.Transform.Position) < 0.01f);
        // The size is only known once the model is loaded, so the friend's copy has to come to the
        // same one.
        Assert.Equal(box.Size.X, copy.SceneObject.ColliderWorldBounds()!.Value.Size.X, 0.001f);
    }

    /// <summary>It is larger than the toys: in its full size it would hide two of them, or come behind them.</summary>
    [Theory]
    [InlineData(1050, 620)]
    [InlineData(620, 690)]
    [InlineData(400, 640)]
    public void A_found_model_stands_in_sight_where_it_was_put_on_a_full_table(int x, int y)
    {
        (World me, _) = StartTogether();
        In(me, () => LoadFirstScene(me));
        Drive(me, Find("3D models", "Model") + $"mouse \"{CardOf("Model")}\"\nwait 0.4\ndrag {x} {y} 0.8\nwait 3");
        Bounds box = ThingsOf(me).Single(static thing => thing is SketchfabNetworkObject).SceneObject.ColliderWorldBounds()!.Value;
        In(me, () =>
        {
            // The shared part over the whole area is how much of the model lies in the picture: at
            // least nine tenths.
            Rect area = WindowsInView.AreaSeenFrom(GameUtils.EyePose, box), picture = WindowsInView.Picture;
            Assert.InRange(area.SharedWith(picture) / area.Surface, 0.9f, 1);
            // Both are measured from the middle of the picture. The pixel 1050, 620 is (0.820,
            // 0.139) in viewport measure, so (0.320, -0.361) from the middle, in parts of the
            // picture's width and height.
            Vector2 middle = area.Middle - picture.Middle, mouse = (new Vector2(x / 1280f, 1 - y / 720f) - new Vector2(0.5f)) * picture.Size;
            Assert.InRange(Vector2.Distance(middle, mouse) / picture.Width, 0, 0.16f);
        });
    }

    /// <summary>
    /// The two ways to let go: a drag with the button held, and one click that takes the thing and
    /// another that puts it down.
    /// </summary>
    [Theory]
    [InlineData("drag 330 330 0.6")]
    [InlineData("keyboard MouseLeft 0.1\nwait 0.3\nkeyboard MouseLeft 0.1")]
    public void What_is_let_go_before_the_menu_stands_on_the_table(string letGo)
    {
        (World me, _) = StartTogether();
        In(me, () => GameSettings.Instance.SetEnablePlayMode(true));
        Drive(me, $"clear\nwait 1\nmouse 640 300\nwait 0.6\nmouseclick Inventory\nwait 0.6\nmouseclick A\nwait 1\n"
            + $"mouse \"{string.Format(k_slot, 1)}\"\nwait 0.4\n{letGo}\nwait 2");
        // Its origin may be up to 0.3 m above the table, which rules out both the floor and a
        // thing left hanging in the air before the menu.
        Assert.InRange(ThingsOf(me).Single().Transform.Position.Y, HomeRoom.TableTop.Y, HomeRoom.TableTop.Y + 0.3f);
    }

    [Fact]
    public void What_is_let_go_before_a_cushion_stands_on_the_seat()
    {
        (World me, _) = StartTogether();
        Drive(me, $"clear\nwait 1\nmouse 640 300\nwait 0.6\nmouseclick Inventory\nwait 0.6\nmouse \"{string.Format(k_slot, 1)}\"\nwait 0.4\ndrag 1000 300 0.8\nwait 2");
        Bounds box = In(me, () => ThingsOf(me).Single().SceneObject.ColliderWorldBounds(static part => !part.IsTrigger)!.Value);
        // The seat is 0.475 m high. Triggers are left out of the box, as they are larger than what
        // really stands there.
        Assert.True(MathF.Abs(box.Min.Y - 0.475f) < 0.01f && box.Center.X < 1.8f, $"it stands at {box}");
    }

    /// <summary>Held by its middle, its feet are seen beyond the edge.</summary>
    [Fact]
    public void What_is_let_go_at_the_near_edge_of_the_table_stays_on_it()
    {
        (World me, _) = StartTogether();
        // The horse is let go near the lower edge of the picture. Had it slipped off the table,
        // its foot would be far more than 3 cm too low.
        Drive(me, "clear\nwait 1\n" + Lines("mouse 640 300", "mouseclick Build", "mouseclick Characters", "mouse Horse") + "drag 560 640 0.6\nwait 2");
        Assert.Equal(HomeRoom.TableTop.Y, ThingsOf(me).Single().SceneObject.ColliderWorldBounds(static part => !part.IsTrigger)!.Value.Min.Y, 0.03f);
    }

    [Fact]
    public void A_click_that_slips_off_its_card_only_opens_the_window()
    {
        (World me, _) = StartTogether();
        // The button goes down and is not released yet: the slip has to happen between the press
        // and the release.
        Drive(me, "clear\nwait 1\n" + Find("Pictures", "Image") + $"mouse \"{CardOf("Image")}\"\nwait 0.5\nkeyboard MouseLeft down\nwait 0.1");
        Vector2 card = me.Desk.Position * new Vector2(1280, 720);
        // The desk counts from the bottom and the script from the top, so a card at 180 is reached
        // with 720 - 180 = 540. The invariant culture keeps a decimal point in the numbers.
        Drive(me, FormattableString.Invariant($"mouse {card.X + 45} {720 - card.Y} 0.1\nwait 0.6\nkeyboard MouseLeft up\nwait 1"));
        Assert.True(me.Find<ImportWindow>()!.SceneObject.IsActive);
        // The window opened, but the short slip of 45 pixels mustn't also have pulled the picture
        // out.
        Assert.Empty(ThingsOf(me));
    }

    [Fact]
    public void A_picture_that_is_dropped_on_the_menu_is_seen_beside_it()
    {
        (World me, _) = StartTogether();
        Drive(me, "clear\nwait 1");
        string picture = Path.Combine(ShelfFolder, "card.png");
        File.WriteAllBytes(picture, PictureFile.ToPng(20, 10, [.. Enumerable.Repeat((byte)200, 800)]));
        // This point lies on the open menu: 320 pixels from the left and 216 from the top.
        In(me, () => me.DropFile(picture, new Vector2(0.25f, 0.7f)));
        Run(3);
        NetworkObject dropped = Assert.Single(ThingsOf(me));
        Bounds box = dropped.SceneObject.ColliderWorldBounds()!.Value;
        Assert.All([box.Min, box.Max], corner =>
        {
            // The corners are drawn a tenth towards the middle, as a ray to the very corner could
            // pass by the box.
            Vector3 eyes = AutoFollowCamera.FindEyes(me).Position, inside = Vector3.Lerp(corner, box.Center, 0.1f);
            // The first thing hit on the way from the eyes has to be the picture itself. A menu
            // before it would be hit instead and fail the check.
            Assert.True(In(me, () => Sight.Raycast(me, new Ray(eyes, Vector3.Normalize(inside - eyes)), 10, out RayHit hit, Layers.k_pointable, Aim.s_canPointAt)
                && hit.SceneObject.GetAbove<NetworkObject>() == dropped));
        });
    }

    [Fact]
    public void A_picture_that_is_dropped_on_a_text_in_the_air_is_seen_beside_it()
    {
        (World me, _) = StartTogether();
        string picture = Path.Combine(ShelfFolder, "card.png");
        File.WriteAllBytes(picture, PictureFile.ToPng(20, 10, [.. Enumerable.Repeat((byte)200, 800)]));
        Drive(me, "clear\nwait 1\nmouse 640 300\nwait 0.6\nspawn TextLabel 0.1 1.7 1\ncall /Stage/TextLabel TextNetworkObject.SetText \"Goes\\non\\nand on\"\nwait 1");
        In(me, () =>
        {
            // The text is asked where it is seen, so the drop hits it even if the camera stands
            // elsewhere.
            Vector3 text = GameCamera.main.ToViewport(me.Find<TextNetworkObject>()!.Transform.Position);
            me.DropFile(picture, new Vector2(text.X, text.Y));
        });
        Run(3);
        In(me, () =>
        {
            // Seen from the eye and not in the room: two things can be apart in depth and still
            // hide each other.
            Rect[] seen = [.. ThingsOf(me).Select(static thing => WindowsInView.AreaSeenFrom(GameUtils.EyePose, thing.SceneObject.GetBelow<BoxCollider>()!))];
            Assert.False(seen[0].Touches(seen[1]), $"{seen[0]} {seen[1]}");
        });
    }

    /// <summary>From the table it is as large as one that hangs on a far wall.</summary>
    [Theory]
    [InlineData(900, 365)]
    [InlineData(480, 418)]
    public void A_picture_that_is_dropped_on_the_sofa_or_the_floor_can_be_looked_at(int x, int y)
    {
        (World me, _) = StartTogether();
        string picture = Path.Combine(ShelfFolder, "card.png");
        File.WriteAllBytes(picture, PictureFile.ToPng(20, 10, [.. Enumerable.Repeat((byte)200, 800)]));
        Drive(me, $"clear\nwait 1\nmouse 640 300\nwait 0.6\ndrop {picture} {x} {y}\nwait 2");
        NetworkObject dropped = Assert.Single(ThingsOf(me));
        float way = Vector3.Distance(AutoFollowCamera.FindEyes(me).Position, dropped.Transform.Position);
        // Neither right before the eyes nor beyond the room. The next check bounds how large it
        // looks: at 3 m it may be 0.3 to 0.6 m wide.
        Assert.InRange(way, 2, 6);
        Assert.InRange(dropped.SceneObject.ColliderWorldBounds()!.Value.Size.X / way, 0.1f, 0.2f);
    }

    [Fact]
    public void Pictures_that_are_dropped_on_a_cushion_stand_on_the_seat()
    {
        (World me, _) = StartTogether();
        string picture = Path.Combine(ShelfFolder, "card.png");
        File.WriteAllBytes(picture, PictureFile.ToPng(20, 10, [.. Enumerable.Repeat((byte)200, 800)]));
        // The second picture comes to the same point as the first, and the third 55 pixels to the
        // left of it. All of them must have their foot on the seat, so none may stand on another
        // or on the cushion.
        Drive(me, $"clear\nwait 1\nmouse 640 300\nwait 0.6\ndrop {picture} 985 300\nwait 2\ndrop {picture} 985 300\nwait 2\ndrop {picture} 930 300\nwait 2");
        Assert.All(ThingsOf(me), static thing => Assert.Equal(0.475f, thing.SceneObject.ColliderWorldBounds()!.Value.Min.Y, 0.02f));
    }

    /// <summary>Between the wall and the table there is no room for a large one.</summary>
    [Fact]
    public void A_picture_that_is_dropped_in_a_narrow_place_stands_there_and_is_smaller()
    {
        (World me, _) = StartTogether();
        string picture = Path.Combine(ShelfFolder, "card.png");
        // This one is higher for its width than the other cards: 20 × 15 × 4 = 1200 bytes.
        File.WriteAllBytes(picture, PictureFile.ToPng(20, 15, [.. Enumerable.Repeat((byte)200, 1200)]));
        Drive(me, $"clear\nwait 1\nmouse 640 300\nwait 0.6\ndrop {picture} 79 460\nwait 2");
        Vector3 seen = In(me, () => GameCamera.main.ToViewport(Assert.Single(ThingsOf(me)).Transform.Position));
        // It was dropped at 79, so it may go aside by 29 pixels to the left and 51 to the right.
        Assert.InRange(seen.X * 1280, 50, 130);
    }

    /// <summary>It is larger than the toys, and wherever it has room there it hides one of them or the picture on the floor.</summary>
    [Fact]
    public void A_model_that_is_dropped_on_a_full_table_stands_there_all_the_same()
    {
        (World me, _) = StartTogether();
        string model = Path.Combine(ShelfFolder, "box.glb"), picture = Path.Combine(ShelfFolder, "card.png");
        File.WriteAllBytes(model, In(me, () => ModelObjectTests.WriteBox(me, width: 1).ToBytes()));
        File.WriteAllBytes(picture, PictureFile.ToPng(20, 15, [.. Enumerable.Repeat((byte)200, 1200)]));
        In(me, () => LoadFirstScene(me));
        // The picture has to come first: on the floor it becomes one more thing that the model
        // would hide.
        Drive(me, Lines("mouse 640 300", "keyboard Tab", $"drop {picture} 200 380", $"drop {model} 500 650") + "wait 3");
        NetworkObject dropped = ThingsOf(me).Single(static thing => thing is SketchfabNetworkObject);
        // With no good place left, the rule that it stands on the table still holds, whatever it
        // hides.
        Assert.Equal(HomeRoom.TableTop.Y, dropped.SceneObject.ColliderWorldBounds()!.Value.Min.Y, 0.01f);
    }

    /// <summary>Nearer to the mouse there is room only behind the robot.</summary>
    [Fact]
    public void What_has_no_room_between_others_comes_to_where_most_of_it_is_seen()
    {
        (World me, _) = StartTogether();
        In(me, () => LoadFirstScene(me));
        // The horse goes in first and takes some of the room. The dragon is thus the last of the
        // things, which the next line relies on.
        Drive(me, Lines("mouse 640 300", "mouseclick Build", "mouseclick Characters", Pull("Horse"), "mouse \"Blue dragon\"", "drag 760 480 0.6") + "wait 1");
        SceneObject dragon = ThingsOf(me)[^1].SceneObject;
        Bounds box = dragon.ColliderWorldBounds(static part => !part.IsTrigger)!.Value;
        // Looks at 25 points in a grid of five by five through the middle of the box, out to two
        // thirds of its half size. For i = 7 that is 7 % 5 - 2 = 0 and 7 / 5 - 2 = -1: right below
        // the middle by a third. Parts of the dragon itself don't block the sight.
        int seen = In(me, () => Enumerable.Range(0, 25).Count(i => SightLine.IsClear(me, GameCamera.main.Transform.Position,
            box.Center + box.Extents * new Vector3(i % 5 - 2, i / 5 - 2, 0) / 3, part => !part.SceneObject.IsBelow(dragon))));
        // At least three fifths of the points have to be in clear sight.
        Assert.InRange(seen, 15, 25);
    }

    /// <summary>There the car has no room before it. A box around wings would hide half of the biplane and the owl, but hardly anything fills its corners.</summary>
    [Theory]
    [InlineData("Characters", "Blue dragon")]
    [InlineData("Airplanes", "Twin engine")]
    public void What_has_wings_stands_close_to_the_car_at_which_the_mouse_points(string page, string name)
    {
        (World me, _) = StartTogether();
        In(me, () => LoadFirstScene(me));
        Drive(me, Lines("mouse 640 300", "mouseclick Build", $"mouseclick {page}", $"mouse \"{name}\"", "drag 700 640 0.6") + "wait 1");
        Bounds box = ThingsOf(me)[^1].SceneObject.ColliderWorldBounds(static part => !part.IsTrigger)!.Value;
        // The mouse let go at 700, so it may stand up to 200 pixels to the right of that, but not
        // to the left.
        Assert.InRange(In(me, () => GameCamera.main.ToViewport(box.Center)).X * 1280, 700, 900);
    }

    /// <summary>Nobody would see what half of it looks like.</summary>
    [Theory]
    [InlineData(130, 650)]
    [InlineData(400, 690)]
    public void A_large_model_that_is_put_down_at_the_near_edge_of_the_table_stands_in_the_picture(int x, int y)
    {
        (World me, _) = StartTogether();
        string model = Path.Combine(ShelfFolder, "box.glb");
        File.WriteAllBytes(model, In(me, () => ModelObjectTests.WriteBox(me, width: 1).ToBytes()));
        In(me, () => LoadFirstScene(me));
        // The model is dropped farther back first. The mouse then takes hold of it at 268, 416 and
        // draws it to the edge, so it is the move that is tested and not the arrival.
        Drive(me, Lines("mouse 640 300", "keyboard Tab", $"drop {model} 300 560") + $"wait 2\nmouse 268 416\nwait 0.3\ndrag {x} {y} 0.8\nwait 2");
        Bounds box = ThingsOf(me).Single(static thing => thing is SketchfabNetworkObject).SceneObject.ColliderWorldBounds()!.Value;
        Rect area = In(me, () => WindowsInView.AreaSeenFrom(GameUtils.EyePose, box));
        // At least three quarters of what is seen of it have to lie inside the picture.
        Assert.InRange(In(me, () => area.SharedWith(WindowsInView.Picture)) / area.Surface, 0.75f, 1);
    }

    /// <summary>Too deep for the boards, it stands on the floor before them.</summary>
    [Theory]
    [InlineData(1170, 200, 0)]
    [InlineData(870, 262, 0.475f)]
    public void A_dragon_stands_before_the_shelf_or_on_the_seat_and_never_on_the_back_of_the_sofa(int x, int y, float ground)
    {
        (World me, _) = StartTogether();
        In(me, () => LoadFirstScene(me));
        Drive(me, Lines("mouse 640 300", "mouseclick Build", "mouseclick Characters", "mouse \"Pink dragon\"", $"drag {x} {y} 0.8") + "wait 2");
        // The ground is 0 for the floor and 0.475 for the seat. The back of the sofa would give a
        // higher foot than either.
        Assert.Equal(ground, ThingsOf(me)[^1].SceneObject.ColliderWorldBounds(static part => !part.IsTrigger)!.Value.Min.Y, 0.01f);
    }

    /// <summary>There the owl is in its way. Before that, it would come nearer by half a metre and hide it.</summary>
    [Fact]
    public void What_is_moved_a_little_in_the_last_row_stays_there()
    {
        (World me, _) = StartTogether();
        In(me, () => LoadFirstScene(me));
        // A move of just 35 pixels to the left and 5 up, with the horse of the first scene in the
        // hand.
        Drive(me, "mouse 935 375\nwait 0.3\ndrag 900 370 0.5\nwait 1.5");
        Vector3 place = me.Find<HorseCharacterController>()!.Transform.Position;
        Assert.True(place is { X: > 0.4f, Z: > 1.25f }, $"it stands at {place}");
    }

    /// <summary>It gave way to the thing in the hand.</summary>
    [Fact]
    public void What_is_new_stands_beside_the_menu_that_comes_back()
    {
        (World me, _) = StartTogether();
        Drive(me, Lines("mouse 640 300", "mouseclick Build", "mouseclick Characters", "mouse Horse", "drag 400 400 0.6") + "wait 2");
        In(me, () =>
        {
            Pose eyes = GameUtils.EyePose;
            Rect horse = WindowsInView.AreaSeenFrom(eyes, ThingsOf(me)[^1].SceneObject.ColliderWorldBounds(static part => !part.IsTrigger)!.Value);
            // The part of the horse's area that the menu covers: 0 when they lie side by side, and
            // at most half.
            Assert.InRange(WindowsInView.AreaSeenFrom(eyes, WindowsInView.Menu!).SharedWith(horse) / horse.Surface, 0, 0.5f);
        });
    }

    /// <summary>The table has no room. What came to the floor behind the menu instead, or to the feet of its user, nobody saw.</summary>
    [Theory]
    [InlineData(92, 692)]
    [InlineData(450, 600)]
    public void What_is_new_is_seen_beside_the_menu_when_the_table_is_full(int x, int y)
    {
        (World me, _) = StartTogether();
        In(me, () =>
        {
            // Four rows of ten owls fill the table. Number 23 is the fourth in the third row: x =
            // 3 × 0.2 - 0.9 = -0.3 and z = 2 × 0.24 - 0.36 = 0.12. The division has to stay one of
            // whole numbers, or the rows would slant.
            for (int i = 0; i < 40; i++)
                Figures.Owl.Spawn(HomeRoom.TableTop + new Vector3(i % 10 * 0.2f - 0.9f, 0, i / 10 * 0.24f - 0.36f), 180);
        });
        Drive(me, Lines("mouse 640 300", "mouseclick Build", "mouseclick Characters", "mouse Horse", $"drag {x} {y} 0.6") + "wait 2");
        In(me, () =>
        {
            Pose eyes = GameUtils.EyePose;
            Bounds box = ThingsOf(me)[^1].SceneObject.ColliderWorldBounds(static part => !part.IsTrigger)!.Value;
            Rect horse = WindowsInView.AreaSeenFrom(eyes, box);
            // Being clear of the menu isn't enough: a horse at the feet of its user would be so
            // too, but out of the picture.
            Assert.True(GameCamera.main.HasInPicture(box.Center), $"it stands at {box}");
            Assert.InRange(WindowsInView.AreaSeenFrom(eyes, WindowsInView.Menu!).SharedWith(horse) / horse.Surface, 0, 0.5f);
        });
    }

    /// <summary>Large ones, which are still read when the next ones come.</summary>
    [Theory]
    [InlineData(700, 500)]
    [InlineData(860, 150)]
    public void Pictures_that_come_together_have_a_place_of_their_own_in_their_order(int x, int y)
    {
        (World me, _) = StartTogether();
        In(me, () => LoadFirstScene(me));
        Run(2);
        // Taken before the first drop, so that the list holds toys and no pictures.
        NetworkObject[] toys = ThingsOf(me);
        string[] files = [.. Enumerable.Range(0, 20).Select(i => Path.Combine(ShelfFolder, $"{i:00}.png"))];
        // Each file is one pixel higher than the one before. The height is the mark by which a
        // picture is later matched to its file.
        for (int i = 0; i < files.Length; i++)
            File.WriteAllBytes(files[i], PictureFile.ToPng(800, 600 + i, [.. Enumerable.Repeat((byte)200, 800 * (600 + i) * 4)]));
        // Twelve files and then eight more after 0.3 s, so the second lot has to keep clear of
        // places that the first was promised.
        foreach (string[] drop in (string[][])[files[..12], files[12..]])
        {
            In(me, () => Array.ForEach(drop, file => me.DropFile(file, new Vector2(x / 1280f, 1 - y / 720f))));
            Run(0.3f);
        }
        Run(3);
        Bounds[] others = [.. toys.Select(static toy => toy.SceneObject.ColliderWorldBounds()!.Value)];
        // Sorted by the height of the texture, which brings back the order of the files: 600 is
        // the first and 619 the last.
        ImageNetworkObject[] pictures = [.. me.FindAll<ImageNetworkObject>().OrderBy(static picture => picture.Quad!.Material!.Texture!.Height)];
        Bounds[] boxes = [.. pictures.Select(static picture => picture.SceneObject.ColliderWorldBounds()!.Value)];
        Assert.Equal(files.Length, boxes.Length);
        // A box intersects itself, so exactly one hit means that it touches no other picture.
        Assert.All(boxes, box => Assert.Single(boxes, box.Intersects));
        Assert.All(boxes, box => Assert.DoesNotContain(others, box.Intersects));
        Vector3[] seen = In(me, () => pictures.Select(static picture => GameCamera.main.ToViewport(picture.Transform.Position)).ToArray());
        // Pairs each of the first twelve with the next, eleven pairs in all, as Zip ends with the
        // shorter list. The next one has to stand farther right, or begin a row that is lower by
        // more than 0.03 of the picture.
        Assert.All(seen[..12].Zip(seen[1..12]), static pair => Assert.True(pair.Second.X > pair.First.X || pair.Second.Y < pair.First.Y - 0.03f));
    }

    /// <summary>It looked at whoever made it, and does so again.</summary>
    [Theory]
    [InlineData(Others.None)]
    [InlineData(Others.Beside)]
    [InlineData(Others.Between)]
    public void What_somebody_made_comes_out_of_the_inventory_as_it_was(Others others)
    {
        string model = Path.Combine(ShelfFolder, "box.glb"), picture = Path.Combine(ShelfFolder, "card.png");
        (World me, World friend) = StartTogether();
        File.WriteAllBytes(model, In(me, () => ModelObjectTests.WriteBox(me).ToBytes()));
        File.WriteAllBytes(picture, PictureFile.ToPng(20, 10, [.. Enumerable.Repeat((byte)200, 800)]));
        var faults = new List<string>();
        // The first three slots are those from which the owl, the robot and the house are taken.
        // Each round fills the next one.
        int slot = 4;
        // Held as actions and run one at a time, as each needs the cleared table that the round
        // before leaves behind.
        foreach ((string name, Action make) in (ReadOnlySpan<(string, Action)>)
        [
            ("Text", () => Drive(me, Lines("mouseclick New", "mouseclick \"Text label\"", "type Hello", "keyboard Escape", "keyboard Escape"))),
            ("Group", () => MakeGroup(me)),
            ("Voxel model", () => Drive(me, Lines("mouseclick New", "mouseclick \"Voxel model\"", "mouseclick Create", "until 5 \"Grab Model\"",
                "mouseclick Box", "mouse 800 480", "drag 870 430", "keyboard Escape", "wait 0.5"))),
            ("Library model", () => Drop(me, model)),
            ("Picture", () => Drop(me, picture)),
        ])
        {
            make();
            NetworkObject made = ThingsOf(me)[^1];
            // The side that looks at its maker, level and in the thing's own frame. It stays valid
            // however the thing is turned when it comes back, and FindFault turns it into the room
            // again.
            Vector3 front = made.Transform.ToLocalDirection((In(me, () => GameCamera.main).Transform.Position - made.Transform.Position) with { Y = 0 });
            // The mouse points at the thing, F takes it up, and it is saved into the empty slot,
            // whose label carries its number in two digits.
            Drive(me, Lines("mouseclick New", $"mouse {PointOn(me, made)}", "keyboard F", "mouseclick Save", "mouseclick A",
                $"mouseclick \"{slot:00} Empty\""));
            // This clears the thing itself away too, so what is judged afterwards came out of the
            // inventory.
            Neighbour[] there = SetTable(me, others);
            Drive(me, FromSlot(slot));
            slot++;
            Run(0.8f);
            if (FindFault(me, friend, there, front) is { } fault)
                faults.Add($"{name}: {fault}");
            // What comes next has to be made on an empty table: MakeGroup takes the first two
            // things there for its own.
            Drive(me, "clear\nwait 1");
        }
        Assert.True(faults.Count == 0, string.Join("\n", faults));
    }

    /// <summary>That of the owl, which looks the other way than the group's frame.</summary>
    [Fact]
    public void A_group_shows_the_face_of_its_largest_thing()
    {
        (World me, _) = StartTogether();
        Drive(me, "clear\nwait 1");
        MakeGroup(me);
        VoxelPreview thumbnail = In(me, () => VoxelPreviewController.MakeThumbnail(ThingsOf(me)[^1].SceneObject))!;
        Assert.Equal((180f, -180f), (thumbnail.m_frontAngle, thumbnail.m_turnOfWhole));
    }

    /// <summary>
    /// Needs a room without other things, as it finds the owl and the robot as the first two in the
    /// list.
    /// </summary>
    private void MakeGroup(World me)
    {
        In(me, () => Figures.Owl.Spawn(HomeRoom.TableTop + new Vector3(0.1f, 0, 0), 198));
        In(me, () => Figures.Robot.Spawn(HomeRoom.TableTop + new Vector3(0.25f, 0, 0), 198));
        // Read after half a second, when both have settled, so that the clicks hit them where they
        // really stand.
        Run(0.5f);
        (Vector3 owl, Vector3 robot) = (ThingsOf(me)[0].Transform.Position, ThingsOf(me)[1].Transform.Position);
        Drive(me, Lines("mouseclick New", "mouseclick Group", $"mouseclick {Point(owl)}", $"mouseclick {Point(robot)}", "keyboard Escape"));

        // A point in the room, 5 cm above the foot so that it lies on the body. Commas divide the
        // three numbers, so each must be written with a decimal point.
        static string Point(Vector3 place) => FormattableString.Invariant($"{place.X},{place.Y + 0.05f},{place.Z}");
    }

    /// <summary>The page opens as it was left.</summary>
    /// <param name="back">So many pages.</param>
    private static string Build(string thing, int back, params ReadOnlySpan<string> on) =>
        string.Concat(((string[])["Build", .. Enumerable.Repeat("Back", back), .. on]).Select(button => $"mouseclick {button}\nwait 0.6\n"))
        + Pull($"\"{thing}\"");

    /// <summary>Leads a picture out of the menu into an empty room.</summary>
    private World StartWithPictureAt(int x, int y)
    {
        (World me, _) = StartTogether();
        // The room is cleared first, so the picture is the only thing in the world that is
        // returned, and callers may take it as number 0.
        Drive(me, $"clear\nwait 1\n{Find("Pictures", "Image")}mouse \"{CardOf("Image")}\"\nwait 0.4\ndrag {x} {y} 0.6\nwait 2");
        return me;
    }

    /// <summary>Where everything is let go.</summary>
    private static Ray SightThroughMouse(World me, float x = 900, float y = 560)
    {
        Camera eye = In(me, () => GameCamera.main);
        // The pixel as a point on a plane 1 m before the eye. For 900, 560 that is 900 / 640 - 1 =
        // 0.406 of the half width to the right, and 1 - 560 / 360 = -0.556 of the half height, so
        // below the middle.
        var seen = new Vector3((x / 640 - 1) * eye.HalfHeight * eye.Aspect, (1 - y / 360) * eye.HalfHeight, 1);
        return new Ray(eye.Transform.Position, Vector3.Normalize(eye.Transform.Rotation.Rotate(seen)));
    }

    /// <summary>
    /// Gives the things that were there with their places, for FindFault to compare with later. For
    /// None the table is only cleared and the list is empty.
    /// </summary>
    private Neighbour[] SetTable(World me, Others others)
    {
        Drive(me, "clear\nwait 1");
        if (others == Others.None)
            return [];
        In(me, () =>
        {
            LoadFirstScene(me);
            Vector3 pointed = FindPointed(me);
            // Measured from the point under the mouse: one owl 0.1 m to the right of it, or one on
            // each side with 0.24 m from middle to middle.
            foreach (float side in (float[])(others == Others.Beside ? [0.1f] : [-0.12f, 0.12f]))
                Figures.Owl.Spawn(pointed + new Vector3(side, 0, 0), 180);
        });
        // The places are noted after everything has settled, or FindFault would take the settling
        // for a push.
        Run(2);
        return Array.ConvertAll(ThingsOf(me), static thing => new Neighbour(thing, thing.Transform.Position));
    }

    /// <summary>On the table, for what is as high as most toys.</summary>
    private static Vector3 FindPointed(World me)
    {
        Ray sight = SightThroughMouse(me);
        // The point on the sight 7 cm above the table, put down onto it. Aimed at the table
        // itself, it would lie farther back than the middle of a toy under the mouse.
        return sight.At((HomeRoom.TableTop.Y + 0.07f - sight.Origin.Y) / sight.Direction.Y) with { Y = HomeRoom.TableTop.Y };
    }

    /// <summary>
    /// Gives the first fault found as a text, or null when there is none. Where it stands and looks
    /// is measured at once. Then five seconds pass, and only after them is it seen whether it
    /// stayed, stands upright and left its neighbours alone.
    /// </summary>
    private string? FindFault(World me, World friend, Neighbour[] there, Vector3? ownFront = null)
    {
        // What is new is found by leaving out the neighbours, so a thing that came twice or not at
        // all is a fault as well.
        NetworkObject[] things = [.. ThingsOf(me).Except(there.Select(static other => other.Thing))];
        if (things.Length != 1)
            return $"{things.Length} things came";
        NetworkObject thing = things[0];
        Ray sight = SightThroughMouse(me);
        Bounds box = thing.SceneObject.ColliderWorldBounds(static collider => !collider.IsTrigger)!.Value;
        Vector3 place = thing.Transform.Position, toMiddle = box.Center - sight.Origin, toUser = -toMiddle with { Y = 0 };
        bool drives = thing.Get<InputSocket>() is not null;
        // Pictures and panels are read from behind, and the wind blows away from the user.
        bool isRead = thing is ImageNetworkObject || thing.Get<NetView>()!.GetSpawnData() is { itemType: (int)ItemType.Tools };
        Vector3 front = isRead ? -thing.Transform.Forward : thing.Transform.Forward;
        // A front given by the caller goes before the one guessed from the kind of thing.
        if (ownFront is { } own)
            front = thing.Transform.ToWorldDirection(own);
        // How far the middle of its box is from the line through the mouse, whatever its distance
        // from the eye.
        float aside = toMiddle.ProjectOnPlane(sight.Direction).Length();
        float turn = front.AngleTo(toUser);
        // Time enough for something to tip over, roll away or press a neighbour aside. The place,
        // the box and the angle above stay those from before.
        Run(5);
        if (Array.Find(there, static other => Vector3.Distance(other.Place, other.Thing.Transform.Position) > 0.004f) is { } pushed)
            return $"it pushed what stood at {pushed.Place} to {pushed.Thing.Transform.Position}";
        if (Array.Find(there, other => Touches(thing, other.Thing)) is { } touched)
            return $"it touches what stands at {touched.Place}";
        // Up to 2 cm counts as under the mouse, and then the slow search is spared. Beyond that it
        // may be 4 cm worse than the best free place: with 0.12 as the least, 0.15 passes and 0.17
        // is a fault.
        if (aside > 0.02f && aside > FindLeastAside(sight, box, there, mayTurn: drives) + 0.04f)
            return $"it stands {aside:0.000} m beside the mouse, not {FindLeastAside(sight, box, there, mayTurn: drives):0.000}";
        // The rim of a film's bar isn't solid.
        if (thing.Transform.Up.Y < 0.97f || MathF.Abs(box.Min.Y - HomeRoom.TableTop.Y) > (thing is YoutubeNetworkObject ? 0.03f : 0.01f))
            return $"it doesn't stand: {thing.Transform.Up}, foot at {box.Min.Y:0.000}";
        // What went aside for others doesn't turn for that.
        if (turn > (thing.Get<I_KeyDriven>() is { FallsFromEdges: true } ? 95 : there.Length > 0 ? 45 : 30))
            return $"it looks {turn:0} degrees away from its user";
        // Compared with the place before the five seconds: by then it must already have come to
        // rest.
        if (Vector3.Distance(place, thing.Transform.Position) > 0.01f)
            return $"it went on to {thing.Transform.Position} from {place}";
        // The friend must have a copy at all, within a centimetre of this one and upright too.
        bool isShared = SeenBy(friend, thing) is { } copy && Vector3.Distance(copy.Transform.Position, thing.Transform.Position) < 0.01f && copy.Transform.Up.Y > 0.97f;
        return isShared ? null : "a friend sees it elsewhere";
    }

    /// <summary>
    /// Asks the physics and not the boxes around the whole things: those of turned or winged things
    /// overlap long before anything touches.
    /// </summary>
    private static bool Touches(NetworkObject thing, NetworkObject other)
    {
        // Balls and wheels don't fill their boxes.
        var slack = new Vector3(0.005f);
        var parts = new List<Bounds>();
        // The boxes of the single colliders as they would be without the turn of the thing. That
        // is why their middles are turned about its position below, and its rotation is handed to
        // the overlap test.
        thing.SceneObject.AddUnturnedBounds(parts, static collider => !collider.IsTrigger);
        Transform place = thing.Transform;
        var found = new Collider?[32];
        return parts.Any(part =>
        {
            // Each half size is made 5 mm smaller but stays at least 1 mm, so a thin part of 4 mm
            // doesn't come out negative.
            Vector3 middle = place.Position + place.Rotation.Rotate(part.Center - place.Position), half = Vector3.Max(part.Extents - slack, slack / 5);
            int count = thing.World.Physics.OverlapBox(middle, half, place.Rotation, found, Layers.k_solid, triggers: false);
            // Only the first count entries are of this search. Hits on the table or on the thing
            // itself don't matter, just those that belong to the other one.
            return found.Take(count).Any(near => near!.SceneObject.IsBelow(other.SceneObject));
        });
    }

    /// <summary>Where it would have room on the table, and be seen.</summary>
    /// <param name="mayTurn">When it is let go: then it needs room for that.</param>
    private static float FindLeastAside(Ray sight, Bounds box, Neighbour[] there, bool mayTurn)
    {
        // A thing that turns sweeps over its longer side both ways, so half sizes of 0.1 and 0.3
        // become 0.3 and 0.3. The height stays.
        if (mayTurn)
            box = box with { Extents = new Vector3(MathF.Max(box.Extents.X, box.Extents.Z)) { Y = box.Extents.Y } };
        Bounds[] others = Array.ConvertAll(there, static other =>
            other.Thing.SceneObject.ColliderWorldBounds(static collider => !collider.IsTrigger)!.Value);
        float least = float.MaxValue;
        // How far its middle can go from that of the table while the whole box stays on it. A half
        // width of 0.15 leaves 0.8 to each side. For a box larger than the table this is negative
        // and the loops don't run.
        Vector3 reach = new Vector3(0.95f, 0, 0.425f) - box.Extents;
        for (float x = -reach.X; x <= reach.X; x += 0.01f)
            for (float z = -reach.Z; z <= reach.Z; z += 0.01f)
            {
                // The middle is lifted by half the height, so the box that is tried stands on the
                // table.
                Bounds tried = box with { Center = HomeRoom.TableTop + new Vector3(x, box.Extents.Y, z) };
                var toMiddle = new Ray(sight.Origin, Vector3.Normalize(tried.Center - sight.Origin));
                // A place counts only if the box is free of the others and none of their boxes is
                // met by the ray from the eye through its middle.
                if (!others.Any(other => other.Intersects(tried) || other.Raycast(toMiddle, out _)))
                    least = MathF.Min(least, (tried.Center - sight.Origin).ProjectOnPlane(sight.Direction).Length());
            }
        // Without a free place this is still the largest float, and then no distance from the
        // mouse is a fault in FindFault.
        return least;
    }

    /// <param name="Place">Before something came.</param>
    private sealed record Neighbour(NetworkObject Thing, Vector3 Place);
}
