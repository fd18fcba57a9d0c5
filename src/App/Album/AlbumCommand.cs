using System.Numerics;
using Brelun.Core;
using Brelun.Xr;
using Desktop.Graphics;
using Desktop.Window;
using Platform.Driver;
using Platform.Graphics;
using Platform.Maths;
using SkiaSharp;

namespace App;

/// <summary>
/// "brelun album DIR [NAME]": takes the pictures of the README and the manual, or those with such a name. Each has a script that
/// uses the program as a person would, and ends with "take".
/// </summary>
internal sealed class AlbumCommand : IDisposable
{
    private const int k_width = 1600, k_height = 900;

    /// <summary>So many times as large they are drawn, for soft edges.</summary>
    private const int k_enlarged = 2;

    /// <summary>From 0 to 100.</summary>
    private const int k_quality = 88;

    private const string k_script = ".scene";

    private readonly GameView m_view = new(new WindowOptions { IsHeadless = true, Width = k_width * k_enlarged, Height = k_height * k_enlarged });

    internal static int Run(string folder, string wanted)
    {
        using var album = new AlbumCommand();
        string[] scripts = [.. typeof(AlbumCommand).Assembly.GetManifestResourceNames().Where(name => name.EndsWith(k_script, StringComparison.Ordinal)
            && name.Contains(wanted, StringComparison.OrdinalIgnoreCase))];
        if (scripts.Length == 0)
            Console.Error.WriteLine($"Nothing is called {wanted}");
        return scripts.Length > 0 && Renewal.Renew(folder, draft => Array.ForEach(scripts, script => album.Play(script, draft))) == 0 ? 0 : 1;
    }

    public void Dispose() => m_view.Dispose();

    /// <summary>Plays a script in a program of its own, which nobody has used before.</summary>
    private void Play(string script, string folder)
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
            game.Driver!.Commands.Add("take", "[X Y Z YAW PITCH LENS]", call => Take(call, Path.Combine(folder, Path.ChangeExtension(script, ".webp"))));
            while (!game.IsOver)
                game.Step(Game.k_frameTime);
            if (game.ExitCode != 0)
                throw new InvalidOperationException($"{script} can't be played:\n{answers}");
        }
        finally
        {
            home.Delete(recursive: true);
        }
    }

    /// <summary>Takes a picture of what the user sees, or from elsewhere without the cards before the user's eyes.</summary>
    private string Take(DriverCall call, string file)
    {
        Camera camera = GameCamera.main;
        if (call.HasMore)
        {
            Vector3 place = call.Point();
            float yaw = call.Number("yaw"), pitch = call.Number("pitch");
            camera.Transform.SetPose(place, Rotation.FromEuler(pitch, yaw, 0));
            camera.FieldOfView = call.Number("lens");
            LessonsCommand.HideCards(call.World);
        }
        Texture picture = TextureResampler.Resample(new Texture(k_width * k_enlarged, k_height * k_enlarged, m_view.Read(call.World)), k_width, k_height);
        using SKImage image = SKImage.FromPixelCopy(new SKImageInfo(k_width, k_height, SKColorType.Rgba8888, SKAlphaType.Opaque), picture.Pixels);
        using SKData data = image.Encode(SKEncodedImageFormat.Webp, k_quality);
        File.WriteAllBytes(file, data.ToArray());
        return $"{data.Size / 1024} KB";
    }
}
