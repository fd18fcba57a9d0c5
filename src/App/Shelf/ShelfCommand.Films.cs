using Cloud.Shelves;
using Platform.Graphics;

namespace App;

internal sealed partial class ShelfCommand
{
    private const int k_filmWidth = 640, k_filmHeight = 360;
    private const int k_secondsOfRound = 6;

    /// <summary>Paintings that move, each with a tune of its own.</summary>
    private static readonly (string Id, string Title, string Painting, string Words, int LowestNote, int Rounds)[] s_films =
    [
        ("evening", "The sun goes up and down and can't decide", "Sunset behind the hills", "sun evening hills landscape calm", 196, 2),
        ("sea", "Twelve seconds by the sea", "Waves", "sea water waves blue calm holiday", 147, 2),
        ("dance", "Half a minute of dancing bars", "What music looks like", "music sound dance bars party", 262, 5),
        ("stars", "Too many stars, with music", "Night sky with too many stars", "stars night sky space moon", 220, 2),
    ];

    private ShelfFilm[] MakeFilms() => [.. s_films.AsParallel().AsOrdered().Select(film =>
    {
        Action<SkiaSharp.SKCanvas, float> paint = Paintings.All.First(known => known.Title == film.Painting).Paint;
        int frames = k_secondsOfRound * FilmWriter.k_filmRate;
        byte[][] round = [.. Enumerable.Range(0, frames).Select(i => Paintings.Paint(paint, (float)i / frames, k_filmWidth, k_filmHeight))];
        string draft = Path.Combine(m_folder, $"{film.Id}.mp4");
        FilmWriter.Write(Enumerable.Repeat(round, film.Rounds).SelectMany(each => each), k_filmWidth, k_filmHeight, draft, FilmWriter.k_filmRate, film.LowestNote);
        string file = Keep(File.ReadAllBytes(draft), "mp4");
        File.Delete(draft);
        return new ShelfFilm(film.Id, film.Title, k_author, "Painted by the program itself.", film.Words, $"PT{k_secondsOfRound * film.Rounds}S",
            Keep(PictureFile.ToPng(k_filmWidth, k_filmHeight, round[0]), "png"), [new ShelfStream(k_filmHeight, file)]);
    })];
}
