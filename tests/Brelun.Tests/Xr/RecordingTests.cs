using Brelun.Xr;
using Platform.Storage;
using Platform.Video;

namespace Brelun.Tests.Xr;

public sealed class RecordingTests : RoomTest
{
    private readonly string m_folder = Directory.CreateTempSubdirectory("brelun-films").FullName;
    private TestRecorder m_recorder = new();

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_film_goes_into_the_album_or_stays_where_the_text_says(bool isAlbumWritable)
    {
        if (!isAlbumWritable)
            File.WriteAllText(Path.Combine(m_folder, "Videos"), "No folder");
        World world = StartWithRecorder();
        In(world, () => GameCamera.Instance.ToggleVideoCapture());
        Run(0.5f);
        In(world, () => GameCamera.Instance.ToggleVideoCapture());
        Run(0.5f);
        string name = Path.GetFileName(m_recorder.Path), expected = Path.Combine(m_folder, isAlbumWritable ? "Videos/brelun" : "data", name);
        Assert.Matches(@"^BrelunVideo_\d+\.mp4$", name);
        Assert.Equal([expected], Directory.GetFiles(m_folder, "*.mp4", SearchOption.AllDirectories));
        Assert.All([Path.GetDirectoryName(expected)!, name], part => Assert.Contains(part, Drive(world, "texts")));
    }

    [Fact]
    public void The_menu_ends_what_the_first_window_began_and_can_begin_anew_after_a_failure()
    {
        World world = StartWithRecorder(isFirstStart: true);
        m_recorder.HasRoom = false;
        Log.Expect("The view can't be recorded: No space left");
        Drive(world, "click \"Record a video\"\nclick No\nuntil 5 Mode\nclick Mode\nwait 0.2");
        MainMenuWindow menu = world.Find<MainMenuWindow>()!;
        Assert.True(menu.m_videoCaptureIcon.IsActive);
        Assert.Contains("Capture error", Drive(world, "click \"Stop recording\"\nwait 0.2\ntexts"));
        Assert.False(menu.m_videoCaptureIcon.IsActive);
        Drive(world, "click \"Record a video\"\nuntil 5 \"Stop recording\"");
        m_recorder.HasRoom = true;
    }

    [Fact]
    public void Whoever_films_sees_it_whatever_is_open_and_ends_it_there()
    {
        World world = StartWithRecorder();
        In(world, () => TableScene.Build(StageOf(world)).Count());
        Drive(world, "mouse 640 300\nwait 1");
        In(world, () => GameCamera.Instance.ToggleVideoCapture());
        foreach (string way in (ReadOnlySpan<string>)["wait 0.5", "mouse /Stage/Horse\nwait 0.5\nkeyboard F\nwait 1", "keyboard F\nkeyboard F1\nwait 0.5"])
            Assert.Contains("Recording", Drive(world, way + "\ntexts"));
        Drive(world, "keyboard F1\nmouseclick Recording\nwait 0.5");
        Assert.False(In(world, () => GameCamera.Instance.IsCapturing));
        Assert.DoesNotContain("Recording", Drive(world, "texts"));
    }

    [Fact]
    public void A_film_that_can_t_go_on_ends_at_once_and_that_of_last_time_comes_into_the_album()
    {
        m_recorder = new TestRecorder { Unfinished = ["Old.mp4"] };
        World world = StartWithRecorder();
        Run(5.5f);
        Assert.Contains("A film of last time", Drive(world, "texts"));
        In(world, () => GameCamera.Instance.ToggleVideoCapture());
        Run(2);
        m_recorder.Halt = "The disk is full";
        Step(3);
        Assert.Contains("The disk is full", Drive(world, "texts"));
        Run(1);
        Assert.False(In(world, () => GameCamera.Instance.IsCapturing));
        Assert.Equal(2, Directory.GetFiles(Path.Combine(m_folder, "Videos/brelun")).Length);
    }

    [Fact]
    public void Who_films_from_the_start_on_has_the_film_of_last_time_afterwards()
    {
        m_recorder = new TestRecorder { Unfinished = ["Old.mp4"] };
        World world = StartWithRecorder();
        In(world, () => GameCamera.Instance.ToggleVideoCapture());
        Run(6);
        Assert.False(Directory.Exists(Path.Combine(m_folder, "Videos/brelun")));
        In(world, () => GameCamera.Instance.ToggleVideoCapture());
        Run(6);
        Assert.Equal(2, Directory.GetFiles(Path.Combine(m_folder, "Videos/brelun")).Length);
    }

    public override void Dispose()
    {
        base.Dispose();
        Directory.Delete(m_folder, recursive: true);
    }

    private World StartWithRecorder(bool isFirstStart = false) =>
        Start(isFirstStart: isFirstStart, data: DataFolder.Open(Path.Combine(m_folder, "data")), prepare: world =>
    {
        world.SetService<I_ViewRecorder>(m_recorder);
        world.SetService(new FilmAlbum { Folder = Path.Combine(m_folder, "Videos", "brelun") });
    });

    private sealed class TestRecorder : I_ViewRecorder
    {
        internal string Path { get; private set; } = "";
        internal bool HasRoom { get; set; } = true;

        internal string[] Unfinished { get; init; } = [];
        public string? Halt { get; internal set; }

        public void Begin(string path) => Path = path;
        public void End() => Halt = null;
        public IReadOnlyList<string> FindUnfinished(string folder) => [.. Unfinished.Select(name => System.IO.Path.Combine(folder, name))];

        public void Finish(string path)
        {
            if (!HasRoom)
                throw new FilmException("No space left");
            File.WriteAllText(path, "A film");
        }
    }
}
