/*
 * Checks the pictures that a window gives to a film, and a whole recording from the window to the
 * file and back through VideoPlayer. The picture tests share Film, which reads one frame in a
 * chosen size as four bytes a point. They compare single bytes of it, mostly blue, because the
 * empty background has some blue while black edges and a red card have none.
 */
using System.Diagnostics;
using System.Numerics;
using Desktop.Graphics;
using Desktop.Recording;
using Desktop.Sound;
using Desktop.Window;
using Platform.Graphics;
using Platform.Maths;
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
        using var speakers = new Speakers(mixer);
        World.CreateObject("Camera").Add<Camera>();
        using var recorder = new WindowRecorder(view, mixer);
        var time = Stopwatch.StartNew();
        recorder.Begin(path);
        double begun = time.Elapsed.TotalSeconds;
        while (time.Elapsed.TotalSeconds < begun + 1)
        {
            speakers.MixWhatIsDue();
            view.Draw(World);
            recorder.Take();
            Thread.Sleep(10);
        }
        // A busy machine has neither drawn nor mixed since.
        Thread.Sleep(900);
        // Taken before End, while the other is taken after it and counts from before Begin. The
        // film's true length lies between the two, however slow the machine is.
        double shortest = time.Elapsed.TotalSeconds - begun;
        recorder.End();
        double longest = time.Elapsed.TotalSeconds;
        recorder.Finish(path);
        // The pattern also matches longer names that begin with the film's, so anything left
        // beside it by the recorder fails here.
        Assert.Equal([path], Directory.GetFiles(Path.GetTempPath(), Path.GetFileName(path) + "*"));

        var film = World.CreateObject("Film").Add<VideoPlayer>();
        film.Failed.Add(reason => Assert.Fail(reason));
        film.Open(path);
        Step(10);
        // The window is 161 wide, yet the film has 160: an odd side loses a point.
        Assert.Equal((160, 90), (film.Width, film.Height));
        Assert.InRange(film.Length, shortest - 0.1, longest + 0.1);
        File.Delete(path);
    }

    /// <summary>A film goes on in its first size when the window gets another.</summary>
    [Fact]
    public void The_picture_of_the_window_fits_into_another_size_between_black_edges()
    {
        using var view = new GameView(new WindowOptions { IsHeadless = true, Width = 80, Height = 80 });
        World.CreateObject("Camera").Add<Camera>();
        byte[] shown = Film(view, 80), wide = Film(view, 40);
        // The square picture shrinks to 40 by 40 in a film of 80 by 40, so it covers columns 20 to
        // 59 and the rest is black. Row 20 is the middle one.
        for (int x = 0; x < 80; x++)
            Assert.InRange(wide[4 * (80 * 20 + x) + 2] - (x is < 20 or >= 60 ? 0 : shown[4 * 80 * 40 + 2]), -8, 8);
        Assert.True(shown[4 * 80 * 40 + 2] > 20);
    }

    [Fact]
    public void Cards_before_the_camera_are_in_the_window_and_not_in_the_film()
    {
        const int middle = 4 * (80 * 40 + 40);
        using var view = new GameView(new WindowOptions { IsHeadless = true, Width = 80, Height = 80 });
        SceneObject eye = World.CreateObject("Camera");
        eye.Add<Camera>();
        SceneObject card = World.CreateObject("Card", eye);
        card.Transform.LocalPosition = new Vector3(0, 0, 1);
        card.Add<MeshRenderer>(quad => (quad.Mesh, quad.Material) = (Primitives.Quad, new Material(Shading.Unlit, new Colour(1, 0, 0))));
        // Byte 0 of a point is red and byte 2 is blue: the window shows the card, the film the
        // background behind it.
        byte[] film = Film(view, 80), window = view.Read(World);
        Assert.Equal([255, 0], [window[middle], window[middle + 2]]);
        Assert.True(film[middle + 2] > 20);
    }

    private byte[] Film(GameView view, int height)
    {
        byte[] picture = new byte[80 * height * 4];
        view.BeginFilm(80, height);
        // Refresh draws the frame that ReadFilm fetches, so it has to come after BeginFilm has set
        // the size.
        view.Refresh(World);
        view.ReadFilm(picture);
        return picture;
    }
}
