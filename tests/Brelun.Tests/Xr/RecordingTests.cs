using Brelun.UI;
using Brelun.Xr;
using Platform.Storage;
using Platform.Video;

namespace Brelun.Tests.Xr;

public sealed class RecordingTests : RoomTest
{
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_film_goes_into_the_album_or_stays_where_the_text_says(bool isAlbumWritable)
    {
        string folder = Directory.CreateTempSubdirectory("brelun-films").FullName, album = Path.Combine(folder, "Videos", "brelun");
        try
        {
            if (!isAlbumWritable)
                File.WriteAllText(Path.Combine(folder, "Videos"), "No folder");
            World world = Start(data: DataFolder.Open(Path.Combine(folder, "data")));
            var recorder = new TestRecorder();
            world.SetService<I_ViewRecorder>(recorder);
            world.SetService(new FilmAlbum { Folder = album });
            In(world, () => GameCamera.Instance.ToggleVideoCapture());
            Run(0.5f);
            In(world, () => GameCamera.Instance.ToggleVideoCapture());
            Run(0.5f);
            string name = Path.GetFileName(recorder.Path), expected = Path.Combine(isAlbumWritable ? album : Path.Combine(folder, "data"), name);
            Assert.Matches(@"^BrelunVideo_\d+\.mp4$", name);
            Assert.Equal([expected], Directory.GetFiles(folder, "*.mp4", SearchOption.AllDirectories));
            Assert.Contains(expected, Drive(world, "texts"));
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    private sealed class TestRecorder : I_ViewRecorder
    {
        internal string Path { get; private set; } = "";

        public void Begin(string path) => Path = path;
        public void End() { }
        public void Finish() => File.WriteAllText(Path, "A film");
    }
}
