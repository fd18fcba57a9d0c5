using Platform.Video;

namespace Platform.Tests.Video;

public sealed class FilmReaderTests
{
    /// <summary>A busy machine draws so seldom that most pictures are late; whoever only looks would still hear all.</summary>
    [Fact]
    public void Sound_doesnt_wait_for_pictures_that_nobody_has_taken_in_time()
    {
        const double frame = 0.4;
        using var reader = new FilmReader(TestFilm.Beeps, FilmFacts.Read(TestFilm.Beeps), 0, isEndless: false, []);
        var samples = new float[(int)(frame * FilmReader.k_soundRate)];
        for (int i = 0; i < 12; i++)
        {
            reader.Take(i * frame, isPatient: false);
            Assert.Equal(samples.Length, reader.TakeSound(i * samples.Length, samples, isPatient: true));
            reader.DropSound(i * samples.Length);
        }
    }
}
