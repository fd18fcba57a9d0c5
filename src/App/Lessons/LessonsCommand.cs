using System.Globalization;
using Brelun.Startup;
using Brelun.UI;
using Brelun.Xr;
using Desktop.Graphics;
using Desktop.Window;
using Platform.Driver;
using Platform.Graphics;
using Platform.Scene;

namespace App;

/// <summary>
/// "brelun lessons DIR": films the clips of the tutorials. Each has a script that uses the program as a person would, and
/// says with "tell" what stands below the picture meanwhile.
/// </summary>
internal sealed class LessonsCommand : IDisposable
{
    private const int k_width = 640, k_height = 360;
    private const int k_rate = 24, k_stepsOfPicture = 3;
    /// <summary>Width of the view in degrees: the clips are seen small, so they show less of the room.</summary>
    private const float k_lens = 32;

    private const string k_script = ".lesson";

    private readonly GameView m_view = new(new WindowOptions { IsHeadless = true, Width = k_width, Height = k_height });

    /// <summary>What is told from which picture on.</summary>
    private readonly List<(int Picture, string Text)> m_told = [];

    private int m_pictures;
    private bool m_isFilming;

    internal static int Run(string folder)
    {
        Directory.CreateDirectory(folder);
        using var command = new LessonsCommand();
        foreach (string script in typeof(LessonsCommand).Assembly.GetManifestResourceNames().Where(name => name.EndsWith(k_script, StringComparison.Ordinal)))
            command.Film(script, Path.Combine(folder, script[..^k_script.Length]));
        return 0;
    }

    public void Dispose() => m_view.Dispose();

    private void Film(string script, string path)
    {
        (m_pictures, m_isFilming) = (0, false);
        m_told.Clear();
        using var reader = new StreamReader(typeof(LessonsCommand).Assembly.GetManifestResourceStream(script)!);
        // Somebody may be watching the old one, or waiting for this.
        string draft = $"{path}.{Environment.ProcessId}.mp4";
        FilmWriter.Write(Play(script, reader.ReadToEnd().Split('\n')).Select(KeepFirst), k_width, k_height, draft, k_rate);
        File.WriteAllText(path + ".srt", Subtitles());
        File.Move(draft, path + ".mp4", overwrite: true);

        // It stands there until the film begins.
        byte[] KeepFirst(byte[] picture, int index)
        {
            if (index == 0)
                PictureFile.SavePng(path + ".png", k_width, k_height, picture);
            return picture;
        }
    }

    private IEnumerable<byte[]> Play(string name, string[] lines)
    {
        using World world = PictureWorld.Start();
        using var answers = new StringWriter();
        var driver = new ScriptDriver(world, new ScriptSource(lines), answers, Product.FindCommands());
        driver.Commands.Add("film", "", Begin);
        driver.Commands.Add("tell", "TEXT", Tell);
        for (int step = 0; !driver.IsDone; step++)
        {
            // The mark of the mouse finds its place for the lens a frame later.
            bool wasFilming = m_isFilming;
            driver.Advance();
            world.Step(1f / (k_rate * k_stepsOfPicture));
            if (!wasFilming || step % k_stepsOfPicture != 0)
                continue;
            HideCards(world);
            yield return m_view.Read(world);
            m_pictures++;
        }
        if (driver.HasFailed)
            throw new InvalidOperationException($"{name} can't be played:\n{answers}");
    }

    /// <summary>Switches off the cards that tell what keys and menus do: that stands below the picture, of which they would hide a part.</summary>
    internal static void HideCards(World world)
    {
        foreach (Component card in (IEnumerable<Component>)[.. world.FindAll<UIBeforeCamera>(), .. world.FindAll<UIHeadline>()])
            card.SceneObject.SetActive(false);
    }

    private string Begin(DriverCall call)
    {
        GameCamera.main.FieldOfView = k_lens;
        m_isFilming = true;
        return "";
    }

    private string Tell(DriverCall call)
    {
        m_told.Add((m_pictures, call.Word("text")));
        return "";
    }

    /// <summary>Writes the subtitles, of which each stands until the next one is told.</summary>
    private string Subtitles() => string.Concat(m_told.Select((told, i) =>
        $"{i + 1}\n{Time(told.Picture)} --> {Time(i + 1 < m_told.Count ? m_told[i + 1].Picture : m_pictures)}\n{told.Text}\n\n"));

    private static string Time(int picture) => TimeSpan.FromSeconds((double)picture / k_rate).ToString(@"hh\:mm\:ss\,fff", CultureInfo.InvariantCulture);
}
