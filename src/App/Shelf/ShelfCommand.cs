/*
 * Fills a folder with pictures, films, models and published things, and saves a Shelf that lists
 * them. Run first clears out old files, then has Renewal call Fill, which uses one studio for
 * everything: first the subjects, then the paintings, then the first scene. These steps add to
 * m_pictures, m_models and m_things, and the Shelf is put together from them at the end. Films are
 * shot in the studio in turn but written by tasks in the background, so Fill waits for those
 * before it sorts the pictures.
 */
using System.Numerics;
using Brelun.Startup;
using Cloud.Shelves;
using Platform.Graphics;
using Platform.Maths;
using Platform.Scene;
using Platform.Storage;

namespace App;

/// <summary>"brelun shelf DIR": makes what there is to find in the services from the start, out of the program's own things.</summary>
internal sealed partial class ShelfCommand : IDisposable
{
    private const string k_author = "Brelun";
    private const string k_licence = "CC0 Public Domain";
    private const int k_frames = 20;
    private const int k_gifWidth = 320;
    private const int k_gifHeight = 240;

    /// <summary>How a thing is turned in its picture.</summary>
    private static readonly Quaternion s_view = Rotation.FromEuler(0, 215, 0);

    private readonly string m_folder;
    private readonly Studio m_studio = new();
    /// <summary>The pictures of the shelf. Some are films, which take a while to write; the studio goes on meanwhile.</summary>
    private readonly List<Task<ShelfPicture>> m_pictures = [];

    private ShelfCommand(string folder) => m_folder = folder;

    internal static int Run(string folder)
    {
        // Must come before the renewal, while the index in the folder is still that of the last
        // shelf, whose files are to stay.
        DeleteForgotten(folder);
        return Renewal.Renew(folder, Fill);
    }

    /// <summary>Deletes what the last shelf doesn't name any more. The newest one may be in use.</summary>
    private static void DeleteForgotten(string folder)
    {
        string index = Path.Combine(folder, Shelf.k_index);
        // Without an index nothing tells which files are still wanted, so all of them stay.
        if (!File.Exists(index))
            return;
        // The index is searched as plain text: a file stays if its name occurs anywhere in it.
        // Files whose names don't have the form of a content name are left alone.
        string known = File.ReadAllText(index);
        foreach (string file in Directory.GetFiles(folder))
            if (ContentFiles.IsName(Path.GetFileName(file)) && !known.Contains(Path.GetFileName(file)))
                File.Delete(file);
    }

    private static void Fill(string folder)
    {
        // These two end in reverse order: the world is left before the studio is disposed of.
        using var command = new ShelfCommand(folder);
        using World.Visit visit = command.m_studio.World.Enter();
        command.Photograph();
        command.Paint();
        command.PublishScene();
        // WhenAll keeps the order of the list, whichever film is done first, and a film that
        // failed throws here, before a Shelf is saved. The sorting takes the first word other than
        // "toy" as the kind: the first airplane, the first car and the first horse come before the
        // second airplane.
        ShelfPicture[] pictures = SortByNews(Task.WhenAll(command.m_pictures).GetAwaiter().GetResult());
        command.ShowFinds(pictures);
        new Shelf { Pictures = pictures, Models = [.. command.m_models],
            Things = [.. command.m_things], Films = command.MakeFilms() }.Save(folder);
    }

    public void Dispose() => m_studio.Dispose();

    private void Photograph()
    {
        foreach (Subject subject in Subjects.All)
        {
            // A toy without a template gives null and is left out of the shelf entirely.
            if (subject.Make() is not { } thing)
                continue;
            m_studio.Place(thing);
            thing.Transform.Rotation = s_view;
            // Distinct matters for subjects that name "pics" themselves, such as the biplane; they
            // would be listed there twice.
            string[] communities = [.. subject.Communities.Append("pics").Distinct()];
            m_studio.ComeNear();
            AddPicture(subject.Title, subject.Words, communities, PictureFile.ToPng(Studio.k_width, Studio.k_height, m_studio.Shoot(subject.Background)));
            if (subject.Model is { } category)
                AddModel(thing, subject.Title, subject.Words, category, subject.Background);
            if (subject.Story is { } story)
                Publish(thing, subject.Title, story, Thumbnails.Of(thing)!, isScene: false);
            m_studio.GoBack();
            if (subject.Motion is { } motion)
            {
                // AddFilm takes all its frames before it returns, so the thing may be moved again
                // or removed right after.
                AddFilm(subject.Title, subject.Words, [.. subject.Communities, "gifs"], Studio.k_width, Studio.k_height, time => Shoot(thing, subject, motion(time)));
                if (subject.Film is var (id, lowestNote))
                    FilmThing(thing, subject, motion, id, lowestNote);
            }
            m_studio.Remove(thing);
        }
    }

    /// <summary>The pictures with different things first, and those that move last: they were seen as pictures before.</summary>
    private static ShelfPicture[] SortByNews(ShelfPicture[] pictures) =>
    [
        .. pictures.GroupBy(static picture => (Moves: picture.Film is not null, Kind: picture.Words.Split(' ').First(static word => word != "toy")))
            .SelectMany(static alike => alike.Select((picture, before) => (Picture: picture, alike.Key.Moves, Before: before)))
            .OrderBy(static entry => entry.Moves).ThenBy(static entry => entry.Before)
            .Select(static entry => entry.Picture),
    ];

    /// <summary>
    /// Takes one frame of a film. The position is put back, so shifts don't add up from frame to
    /// frame. The rotation isn't: each frame works it out anew from s_view, and the thing keeps
    /// that of the last one.
    /// </summary>
    private byte[] Shoot(SceneObject thing, Subject subject, (Vector3 Shift, Vector3 Turn) moment)
    {
        Vector3 place = thing.Transform.Position;
        // Shifts are in parts of the studio's Size, so that small and large things move alike in
        // their pictures.
        thing.Transform.SetPose(place + moment.Shift * m_studio.Size, s_view * Rotation.FromEuler(moment.Turn.X, moment.Turn.Y, moment.Turn.Z));
        byte[] picture = m_studio.Shoot(subject.Background);
        thing.Transform.Position = place;
        return picture;
    }

    private void Paint()
    {
        AddPainted("Gift wrap", "box cube present paper triangles", Primitives.Box, "Paper triangles");
        AddPainted("A planet with a lot of water", "planet ball space globe sea", Primitives.Sphere, "Waves");
        foreach ((string title, string words, string[] communities, Action<SkiaSharp.SKCanvas, float> paint) in Paintings.All)
        {
            AddPicture(title, words, [.. communities, "brelun", "pics"],
                PictureFile.ToPng(Paintings.k_width, Paintings.k_height, Paintings.Paint(paint, 0, Paintings.k_width, Paintings.k_height)));
            // Just the paintings for these communities also become films, in a smaller size than
            // their still pictures.
            if (communities.Contains("woahdude") || communities.Contains("music"))
                AddFilm(title, words, [.. communities, "gifs"], k_gifWidth, k_gifHeight, time => Paintings.Paint(paint, time, k_gifWidth, k_gifHeight));
        }
    }

    /// <summary>
    /// The task is complete from the start; it lets still pictures stand in one list with films, in
    /// the order they were added.
    /// </summary>
    private void AddPicture(string title, string words, string[] communities, byte[] png) =>
        m_pictures.Add(Task.FromResult(new ShelfPicture(Keep(png, "png"), title, k_author, k_licence, words, communities)));

    private void AddFilm(string title, string words, string[] communities, int width, int height, Func<float, byte[]> shoot)
    {
        // Shot here and not in the task, since the studio is needed for the next subject. Times
        // run from 0 to 0.95 in steps of 0.05; a frame at 1 would show the same as the first and
        // make the loop halt.
        byte[][] frames = [.. Enumerable.Range(0, k_frames).Select(i => shoot((float)i / k_frames))];
        // Read before the film joins the list, so films that are written at the same time have
        // different drafts.
        string draft = Path.Combine(m_folder, $"draft{m_pictures.Count}");
        m_pictures.Add(Task.Run(() => new ShelfPicture(Write("gif"), title, k_author, k_licence, words, communities, Write("mp4"))));

        string Write(string extension)
        {
            string file = $"{draft}.{extension}";
            FilmWriter.Write(frames, width, height, file);
            // The final name depends on the content, which is known only once the draft is
            // written.
            byte[] content = File.ReadAllBytes(file);
            File.Delete(file);
            return Keep(content, extension);
        }
    }

    /// <summary>Stores a file under the name that its content gives it.</summary>
    private string Keep(byte[] content, string extension)
    {
        // Film tasks come through here too, so this uses only m_folder and none of the lists.
        string name = ContentFiles.NameOf(content, extension);
        File.WriteAllBytes(Path.Combine(m_folder, name), content);
        return name;
    }
}
