using Cloud.Shelves;
using Platform.Graphics;
using Platform.Storage;

namespace Brelun.Tests.Content;

/// <summary>The service has something of each kind to find, and the program its own toys.</summary>
public abstract class ShelfTest : CloudTest
{
    private string? m_folder;

    protected sealed override string ShelfFolder => m_folder ??= MakeShelf();

    public override void Dispose()
    {
        base.Dispose();
        Directory.Delete(m_folder!, recursive: true);
    }

    /// <summary>One of each kind.</summary>
    private string MakeShelf()
    {
        string folder = Directory.CreateTempSubdirectory("brelun-").FullName;
        ShippedRecords.Build(Product.FindTemplates(), folder, Log);
        string owl = Path.Combine(folder, "samples", "items", "A", "01", "01");
        using var workshop = new World(new WorldOptions());
        byte[] archive = In(workshop, () => ModelObjectTests.WriteBox(workshop).ToArchive());
        string picture = Keep(PictureFile.ToPng(20, 10, [.. Enumerable.Repeat((byte)200, 800)]), "png");
        string moving = Keep(new GifSketch(8, 6).Add(10).Add(70).ToFile(), "gif");
        new Shelf
        {
            Pictures = [new ShelfPicture(picture, "A card", "Ann", "CC0", "", ["brelun"]), new ShelfPicture(moving, "It blinks", "Ann", "CC0", "", [])],
            Models = [new ShelfModel("box", "A box", "", "Ann", "CC0", "", "Things", Keep(archive, "zip"), archive.Length, picture, 20, 8, 12, 0, true)],
            Films = [new ShelfFilm("green", "Green", "Ann", "", "", "PT40S", picture, [new ShelfStream(360, Keep(File.ReadAllBytes(TestFilm.Long), "mp4"))])],
            Things = [new ShelfThing("owl", false, "An owl", "", "Ann", "0.1.0", KeepOwl("prev"), KeepOwl("dat"))],
        }.Save(folder);
        return folder;

        string KeepOwl(string extension) => Keep(File.ReadAllBytes($"{owl}.{extension}"), extension);

        string Keep(byte[] file, string extension)
        {
            string name = ContentFiles.NameOf(file, extension);
            File.WriteAllBytes(Path.Combine(folder, name), file);
            return name;
        }
    }
}
