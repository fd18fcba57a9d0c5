using Brelun.Core;
using Brelun.Xr;
using Desktop.Graphics;
using Desktop.Window;
using Platform.Graphics;
using Platform.Scene;
using SkiaSharp;

namespace App;

/// <summary>
/// "brelun album DIR [NAME]": takes the pictures of the README and the manual, or those with such a name. Each has a script that
/// uses the program as a person would: a ".scene" ends with "take", and a ".film" is filmed from there on.
/// </summary>
internal sealed class AlbumCommand : IDisposable
{
    private const string k_scene = ".scene", k_film = ".film";

    /// <summary>How good pictures are, from 0 to 100.</summary>
    private const int k_quality = 88;

    private const int k_rate = 24, k_stepsOfPicture = 3;

    private readonly GameView m_view = new(new WindowOptions { IsHeadless = true });

    internal static int Run(string folder, string wanted)
    {
        using var album = new AlbumCommand();
        string[] scripts = [.. typeof(AlbumCommand).Assembly.GetManifestResourceNames().Where(name => Path.GetExtension(name) is k_scene or k_film
            && name.Contains(wanted, StringComparison.OrdinalIgnoreCase))];
        if (scripts.Length == 0)
            Console.Error.WriteLine($"Nothing is called {wanted}");
        return scripts.Length > 0 && Renewal.Renew(folder, draft => Array.ForEach(scripts, script => album.Make(script, draft))) == 0 ? 0 : 1;
    }

    public void Dispose() => m_view.Dispose();

    private void Make(string script, string folder)
    {
        string file = Path.Combine(folder, Path.ChangeExtension(script, ".webp"));
        bool isFilm = Path.GetExtension(script) == k_film;
        // A single picture is drawn larger, for soft edges. A film has too many for that.
        (int width, int height, int enlarged) = isFilm ? (960, 540, 1) : (1600, 900, 2);
        m_view.Window.Resize(width * enlarged, height * enlarged);
        IEnumerable<byte[]> pictures = Play(script).Select(shot => shot.Take(m_view, width, height));
        if (isFilm)
            FilmWriter.Write(pictures, width, height, file, k_rate);
        else
            Save(pictures.First(), width, height, file);
    }

    /// <summary>Draws what the program photographs by itself, as it does for a saved scene: without a window nobody else would.</summary>
    private void DrawPhotographs(World world)
    {
        using World.Visit visit = world.Enter();
        if (!world.FindAll<Camera>().Any(static camera => camera.Target is not null))
            return;
        // Windows find their place by the size of the picture, which is larger here.
        Camera eyes = GameCamera.main;
        (float aspect, int height) = (eyes.Aspect, eyes.Height);
        m_view.Draw(world);
        (eyes.Aspect, eyes.Height) = (aspect, height);
    }

    private static void Save(byte[] picture, int width, int height, string file)
    {
        using SKImage image = SKImage.FromPixelCopy(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Opaque), picture);
        using SKData data = image.Encode(SKEncodedImageFormat.Webp, k_quality);
        File.WriteAllBytes(file, data.ToArray());
    }

    /// <summary>Plays a script in a program of its own, which nobody has used before. It stands still for each picture.</summary>
    private IEnumerable<Viewpoint> Play(string script)
    {
        DirectoryInfo home = Directory.CreateTempSubdirectory("brelun-");
        try
        {
            string copy = Path.Combine(home.FullName, script);
            using (Stream from = typeof(AlbumCommand).Assembly.GetManifestResourceStream(script)!, to = File.Create(copy))
                from.CopyTo(to);
            using var answers = new StringWriter();
            using var game = new Game(Options.Parse(["--headless", "--data-dir", Path.Combine(home.FullName, "data"), "--drive", copy]), answers);
            using (game.World.Enter())
                GameSettings.Instance.SetPreferenceTutorialAtStart(false);
            Viewpoint? view = null;
            game.Driver!.Commands.Add("take", "[X Y Z YAW PITCH LENS]", call =>
            {
                view = new Viewpoint(call);
                return "";
            });
            for (int steps = 0; !game.IsOver;)
            {
                game.Step(Game.k_frameTime);
                if (game.ExitCode != 0)
                    throw new InvalidOperationException($"{script} can't be played:\n{answers}");
                if (view is not null && steps++ % k_stepsOfPicture == 0)
                    yield return view;
                else if (view is null)
                    DrawPhotographs(game.World);
            }
        }
        finally
        {
            home.Delete(recursive: true);
        }
    }
}
