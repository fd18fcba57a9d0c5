using Brelun.Content;
using Brelun.Core;
using Brelun.Manipulation;
using Brelun.Physics;
using Brelun.PhysicsEditor;
using Brelun.Tests.Content;
using Brelun.UI;
using Brelun.VoxelEditor;
using Brelun.Xr;
using Platform.Graphics;
using Platform.Maths;
using Platform.Physics;
using static Brelun.Services.ServiceManager;

namespace Brelun.Tests.UI;

/// <summary>The program's window may be wide, low, small or upright.</summary>
public sealed class EveryShapeWindowTests : RoomTest
{
    public static readonly TheoryData<int, int> Shapes = new() { { 1280, 720 }, { 1920, 1080 }, { 800, 600 }, { 700, 700 }, { 600, 1000 }, { 1900, 560 } };

    /// <summary>At a desk, with the toys of the first start.</summary>
    private World Start(int width, int height)
    {
        World world = Start();
        In(world, () =>
        {
            foreach (NetworkObject thing in StageOf(world).GetChildren().Where(static thing => !thing.IsPartOfPerson).ToArray())
                thing.SceneObject.Destroy();
            (GameCamera.main.Aspect, GameCamera.main.Height) = ((float)width / height, height);
        });
        Drive(world, "mouse 640 300\nwait 0.3");
        In(world, () => TableScene.Build(StageOf(world)).Count());
        In(world, () => MainMenuManager.Instance.BringWindowAlong());
        Run(1);
        return world;
    }

    private static Beacon[] ToysIn(World world) =>
        [.. world.FindAll<Beacon>().Where(static beacon => beacon.GetOwner() is { } owner && owner.Get<StageCenterMarker>() is null)];

    [Theory]
    [MemberData(nameof(Shapes))]
    public void The_first_view_has_all_toys(int width, int height)
    {
        World world = Start(width, height);
        using World.Visit visit = world.Enter();
        Vector2 edge = new Vector2(GameCamera.main.Aspect, 1) * GameCamera.main.HalfHeight;
        Beacon[] toys = ToysIn(world);
        Assert.Equal(7, toys.Length);
        Assert.All(toys, toy =>
        {
            (Vector2 least, Vector2 most) = GameUtils.FindAreaInView(toy.GetBounds(), 1, toy.Transform);
            Assert.True(least.X > -edge.X && least.Y > -edge.Y && most.X < edge.X && most.Y < edge.Y, $"{toy.GetOwner()!.Name}: {least} to {most} of {edge}");
        });
    }

    /// <summary>It is held out before the eyes, and the menu hangs above it.</summary>
    [Theory]
    [MemberData(nameof(Shapes))]
    public void A_hand_presses_what_it_points_at(int width, int height)
    {
        World world = Start();
        In(world, () => (GameCamera.main.Aspect, GameCamera.main.Height) = ((float)width / height, height));
        Drive(world, "wait 0.5\nclick Settings\nwait 0.3\nclick Legal\nwait 0.3");
        MainMenuWindow menu = In(world, () => UIManager.Instance.GetMainMenu()!);
        Assert.Same(menu.m_legalPage, menu.m_pagesCentralWindow.GetCurrentActivePage());
    }

    [Theory]
    [MemberData(nameof(Shapes))]
    public void Windows_are_whole_and_upright(int width, int height)
    {
        World world = Start(width, height);
        using World.Visit visit = world.Enter();
        Vector3 place = UIManager.Instance.GetMainMenu()!.Transform.Position;
        GameManager.Instance.ShowDeveloperConsole(place);
        GameManager.Instance.ShowSceneToolsConsole(place);
        GameManager.Instance.ShowHandTuningConsole(place);
        // Its panel takes the other side if it would hide what it edits.
        SceneObject hidden = ToysIn(world).MinBy(toy => GameCamera.main.ToViewport(toy.Transform.Position).X)!.GetOwner()!;
        ServiceManager.Instance.StartEditingItem(hidden, isNewItem: false, (int)SERVICE_IDS.PHYSICS_EDIT);
        Run(3);
        UIWindow3D[] windows =
            [world.Find<DeveloperConsole>()!, world.Find<SceneToolsConsole>()!, world.Find<HandPhysicsTuningWindow>()!, world.Find<PhysicsEditorServiceEditPanel>()!];
        Assert.All(windows, window =>
        {
            Rect room = UIWindowBody.RoomOf(window.SceneObject);
            foreach (Vector2 corner in (ReadOnlySpan<Vector2>)[new(room.X, room.Y), new(room.MaxX, room.Y), new(room.X, room.MaxY), new(room.MaxX, room.MaxY)])
            {
                Vector3 seen = GameCamera.main.ToViewport(window.Transform.ToWorldPoint(new Vector3(corner, 0)));
                Assert.True(seen is { X: > 0 and < 1, Y: > 0 and < 1, Z: > 0 }, $"{window.SceneObject.Name}: a corner is seen at {seen}");
            }
            Assert.Equal(0, Vector3.Dot(window.Transform.Right, GameCamera.main.Transform.Up), 0.01f);
        });
    }

    [Theory]
    [MemberData(nameof(Shapes))]
    public void What_belongs_to_a_thing_hides_neither_toys_nor_windows(int width, int height)
    {
        World world = Start(width, height);
        In(world, () => GameSettings.Instance.SetEnablePlayMode(false));
        foreach (string thing in (string[])["Horse", "VoxelVolume"])
        {
            Drive(world, $"mouse /Stage/{thing}\nwait 0.5\nkeyboard F\nwait 0.6");
            In(world, () => AssertHidesNothing(UIWindowBody.GroundOf(Assert.Single(world.FindAll<EditModeContextMenu>()).SceneObject)!));
            Drive(world, "mouseclick Placement\nwait 0.6");
            In(world, () => AssertHidesNothing(UIWindowBody.GroundOf(Assert.Single(world.FindAll<TransformWindow>()).SceneObject)!));
            Drive(world, "keyboard Escape\nwait 0.6");
            Assert.True(In(world, () => UIManager.Instance.GetMainMenu()!.SceneObject.IsActiveInHierarchy));
        }
    }

    [Theory]
    [MemberData(nameof(Shapes))]
    public void What_one_writes_is_seen_as_a_whole_and_never_jumps(int width, int height)
    {
        World world = Start(width, height);
        In(world, () => GameSettings.Instance.SetEnablePlayMode(false));
        Drive(world, "mouseclick New\nwait 0.5\nmouseclick \"Text label\"\nwait 0.6");
        BoxCollider letters = world.Find<TextNetworkObject>()!.GetInteractible()!.GetBeacon()!.GetCollider();
        var service = In(world, () => (TextEditorService)ServiceManager.Instance.GetServiceById(SERVICE_IDS.TEXT_EDIT)!);
        Vector2? before = null;
        foreach (string word in "Hello everybody here, we meet at the lake and swim until it is dark. Then home.".Split(' '))
        {
            Drive(world, $"type \"{word} \"\nwait 0.1");
            Vector2 middle = In(world, AssertIsSeen);
            Assert.InRange(Vector2.Distance(middle, before ?? middle), 0, 0.15f);
            before = middle;
        }
        In(world, () => service.SetText("Hello"));
        In(world, () => service.SetSize(150));
        In(world, () => service.SetDepth(100));
        In(world, AssertIsSeen);

        Vector2 AssertIsSeen()
        {
            AssertHidesNothing(letters, slack: 0);
            Rect area = AreaOf(letters);
            Vector2 edge = WindowsInView.HalfPicture;
            Assert.True(area.X > -edge.X && area.Y > -edge.Y && area.MaxX < edge.X && area.MaxY < edge.Y, $"{service.GetText()}: {area} of {edge}");
            return new Vector2(area.X + area.Width / 2, area.Y + area.Height / 2);
        }
    }

    [Theory]
    [MemberData(nameof(Shapes))]
    public void Messages_are_whole_and_hide_neither_toys_nor_windows_nor_each_other(int width, int height)
    {
        World world = Start(width, height);
        foreach (string keys in (string[])["wait 0.1", "keyboard Tab\nwait 9"])
        {
            Drive(world, keys);
            In(world, () => FloatingTextManager.Instance.DisplayAll(["Scene saved", "This kind of file can't be shown. Pictures: PNG, JPEG, GIF."]));
            Run(0.4f);
            In(world, AssertCanBeRead);
            Run(1.4f);
            In(world, AssertCanBeRead);
        }

        void AssertCanBeRead()
        {
            Rect[] messages = [.. world.FindAll<FloatingText>().Select(AreaOf)];
            Assert.Equal(2, messages.Length);
            Assert.Equal(0, messages[0].SharedWith(messages[1]));
            Rect picture = Rect.Around(default, 2 * new Vector2(GameCamera.main.Aspect, 1) * GameCamera.main.HalfHeight);
            Rect[] others = [.. ToysIn(world).Select(static toy => toy.GetCollider()).Concat(WindowsInView.FindBodies(world)).Select(AreaOf)];
            Assert.All(messages, message =>
            {
                Assert.Equal(message.Width * message.Height, message.SharedWith(picture), 1e-5f);
                Assert.All(others, other => Assert.InRange(message.SharedWith(other), 0, message.Width * message.Height / 50));
            });
        }
    }

    [Theory]
    [MemberData(nameof(Shapes))]
    public void A_message_can_be_read_at_any_distance(int width, int height)
    {
        World world = Start(width, height);
        foreach (float distance in (float[])[0.4f, 1, 2])
            In(world, () =>
            {
                Transform eye = GameCamera.main.Transform;
                FloatingText text = world.Instantiate(FloatingTextManager.Instance.m_textPrefab).Get<FloatingText>()!;
                text.Transform.Position = eye.Position + eye.Forward * distance;
                text.InitializeWith("Locked", 2, distance, hasOwnPlace: true);
                float points = text.m_myText.m_size / distance * height / (2 * GameCamera.main.HalfHeight);
                Assert.True(points > 8.6f, $"{points} at {distance} m");
                text.SceneObject.Destroy();
            });
    }

    /// <summary>The message came first, and the word grows below it.</summary>
    [Fact]
    public void A_message_gives_way_to_a_word_that_is_written()
    {
        World world = Start(1280, 720);
        In(world, () => GameSettings.Instance.SetEnablePlayMode(false));
        Drive(world, "mouseclick New\nwait 0.5\nmouseclick \"Text label\"\nwait 0.8");
        In(world, () => FloatingTextManager.Instance.Display("A scene of last time<br>is in Inventory,<br>where everything is<br>that was kept"));
        Drive(world, "type \"Hello everybody\"\nwait 0.6");
        BoxCollider word = world.Find<TextNetworkObject>()!.GetInteractible()!.GetBeacon()!.GetCollider();
        In(world, () => Assert.Equal(0, AreaOf(world.Find<FloatingText>()!).SharedWith(AreaOf(word))));
    }

    [Fact]
    public void A_message_goes_along_when_the_program_moves_the_eyes_and_stays_when_its_reader_turns()
    {
        World world = Start(1280, 720);
        In(world, () => FloatingTextManager.Instance.Display("Scene saved"));
        Run(0.4f);
        Vector2 before = FindMessage();
        Pose home = world.Xr.Rig.Head, turned = new(home.Position + new Vector3(0.4f, 0, 0.2f), Rotation.FromEuler(30, -50, 0));
        In(world, () => CloseLook.MoveTo(world, turned));
        Run(0.1f);
        Assert.Equal(0, Vector2.Distance(before, FindMessage()), 0.02f);
        world.Xr.Rig.MoveTo(home);
        Run(0.1f);
        Assert.True(Vector2.Distance(before, FindMessage()) > 0.3f);

        Vector2 FindMessage() => In(world, () => AreaOf(world.Find<FloatingText>()!).Middle);
    }

    private static Rect AreaOf(FloatingText text) => WindowsInView.AreaSeenFrom(GameUtils.EyePose, text.m_ground.Mesh!.Bounds, text.m_ground.Transform);

    /// <param name="slack">So much of it may.</param>
    private static void AssertHidesNothing(BoxCollider part, float slack = 0.1f)
    {
        Rect room = AreaOf(part);
        IEnumerable<BoxCollider> others = [.. ToysIn(part.World).Select(static toy => toy.GetCollider()), .. WindowsInView.FindBodies(part.World)];
        Assert.All(others.Where(other => other != part), other => Assert.InRange(room.SharedWith(AreaOf(other)), 0, slack * room.Width * room.Height));
    }

    private static Rect AreaOf(BoxCollider box)
    {
        (Vector2 least, Vector2 most) = GameUtils.FindAreaInView(Bounds.FromSize(box.Center, box.Size), 1, box.Transform);
        return Rect.Between(least, most);
    }

    /// <summary>From wherever somebody sees the table.</summary>
    [Theory]
    [MemberData(nameof(Shapes))]
    public void A_new_model_begins_on_the_table_wholly_seen_and_nothing_is_before_it(int width, int height)
    {
        World world = Start(width, height);
        In(world, () => GameSettings.Instance.SetEnablePlayMode(false));
        foreach (string eyes in (string[])["", "head -0.3 1.6 0 12 24\n", "head 0.4 1.7 -0.1 -15 24\n"])
        {
            Drive(world, $"{eyes}wait 0.3");
            Vector3 home = world.Xr.Rig.Head.Position;
            Drive(world, "mouseclick New\nwait 0.5\nmouseclick \"Voxel model\"\nwait 0.8");
            In(world, () =>
            {
                BoxCollider space = world.Find<VoxelCreatorController>()!.Get<Interactible>()!.GetBeacon()!.GetCollider();
                Vector3 middle = space.WorldBounds.Center, eye = GameCamera.main.Transform.Position, toTable = middle - HomeRoom.TableTop;
                Assert.True(MathF.Abs(toTable.X) < 0.94f && MathF.Abs(toTable.Z) < 0.41f
                    && space.WorldBounds.Min.Y - HomeRoom.TableTop.Y is > 0 and < 0.01f, $"it is {toTable} from the table");
                Rect drawn = AreaOf(space), picture = WindowsInView.Picture;
                Assert.Equal(1, drawn.SharedWith(picture) / (drawn.Width * drawn.Height), 0.001f);
                Assert.All(WindowsInView.FindBodies(world), window => Assert.InRange(drawn.SharedWith(AreaOf(window)), 0, drawn.Width * drawn.Height / 40));
                Assert.All(ToysIn(world).Select(static toy => toy.GetCollider()).Where(toy => toy != space
                    && Vector3.Distance(toy.WorldBounds.Center, eye) < Vector3.Distance(middle, eye)),
                    toy => Assert.InRange(drawn.SharedWith(AreaOf(toy)), 0, drawn.Width * drawn.Height / 40));
            });
            Drive(world, "keyboard Escape\nwait 1");
            Assert.Equal(0, Vector3.Distance(home, world.Xr.Rig.Head.Position), 0.001f);
        }
    }

    [Fact]
    public void What_one_draws_stays_in_sight_when_the_window_gets_another_shape()
    {
        World world = Start(1270, 394);
        In(world, () => GameSettings.Instance.SetEnablePlayMode(false));
        Drive(world, "mouseclick New\nwait 0.5\nmouseclick \"Voxel model\"\nwait 1\nmouseclick Create\nuntil 5 \"Grab Model\"\nwait 1.5");
        foreach ((int width, int height) in ((int, int)[])[(1270, 394), (1280, 720), (800, 600)])
        {
            In(world, () => (GameCamera.main.Aspect, GameCamera.main.Height) = ((float)width / height, height));
            Run(1.5f);
            In(world, () =>
            {
                Rect drawn = AreaOf(world.Find<VoxelEditorService>()!.EditedVolume!.Hitbox);
                SceneObject panel = PlayerManager.Instance.GetLocalPlayer()!.GetCurrentlyShowingUI()!;
                Assert.Equal(drawn.Surface, drawn.SharedWith(WindowsInView.Picture), 1e-3f);
                Assert.All(UIBeforeCamera.FindAreas(world).Append(WindowsInView.AreaOf(panel)), window => Assert.Equal(0, drawn.SharedWith(window), 1e-3f));
                Assert.True(drawn.Height > 0.5f * GameCamera.main.HalfHeight, $"{drawn}");
            });
        }
    }

    /// <summary>It is as wide as four toys, and the menu hides the free part of the table.</summary>
    [Theory]
    [MemberData(nameof(Shapes))]
    public void A_dropped_model_is_seen_and_hides_nothing(int width, int height)
    {
        World world = Start(width, height);
        BoxCollider model = DropBox(world, "700 450");
        In(world, () =>
        {
            Assert.True(PartInSight(model) > 0.7f);
            SceneObject own = world.Find<SketchfabNetworkObject>()!.SceneObject;
            Assert.All(ToysIn(world).Select(static toy => toy.GetCollider()).Where(toy => toy != model), toy =>
                Assert.True(SightLine.IsClear(world, GameUtils.EyePose.Position, toy.WorldBounds.Center, collider => collider.SceneObject.IsBelow(own))));
        });
    }

    /// <summary>On the table there is room for it only behind the menu.</summary>
    [Fact]
    public void A_large_model_that_is_dropped_among_the_first_toys_is_seen_whole()
    {
        World world = Start(1280, 720);
        BoxCollider model = DropBox(world, "640 360", width: 1);
        In(world, () => Assert.Equal(1, PartInSight(model), 0.01f));
    }

    private BoxCollider DropBox(World world, string place, float width = 2)
    {
        string file = Path.GetTempFileName();
        File.WriteAllBytes(file, In(world, () => ModelObjectTests.WriteBox(world, width: width).ToBytes()));
        Drive(world, $"drop {file} {place}\nwait 4");
        File.Delete(file);
        return In(world, () => world.Find<SketchfabNetworkObject>()!.Get<Interactible>()!.GetBeacon()!.GetCollider());
    }

    /// <summary>What of a thing is in the picture, and behind no window.</summary>
    private static float PartInSight(BoxCollider thing)
    {
        Rect area = AreaOf(thing);
        return (area.SharedWith(WindowsInView.Picture) - WindowsInView.FindBodies(thing.World).Sum(window => area.SharedWith(AreaOf(window)))) / area.Surface;
    }

    [Fact]
    public void A_narrow_picture_stands_before_no_toy()
    {
        World world = Start(1280, 720);
        BoxCollider horse = In(world, () =>
        {
            Interactible thing = world.Find<HorseCharacterController>()!.Get<Interactible>()!;
            foreach (Beacon toy in ToysIn(world).Where(toy => toy != thing.GetBeacon()))
                toy.GetOwner()!.Get<Interactible>()!.DespawnRequest();
            thing.LocalTranslateTo(GameUtils.WorldToStagePoint(HomeRoom.TableTop + new Vector3(0, 0, 0.22f)));
            thing.LocalRotateTo(Rotation.FromEuler(0, 90, 0));
            return thing.GetBeacon()!.GetCollider();
        });
        Run(0.5f);
        string file = Path.GetTempFileName();
        File.WriteAllBytes(file, PictureFile.ToPng(4, 60, [.. Enumerable.Repeat((byte)255, 4 * 60 * 4)]));
        for (int x = 600; x <= 760; x += 20)
        {
            Drive(world, $"drop {file} {x} 520\nwait 1.5");
            In(world, () =>
            {
                Interactible picture = Assert.Single(world.FindAll<ImageNetworkObject>()).Get<Interactible>()!;
                Rect seen = AreaOf(horse), middle = Rect.Around(seen.Middle, seen.Size * 0.6f);
                Assert.InRange(AreaOf(picture.GetBeacon()!.GetCollider()).SharedWith(middle), 0, middle.Surface / 20);
                picture.DespawnRequest();
            });
            Run(0.2f);
        }
        File.Delete(file);
    }

    [Theory]
    [MemberData(nameof(Shapes))]
    public void A_model_that_is_edited_stands_free_and_large(int width, int height)
    {
        World world = Start(width, height);
        In(world, () => GameSettings.Instance.SetEnablePlayMode(false));
        Vector3 home = world.Xr.Rig.Head.Position;
        Drive(world, "mouse /Stage/VoxelVolume\nwait 0.5\nkeyboard F\nwait 0.6\nmouseclick \"Edit Model\"\nwait 1.5\nmouse /Stage/VoxelVolume\nwait 0.3");
        In(world, () =>
        {
            Rect model = AreaOf(world.Find<VoxelEditorService>()!.EditedVolume!.Hitbox);
            SceneObject panel = PlayerManager.Instance.GetLocalPlayer()!.GetCurrentlyShowingUI()!;
            Rect[] cards = [.. UIBeforeCamera.FindAreas(world)];
            Vector3 hand = GameCamera.main.Transform.ToLocalPoint(world.Xr.Rig.Right.Pose.Position);
            Assert.Equal(2, cards.Length);
            Assert.All(cards.Append(WindowsInView.AreaOf(panel)), hidden => Assert.Equal(0, hidden.SharedWith(model)));
            Assert.All(cards, card => Assert.Equal(0, card.SharedWith(new Rect(hand.X / hand.Z, hand.Y / hand.Z, 0.01f, 0.01f))));
            Assert.True(model.Height > 0.4f * GameCamera.main.HalfHeight, $"{model}");
        });
        Drive(world, "keyboard Escape\nwait 1");
        Assert.Equal(0, Vector3.Distance(home, world.Xr.Rig.Head.Position), 0.001f);
    }
}
