using Brelun.UI;
using Platform.Storage;
using Platform.Video;

namespace Brelun.Tests.Menus;

/// <summary>The clips of the tutorials: six seconds here, with something to read from 1 to 2.5 s.</summary>
public sealed class LessonTests : RoomTest
{
    private const string k_hello = "1\n00:00:01,000 --> 00:00:02,500\nHello\n\n";

    private static readonly Lazy<ShippedFiles> s_shipped = new(() =>
    {
        string root = Directory.CreateTempSubdirectory("brelun-shipped").FullName, lessons = Directory.CreateDirectory(Path.Combine(root, "lessons")).FullName;
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Directory.Delete(root, recursive: true);
        foreach (string name in (string[])["take", "resize", "remove"])
        {
            File.Copy(TestFilm.Beeps, Path.Combine(lessons, $"{name}.mp4"));
            File.WriteAllText(Path.Combine(lessons, $"{name}.srt"), k_hello);
        }
        return new ShippedFiles(root);
    });

    [Fact]
    public void Subtitles_are_read_as_far_as_they_make_sense()
    {
        SubtitleBlock block = Assert.Single(SRTParser.Load(k_hello));
        Assert.Equal((1, 1.0, 2.5, 1.5, "Hello\r\n"), (block.Index, block.From, block.To, block.Length, block.Text));
        Assert.Equal(["one\r\ntwo\r\n", "the last"],
            SRTParser.Load("noise\r\n 7 \r\nno times\r\n0:0:1 --> 0:0:2\r\none\r\ntwo\r\n\r\n\r\n8\r\n0:0:3.5 --> 0:0:4\r\nthe last")
                .Select(read => read.Text));
        Assert.Empty(SRTParser.Load(""));

        var parser = new SRTParser(k_hello);
        Assert.Equal(["", "Hello\r\n", "", "Hello\r\n"], ((double[])[0.5, 1.2, 2.5, 1]).Select(time => parser.GetForTime(time).Text));
    }

    [Fact]
    public void A_clip_can_be_paused_sought_and_left()
    {
        World world = Start(shipped: s_shipped.Value);
        Assert.Contains("What would you like to learn?", Drive(world, "click Tutorials\nwait 0.2\ntexts"));
        Assert.DoesNotContain("Hello", Drive(world, "click \"Take and throw\"\nwait 0.5\ntexts"));
        Assert.Contains("Hello", Drive(world, "wait 0.9\ntexts"));
        VideoPlayer player = world.Find<VideoPlayer>()!;
        double time = player.Time;
        Drive(world, "click Pause\nwait 1");
        Assert.InRange(player.Time, time, time + 0.3);
        Assert.DoesNotContain("Hello", Drive(world, "click Play\nwait 1.5\ntexts"));

        UISlider3D slider = player.SceneObject.GetBelow<UISlider3D>()!;
        Drive(world, $"click Pause\naim right \"{slider.SceneObject.Path}\"\nwait 0.2\npress right select\nwait 0.1");
        Assert.InRange(slider.GetValue(), 0.4f, 0.6f);
        Assert.Equal(slider.GetValue() * player.Length, player.Time, 0.001);
        Assert.Contains("What would you like to learn?", Drive(world, "click Stop\nwait 0.2\ntexts"));
        Drive(world, "click \"Remove a thing\"\nwait 0.5\nclick Inventory\nwait 0.2");
        Assert.Null(world.Find<VideoPlayer>());
    }

    [Fact]
    public void A_clip_that_is_still_being_made_plays_once_it_is_there()
    {
        string root = Directory.CreateTempSubdirectory("brelun-shipped").FullName;
        try
        {
            World world = Start(shipped: new ShippedFiles(root));
            Assert.Contains("This film is still being made", Drive(world, "click Tutorials\nwait 0.2\nclick \"Take and throw\"\nwait 2\ntexts"));
            Directory.CreateDirectory(Path.Combine(root, "lessons"));
            File.Copy(TestFilm.Beeps, Path.Combine(root, "lessons/take.mp4"));
            Assert.DoesNotContain("still being made", Drive(world, "wait 2\ntexts"));
            Assert.True(world.Find<VideoPlayer>()!.IsPlaying);
        }
        finally
        {
            Directory.Delete(root, recursive: true);
        }
    }

    /// <summary>The pointer stays on the thing, as one looks at what one has done.</summary>
    [Fact]
    public void Who_has_done_what_a_step_tells_is_praised()
    {
        string root = Directory.CreateTempSubdirectory("brelun-shipped").FullName, items = Path.Combine(root, "RuntimeAssets/dat/items");
        Directory.CreateDirectory(items);
        World maker = Start();
        Component horse = SpawnToy<NetworkObject>(maker, ToysItems.Horse, Vector3.UnitY);
        File.WriteAllBytes(Path.Combine(items, "tutorial_item.dat"), In(maker, () =>
        {
            Assert.True(PersistenceManager.Instance.BuildDataSave(horse.SceneObject, out DataSave save));
            return FileStorageManager.SerializeObject(save);
        }));
        World world = Start(isFirstStart: true, shipped: new ShippedFiles(root));
        Drive(world, "mouse 640 300\nwait 0.6\nmouseclick Yes\nwait 2");
        const string take = "mouse /Stage/Horse\nwait 0.5\nkeyboard MouseLeft down\nwait 0.5\n", letGo = "\nkeyboard MouseLeft up\nuntil 1 \"Well done!\"";
        Drive(world, $"{take}mouse 900 450 0.5{letGo}");
        // As if thrown across the room.
        In(world, () => world.FindObject("/Stage/Horse")!.Transform.Position += 3 * Vector3.UnitX);
        Drive(world, "until 5 \"Change its size\"\nwait 2");
        Drive(world, $"{take}keyboard RightBracket 0.5{letGo}");
        Assert.False(StageOf(world).State.HasUnsavedWork);
        Directory.Delete(root, recursive: true);
    }

    [Fact]
    public void Each_step_of_the_first_start_shows_its_clip_which_can_be_seen_again_or_left()
    {
        World world = Start(isFirstStart: true, shipped: s_shipped.Value);
        Log.Expect("Can't find file");
        Drive(world, "click Yes\nwait 1.4");
        Assert.Contains("Hello", Drive(world, "texts"));
        VideoPlayer player = world.Find<VideoPlayer>()!;
        Drive(world, "wait 5.5");
        Assert.False(player.IsPlaying);
        Drive(world, "click Replay\nwait 1");
        Assert.True(player.IsPlaying);
        Assert.InRange(player.Time, 0.5, 1.5);
        foreach (string next in (string[])["Change its size", "Remove a thing"])
        {
            Assert.Contains(next, Drive(world, "click Next\nwait 0.5\ntexts"));
            Assert.True(Assert.Single(world.FindAll<VideoPlayer>()).IsPlaying);
        }
        Drive(world, "click Next\nwait 0.5");
        Assert.Empty(world.FindAll<VideoPlayer>());
    }

    [Fact]
    public void A_help_button_plays_its_clip_and_closes_when_that_ends()
    {
        World world = Start(shipped: s_shipped.Value);
        Template page = Ui.Part<UIWindow3D>("Page", static (_, ui) => ui.Help(TooltipID.TUTORIAL_MOVE, hasClip: true));
        TutorialTooltipWidget help = In(world, () => world.Instantiate(page).GetBelow<TutorialTooltipWidget>()!);
        In(world, help.ShowPopup);
        Run(1.4f);
        Assert.True(world.Find<VideoPlayer>()!.IsPlaying);
        Run(6);
        Assert.Null(world.Find<VideoPlayer>());
        Assert.False(help.m_popupMenu.IsActive);
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0)]
    public void Only_a_clip_that_ends_says_so(bool isLooping, int expected)
    {
        World world = Start(shipped: s_shipped.Value);
        int ends = 0;
        VideoTooltip tooltip = In(world, () =>
            world.CreateObject("Help").Add<VideoTooltip>(help => (help.m_tooltipID, help.m_looping) = (TooltipID.TUTORIAL_MOVE, isLooping)));
        tooltip.SetOnVideoStopCallback(() => ends++);
        Run(7);
        Assert.Equal((expected, isLooping), (ends, world.Find<VideoPlayer>()!.IsPlaying));
    }
}
