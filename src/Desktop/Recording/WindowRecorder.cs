using System.Diagnostics;
using Desktop.Graphics;
using Desktop.Sound;
using Platform.Video;

namespace Desktop.Recording;

/// <summary>
/// Films the window: its picture 30 times a second, without the cards before the camera, and what the mixer mixes. Each is written by itself, and at the end
/// both become one film, also of an earlier run that ended too soon.
/// </summary>
/// <param name="mixer">Somebody else lets it mix.</param>
public sealed class WindowRecorder(GameView view, Mixer mixer) : I_ViewRecorder, IDisposable
{
    private const int k_rate = 30;

    /// <summary>Pictures that wait for the encoder at most. A slow one then gets fewer different pictures, and the game goes on.</summary>
    private const int k_mostWaiting = 8;

    /// <summary>Bytes that stay free on the disk, for what people save.</summary>
    private const long k_reserve = 64 << 20;

    private const string k_pictures = ".pictures.mkv", k_sound = ".sound.mka";

    private readonly Stopwatch m_time = new();
    private FilmPart? m_pictures;
    private SoundTrack? m_sound;

    /// <summary>Parts of the last film that are still being written.</summary>
    private FilmPart[] m_ended = [];

    private string m_path = "";
    private (int Width, int Height) m_size;
    private long m_count;
    private double m_nextLook;
    private byte[] m_last = [];

    public bool IsFilming => m_pictures is not null;

    public string? Halt { get; private set; }

    private int PictureLength => m_size.Width * m_size.Height * 4;

    /// <summary>Seconds of the pictures so far.</summary>
    private double Length => (double)m_count / k_rate;

    /// <summary>Pictures that are missing until now.</summary>
    private int Due => (int)((long)(m_time.Elapsed.TotalSeconds * k_rate) + 1 - m_count);

    public void Begin(string path)
    {
        (m_path, m_size, m_count, m_last, m_nextLook) = (path, view.Window.Size, 0, [], 0);
        Halt = null;
        if (!HasRoom())
            throw new FilmException("The disk is full");
        string size = $"{m_size.Width}x{m_size.Height}";
        m_pictures = new FilmPart(path + k_pictures, "-f", "rawvideo", "-pix_fmt", "rgba", "-s", size, "-r", $"{k_rate}", "-i", "-",
            "-vf", "vflip,crop=trunc(iw/2)*2:trunc(ih/2)*2", "-c:v", "libx264", "-preset", "veryfast", "-crf", "21", "-pix_fmt", "yuv420p");
        m_sound = new SoundTrack(mixer, path + k_sound);
        view.BeginFilm(m_size.Width, m_size.Height);
        m_time.Restart();
    }

    /// <summary>Takes the picture for the film. Call often, also while it stays the same: each film picture shows its own time.</summary>
    public void Take()
    {
        if (m_pictures is not { } pictures || m_sound is not { } sound)
            return;
        Look(pictures, sound);
        int due = Due;
        if (due <= 0 || pictures.Waiting >= k_mostWaiting)
            return;
        byte[] picture = pictures.GetSpare(PictureLength);
        view.ReadFilm(picture);
        pictures.Add(picture, PictureLength, due);
        (m_count, m_last) = (m_count + due, picture);
    }

    public void End()
    {
        if (m_pictures is not { } pictures || m_sound is not { } sound)
            return;
        // A slow encoder may have let no picture in for a while.
        if (m_last.Length > 0 && Due is > 0 and int due)
        {
            pictures.Add(m_last, PictureLength, due);
            m_count += due;
        }
        view.EndFilm();
        pictures.End();
        sound.End(Length);
        m_ended = [pictures, sound.Part];
        (m_pictures, m_sound, m_last) = (null, null, []);
    }

    public IReadOnlyList<string> FindUnfinished(string folder) =>
        Directory.Exists(folder) ? [.. Directory.GetFiles(folder, "*" + k_pictures).Select(file => file[..^k_pictures.Length])] : [];

    public void Finish(string path)
    {
        // Sound is mixed ahead. Of a film that ended by a crash nobody knows how long it was.
        string[] length = m_ended.Length > 0 && path == m_path ? ["-t", $"{Length:0.###}"] : [];
        foreach (FilmPart part in m_ended)
            part.AwaitFile();
        m_ended = [];
        string pictures = path + k_pictures, sound = path + k_sound;
        string[] soundToo = File.Exists(sound) && new FileInfo(sound).Length > 0 ? ["-i", sound] : [];
        try
        {
            Encoder.Run(["-i", pictures, .. soundToo, .. length, "-c", "copy", "-movflags", "+faststart", path]);
        }
        catch (FilmException)
        {
            // Half a film can't be played. Its parts stay, and the next start tries again.
            File.Delete(path);
            throw;
        }
        File.Delete(pictures);
        File.Delete(sound);
    }

    public void Dispose()
    {
        if (!IsFilming)
            return;
        End();
        Finish(m_path);
    }

    /// <summary>Looks once a second whether the film can go on.</summary>
    private void Look(FilmPart pictures, SoundTrack sound)
    {
        if (m_time.Elapsed.TotalSeconds < m_nextLook)
            return;
        m_nextLook = m_time.Elapsed.TotalSeconds + 1;
        Halt ??= HasRoom() ? pictures.Failure ?? sound.Part.Failure : "The disk is full";
    }

    /// <summary>Whether the disk has room to go on: the parts are still to be joined, which takes their size once more.</summary>
    private bool HasRoom()
    {
        long size = new[] { k_pictures, k_sound }.Select(part => new FileInfo(m_path + part)).Sum(file => file.Exists ? file.Length : 0);
        return new DriveInfo(Path.GetDirectoryName(m_path)!).AvailableFreeSpace > size + k_reserve;
    }
}
