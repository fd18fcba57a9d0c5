/*
 * Makes films for the shelf from one round of raw pictures, which is repeated and gets a tune.
 * FilmThing shoots a thing at once and leaves the writing to a task in m_films; MakeFilms waits
 * for those tasks, then paints and writes the films of paintings in parallel. Both ways end in
 * MakeFilm, which has FilmWriter write a draft and hands its bytes to Keep.
 */
using Cloud.Shelves;
using Platform.Graphics;
using Platform.Scene;

namespace App;

internal sealed partial class ShelfCommand
{
    private const int k_filmWidth = 640, k_filmHeight = 360;
    /// <summary>
    /// A thing's film lasts 3 * 4 = 12 seconds.
    /// </summary>
    private const int k_secondsOfRound = 6, k_secondsOfThing = 3, k_roundsOfThing = 4;

    /// <summary>Paintings that move, each with a tune of its own.</summary>
    private static readonly (string Id, string Title, string Painting, string Words, int LowestNote, int Rounds)[] s_films =
    [
        ("evening", "The sun goes up and down and can't decide", "Sunset behind the hills", "sun evening hills landscape calm", 196, 2),
        ("sea", "Twelve seconds by the sea", "Waves", "sea water waves blue calm holiday", 147, 2),
        ("dance", "Half a minute of dancing bars", "What music looks like", "music sound dance bars party", 262, 5),
        ("stars", "Too many stars, with music", "Night sky with too many stars", "stars night sky space moon", 220, 2),
    ];

    /// <summary>Things that move, in the order of their pictures.</summary>
    private readonly List<Task<ShelfFilm>> m_films = [];

    /// <summary>
    /// Call it after the last FilmThing, as it waits just for the tasks listed by then. An
    /// exception in one of them comes out here.
    /// </summary>
    private ShelfFilm[] MakeFilms() =>
    [
        .. Task.WhenAll(m_films).GetAwaiter().GetResult(),
        .. s_films.AsParallel().AsOrdered().Select(film =>
        {
            // The title must match one in Paintings exactly, otherwise First throws.
            Action<SkiaSharp.SKCanvas, float> paint = Paintings.All.First(known => known.Title == film.Painting).Paint;
            return MakeFilm(film.Id, film.Title, film.Words, "Painted by the program itself.", film.LowestNote, film.Rounds, k_filmWidth, k_filmHeight,
                ShootRound(k_secondsOfRound, time => Paintings.Paint(paint, time, k_filmWidth, k_filmHeight)));
        }),
    ];

    /// <summary>The pictures are taken now, the film is written meanwhile.</summary>
    private void FilmThing(SceneObject thing, Subject subject, Motion motion, string id, int lowestNote)
    {
        // The round is complete before the task starts, so the task doesn't touch the scene.
        byte[][] round = ShootRound(k_secondsOfThing, time => Shoot(thing, subject, motion(time)));
        m_films.Add(Task.Run(() => MakeFilm(id, subject.Title, subject.Words, "Filmed by the program itself.", lowestNote, k_roundsOfThing,
            Studio.k_width, Studio.k_height, round)));
    }

    private static byte[][] ShootRound(int seconds, Func<float, byte[]> shoot)
    {
        int frames = seconds * FilmWriter.k_filmRate;
        // Time 1 is left out, since it would repeat time 0 where rounds meet: 144 pictures end at
        // 143/144.
        return [.. Enumerable.Range(0, frames).Select(i => shoot((float)i / frames))];
    }

    private ShelfFilm MakeFilm(string id, string title, string words, string story, int lowestNote, int rounds, int width, int height, byte[][] round)
    {
        // Films are written at the same time, so each needs an id of its own.
        string draft = Path.Combine(m_folder, $"{id}.mp4");
        FilmWriter.Write(Enumerable.Repeat(round, rounds).SelectMany(each => each), width, height, draft, FilmWriter.k_filmRate, lowestNote);
        string file = Keep(File.ReadAllBytes(draft), "mp4");
        File.Delete(draft);
        // The division comes out even, as a round has whole seconds: 144 / 24 * 2 gives "PT12S".
        return new ShelfFilm(id, title, k_author, story, words, $"PT{round.Length / FilmWriter.k_filmRate * rounds}S",
            Keep(PictureFile.ToPng(width, height, round[0]), "png"), [new ShelfStream(height, file)]);
    }
}
