using System.Collections.Concurrent;
using System.Diagnostics;
using Desktop.Graphics;
using Desktop.Sound;
using Platform.Video;

namespace Desktop.Recording;

/// <summary>
/// Films the window: its picture 30 times a second, and what the mixer mixes. ffmpeg writes both beside the game, first
/// each by itself and at the end together.
/// </summary>
/// <param name="isHeard">Somebody else lets the mixer mix.</param>
public sealed class WindowRecorder(GameView view, Mixer mixer, bool isHeard) : I_ViewRecorder, IDisposable
{
    private const int k_rate = 30;

    /// <summary>A slow encoder then gets fewer different pictures, and the game goes on.</summary>
    private const int k_mostWaiting = 8;

    private readonly ConcurrentBag<byte[]> m_spare = [];
    private readonly Stopwatch m_time = new();
    private BlockingCollection<(byte[] Picture, int Times)>? m_waiting;
    private SoundTrack? m_sound;
    private Task m_pictures = Task.CompletedTask;
    private string m_path = "";
    private (int Width, int Height) m_size;
    private long m_count;
    private byte[] m_last = [];

    public bool IsFilming => m_waiting is { IsAddingCompleted: false };

    private string PictureFile => m_path + ".pictures.mp4";

    /// <summary>So many pictures are missing until now.</summary>
    private int Due => (int)((long)(m_time.Elapsed.TotalSeconds * k_rate) + 1 - m_count);

    public void Begin(string path)
    {
        (m_path, m_size, m_count, m_last) = (path, view.Window.Size, 0, []);
        string size = $"{m_size.Width}x{m_size.Height}";
        Process encoder = Encoder.Start("-f", "rawvideo", "-pix_fmt", "rgba", "-s", size, "-r", $"{k_rate}", "-i", "-",
            "-vf", "vflip,crop=trunc(iw/2)*2:trunc(ih/2)*2", "-c:v", "libx264", "-preset", "veryfast", "-crf", "21", "-pix_fmt", "yuv420p", PictureFile);
        BlockingCollection<(byte[], int)> waiting = m_waiting = new();
        m_pictures = Task.Factory.StartNew(() => Write(encoder, waiting), TaskCreationOptions.LongRunning);
        m_sound = new SoundTrack(mixer, path + ".sound");
        m_time.Restart();
    }

    /// <summary>After each picture in the window.</summary>
    public void Take()
    {
        if (m_waiting is not { IsAddingCompleted: false } waiting || m_sound is not { } sound)
            return;
        if (!isHeard)
            sound.MixUntil(m_time.Elapsed);
        int due = Due;
        // A window that changed its size is filmed again when it has the old one.
        if (due <= 0 || waiting.Count >= k_mostWaiting || view.Window.Size != m_size)
            return;
        int length = m_size.Width * m_size.Height * 4;
        if (!m_spare.TryTake(out byte[]? picture) || picture.Length != length)
            picture = new byte[length];
        view.ReadShown(picture);
        waiting.Add((picture, due));
        (m_count, m_last) = (m_count + due, picture);
    }

    public void End()
    {
        if (m_waiting is not { IsAddingCompleted: false } waiting || m_sound is not { } sound)
            return;
        if (!isHeard)
            sound.MixUntil(m_time.Elapsed);
        // A slow encoder may have let no picture in for a while.
        if (m_last.Length > 0 && Due is > 0 and int due)
            waiting.Add((m_last, due));
        waiting.CompleteAdding();
        sound.Dispose();
    }

    public void Finish()
    {
        SoundTrack sound = m_sound ?? throw new FilmException("Nothing was recorded");
        m_sound = null;
        try
        {
            m_pictures.Wait();
            if (sound.Failure is { } failure)
                throw new FilmException(failure);
            Encoder.Run("-i", PictureFile, "-f", "f32le", "-ar", $"{Mixer.k_sampleRate}", "-ac", "2", "-i", sound.Path,
                "-c:v", "copy", "-c:a", "aac", "-shortest", "-movflags", "+faststart", m_path);
        }
        catch (Exception e) when (e is AggregateException or FilmException)
        {
            // Half a film can't be played.
            File.Delete(m_path);
            throw new FilmException(e.GetBaseException().Message);
        }
        finally
        {
            File.Delete(PictureFile);
            File.Delete(sound.Path);
        }
    }

    public void Dispose()
    {
        if (m_sound is null)
            return;
        End();
        Finish();
    }

    private void Write(Process encoder, BlockingCollection<(byte[] Picture, int Times)> waiting)
    {
        using (encoder)
        {
            try
            {
                using Stream input = encoder.StandardInput.BaseStream;
                foreach ((byte[] picture, int times) in waiting.GetConsumingEnumerable())
                {
                    for (int i = 0; i < times; i++)
                        input.Write(picture);
                    m_spare.Add(picture);
                }
            }
            catch (IOException)
            {
                // It has ended, and says why. Nobody wants the rest.
                foreach ((byte[] picture, _) in waiting.GetConsumingEnumerable())
                    m_spare.Add(picture);
            }
            Encoder.Await(encoder);
        }
        m_spare.Clear();
    }
}
