/*
 * Makes a test film with ffmpeg, plays it in a small world in real time, and notes when pictures
 * and beeps come out. The film carries its own truth: each picture shows its number in binary, and
 * a beep sounds at each whole second. One run loop feeds everything: it steps the world, draws,
 * reads the number from the current picture and renders sound up to the present. Its three lists
 * start afresh with each run, and the reports are worked out from them.
 */
using System.Diagnostics;
using Desktop.Graphics;
using Desktop.Sound;
using Desktop.Window;
using Platform.Audio;
using Platform.Graphics;
using Platform.Maths;
using Platform.Video;

namespace Bench;

/// <summary>
/// A film of 1080 lines in real time: whether each of its pictures comes when it is due, what it costs the frame, and how
/// far sound and picture are apart after jumps. Each picture says its number in white and black fields.
/// </summary>
internal static class FilmFigures
{
    /// <summary>
    /// Ten bits count to 1023, enough for the 600 pictures of 20 seconds at 30 a second. Ten fields
    /// of 64 pixels take 640 of the width.
    /// </summary>
    private const int k_rate = 30, k_seconds = 20, k_bits = 10, k_field = 64, k_width = 1920;
    private const double k_step = 1 / 60.0, k_playing = 10;

    internal static void Measure()
    {
        string file = Path.Combine(Path.GetTempPath(), $"brelun-bench-{Environment.ProcessId}.mp4");
        Write(file);
        try
        {
            using var world = new World(new WorldOptions { WaitsForBackgroundWork = false });
            using World.Visit visit = world.Enter();
            using var screening = new Screening(world, file);
            // The film already plays since the constructor; these three seconds go unreported.
            screening.Run(3);
            screening.Play();
            screening.Jump();
        }
        finally
        {
            File.Delete(file);
        }
    }

    private static void Write(string file)
    {
        // Each bit gets a black field, and a white one over it while that bit of the picture
        // number n is set. Picture 5 has fields 0 and 2 white.
        string fields = string.Join(',', Enumerable.Range(0, k_bits).Select(bit =>
            $"drawbox=x={bit * k_field}:y=0:w={k_field}:h={k_field}:t=fill:c=black,"
            + $"drawbox=x={bit * k_field}:y=0:w={k_field}:h={k_field}:t=fill:c=white:enable='gte(mod(n,{2 << bit}),{1 << bit})'"));
        using Process ffmpeg = Process.Start("ffmpeg",
        [
            "-v", "error", "-y", "-f", "lavfi", "-i", $"testsrc2=s=1920x1080:r={k_rate}:d={k_seconds},{fields}",
            "-f", "lavfi", "-i", $"aevalsrc='0.8*sin(2*PI*1000*t)*lt(mod(t,1),0.05)':s=48000:d={k_seconds}",
            "-c:v", "libx264", "-preset", "veryfast", "-pix_fmt", "yuv420p", "-c:a", "aac", file,
        ]);
        // The file is complete only when ffmpeg has ended.
        ffmpeg.WaitForExit();
    }

    private sealed class Screening : IDisposable
    {
        private readonly World m_world;
        private readonly VideoPlayer m_player;
        private readonly Mixer m_mixer = new();
        private readonly WorldSound m_sound = new();
        private readonly GameView m_view = new(new WindowOptions { IsHeadless = true, Width = 64, Height = 36 });
        private readonly Stopwatch m_time = Stopwatch.StartNew();
        /// <summary>
        /// When each change of picture was seen, in seconds of m_time, and the number it showed.
        /// </summary>
        private readonly List<(double Time, int Picture)> m_pictures = [];
        private readonly List<double> m_beeps = [];
        private readonly List<double> m_costs = [];
        /// <summary>
        /// When the next frame is due, in seconds of m_time; it carries over from one run to the
        /// next.
        /// </summary>
        private double m_next;
        /// <summary>
        /// Stereo samples rendered since the start. Divided by the sample rate this is a time on
        /// the same scale as m_time, which makes beeps and pictures comparable.
        /// </summary>
        private long m_mixed;
        /// <summary>
        /// Samples since the last loud one.
        /// </summary>
        private int m_quiet;

        internal Screening(World world, string file)
        {
            m_world = world;
            world.CreateObject("Camera").Add<Camera>();
            AudioSource output = world.CreateObject("Sound").Add<AudioSource>(source => source.SpatialBlend = 0);
            m_player = world.CreateObject("Film").Add<VideoPlayer>(player => player.Output = output);
            var screen = world.CreateObject("Screen")
                .Add<MeshRenderer>(renderer => (renderer.Mesh, renderer.Material) = (Primitives.Picture, new Material(Shading.Unlit, Colour.White)));
            screen.Transform.Position = new(0, 0, 1);
            // The texture is there only once the film is ready, so the screen gets it then.
            m_player.Ready.Add(() => screen.Material!.Texture = m_player.Texture);
            m_player.Failed.Add(Console.Error.WriteLine);
            // A jump to 17.5 followed by 2.5 seconds reaches the end of the film.
            m_player.IsLooping = true;
            m_player.Open(file);
            m_player.Play();
        }

        internal void Play()
        {
            m_player.Pause();
            Run(2);
            // Read before the next run clears the list.
            double still = m_costs.Average();
            // The jump back to the start gets a second while the film is paused, so its cost
            // doesn't fall into the playing time.
            m_player.Time = 0;
            Run(1);
            m_player.Play();
            Run(k_playing);
            (double Time, int Picture)[] shown = [.. m_pictures.DistinctBy(picture => picture.Picture)];
            // The best one says when the film began.
            double begin = shown.Min(picture => picture.Time - (double)picture.Picture / k_rate);
            // From the first to the last number seen, both included: 1 to 300 are 300 due, and if
            // 298 different ones were seen, two were missed.
            int span = shown[^1].Picture - shown[0].Picture + 1;
            // Delays are relative to the most punctual picture, which counts as zero.
            Console.WriteLine($"{span} pictures were due, {shown.Length} came, "
                + $"the latest {shown.Max(picture => picture.Time - (double)picture.Picture / k_rate - begin) * 1000:0} ms after its time");
            Console.WriteLine($"a frame with the film costs {m_costs.Average():0.00} ms, the worst {m_costs.Max():0.0} ms; while it is paused {still:0.00} ms");
        }

        internal void Jump()
        {
            var gaps = new List<double>();
            foreach (double place in (double[])[3.7, 15.4, 1.6, 9.61, 12.2, 0.33, 17.5, 4.4, 10.9, 6.25])
            {
                m_player.Time = place;
                Run(2.5);
                // Pictures 0, 30, 60 and so on belong to the beeps. The limit of 0.4 seconds is
                // below half the distance between beeps, so none is matched with its neighbour's
                // picture. A beep at 5.03 and a picture at 5.01 give +20 ms: the sound is later.
                foreach (double beep in m_beeps)
                    gaps.AddRange(m_pictures.Where(picture => picture.Picture % k_rate == 0 && Math.Abs(picture.Time - beep) < 0.4).Take(1)
                        .Select(picture => beep - picture.Time));
            }
            Console.WriteLine($"after ten jumps {gaps.Count} beeps came {gaps.Min() * 1000:0} to {gaps.Max() * 1000:0} ms after their pictures");
        }

        /// <summary>In real time, as a window does.</summary>
        internal void Run(double seconds)
        {
            m_pictures.Clear();
            m_beeps.Clear();
            m_costs.Clear();
            // No picture has this number, so the first one seen is noted.
            int last = -1;
            double end = m_time.Elapsed.TotalSeconds + seconds;
            // After a slow frame the schedule is at most one step behind, so missed frames are not
            // made up in a burst. If a frame due at 1.000 ends at 1.100, the next is due at 1.083
            // and comes at once.
            for (; m_time.Elapsed.TotalSeconds < end; m_next = Math.Max(m_next + k_step, m_time.Elapsed.TotalSeconds - k_step))
            {
                while (m_time.Elapsed.TotalSeconds < m_next)
                    Thread.Sleep(1);
                long start = Stopwatch.GetTimestamp();
                m_world.Step((float)k_step);
                m_sound.Update(m_world);
                m_view.Draw(m_world);
                m_costs.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
                // There are no planes before the first picture. A picture that stays for several
                // frames is noted once.
                if (m_player.Texture?.Planes is { } planes && NumberOf(planes) is var number && number != last)
                    m_pictures.Add((m_time.Elapsed.TotalSeconds, last = number));
                // After the cost is taken, so rendering the sound isn't part of it.
                Listen();
            }
        }

        /// <summary>
        /// The world belongs to the caller, which disposes it after this.
        /// </summary>
        public void Dispose()
        {
            m_view.Dispose();
            m_mixer.Dispose();
        }

        /// <summary>
        /// Reads the brightness in the middle of each field, 32 rows down. This needs the
        /// brightness plane first and rows of exactly 1920 bytes: bit 2 is at 32 x 1920 + 160 =
        /// 61600.
        /// </summary>
        private static int NumberOf(byte[] planes) =>
            Enumerable.Range(0, k_bits).Sum(bit => planes[k_field / 2 * k_width + bit * k_field + k_field / 2] > 128 ? 1 << bit : 0);

        private void Listen()
        {
            var piece = new float[2 * 480];
            // Renders in pieces of 480 stereo samples until the sound has caught up with the
            // clock.
            for (; m_mixed < m_time.Elapsed.TotalSeconds * Mixer.k_sampleRate; m_mixed += piece.Length / 2)
            {
                m_mixer.Render(piece);
                for (int i = 0; i < piece.Length; i += 2, m_quiet++)
                    if (Math.Abs(piece[i]) > 0.1f)
                    {
                        // Only a loud sample after a tenth of a second of quiet begins a beep. The
                        // wave crosses zero many times within one, and those short gaps must not
                        // count.
                        if (m_quiet > Mixer.k_sampleRate / 10)
                            m_beeps.Add((m_mixed + i / 2.0) / Mixer.k_sampleRate);
                        m_quiet = 0;
                    }
            }
        }
    }
}
