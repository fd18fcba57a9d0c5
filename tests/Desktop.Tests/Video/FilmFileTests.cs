using System.Diagnostics;
using Desktop.Graphics;
using Desktop.Recording;
using Desktop.Sound;
using Desktop.Window;
using Platform.Graphics;
using Platform.Video;

namespace Desktop.Tests.Video;

[Collection(WindowCollection.k_name)]
public sealed class FilmFileTests : WorldTest
{
    [Fact]
    public void The_window_is_filmed_in_real_time()
    {
        string path = Path.Combine(Path.GetTempPath(), $"brelun-recording-{Environment.ProcessId}.mp4");
        using var view = new GameView(new WindowOptions { IsHeadless = true, Width = 161, Height = 90 });
        using var mixer = new Mixer();
        World.CreateObject("Camera").Add<Camera>();
        using var recorder = new WindowRecorder(view, mixer, isHeard: false);
        recorder.Begin(path);
        var time = Stopwatch.StartNew();
        while (time.Elapsed.TotalSeconds < 1)
        {
            view.Draw(World);
            recorder.Take();
            Thread.Sleep(10);
        }
        recorder.End();
        double seconds = time.Elapsed.TotalSeconds;
        recorder.Finish();
        Assert.Equal([path], Directory.GetFiles(Path.GetTempPath(), Path.GetFileName(path) + "*"));

        var film = World.CreateObject("Film").Add<VideoPlayer>();
        film.Failed.Add(reason => Assert.Fail(reason));
        film.Open(path);
        Step(10);
        Assert.Equal((160, 90), (film.Width, film.Height));
        Assert.InRange(film.Length, 0.95, seconds + 0.1);
        File.Delete(path);
    }
}
