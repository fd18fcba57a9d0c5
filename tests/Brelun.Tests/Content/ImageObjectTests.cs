/*
 * Checks pictures that come into a world from a web address, a dropped file or a save: their size
 * and place, how often they are fetched, and what is said when they fail. Serve and Script.Answer
 * queue what the server sends, which must happen before SpawnImage; Run then gives the picture
 * time to load. Dropped files lie in temporary folders, which the tests delete only after the
 * worlds have had time to read them. Scenes are read and changed through In.
 */
using Brelun.Content;
using Brelun.Controls;
using Brelun.Manipulation;
using Brelun.Xr;
using Cloud.Script;
using Platform.Graphics;
using Platform.Maths;
using Platform.Physics;
using Mode = Brelun.Content.BrelunModel.CollisionMode;

namespace Brelun.Tests.Content;

public sealed class ImageObjectTests : CloudTest
{
    private const string k_cat = "/pictures/cat.png", k_dance = "/pictures/dance.gif";

    /// <summary>
    /// Twice as wide as high, so swapped sides would show. Some tests cut it after 500 bytes, so
    /// the file must be longer than that.
    /// </summary>
    private static readonly byte[] s_png = MakePng(1000, 500);

    /// <summary>
    /// Four bytes a pixel, all at 255, make an opaque white picture.
    /// </summary>
    private static byte[] MakePng(int width, int height)
    {
        byte[] pixels = new byte[width * height * 4];
        Array.Fill(pixels, (byte)255);
        return PictureFile.ToPng(width, height, pixels);
    }

    /// <summary>
    /// Address and collision mode are set in one go with the spawn. The image comes back before it
    /// has loaded, so its state and size mean something only after a Run.
    /// </summary>
    private static ImageNetworkObject SpawnImage(World world, string url, Mode mode = Mode.BasicBox) => In(world, () =>
    {
        var image = ItemManager.Instance.Spawn(GameManager.m_imageObjectItemId, ItemType.Internal, new Vector3(0, 1, 1), Quaternion.Identity, 0)!
            .Get<ImageNetworkObject>()!;
        image.InitializeWith(url);
        image.LocalSetCollisionMode(mode);
        return image;
    });

    /// <summary>
    /// Counts over all worlds of a test, as they ask the same server. The path must match exactly.
    /// </summary>
    private int CountAsked(string path) => Script.Received.Count(request => request.Path == path);

    [Fact]
    public void Everybody_sees_the_picture_and_fetches_it_once()
    {
        // Served twice, once for each world.
        Serve(k_cat, s_png);
        Serve(k_cat, s_png);
        World[] worlds = StartTwo();
        ImageNetworkObject[] images = [.. Enumerable.Range(0, 5).Select(_ => SpawnImage(worlds[0], k_cat))];
        Run(1);
        // Sorted, so that the order within the table doesn't matter.
        Assert.Equal(["I_CO", "I_URL"], images[0].Get<PropertyClass>()!.GetProperties(images[0])!.Keys.Order());
        foreach (World world in worlds)
            foreach (ImageNetworkObject image in images)
            {
                ImageNetworkObject seen = SeenBy(world, image)!;
                Assert.True(seen.GetState() == ImageNetworkObject.ObjectState.SUCCESS, Drive(world, "texts"));
                Vector3 size = In(world, () => GameUtils.GetBounds(seen.Transform, useOnlyRenderables: true).Size);
                Assert.True(Vector3.Distance(new Vector3(0.2f, 0.1f, 0), size) < 1e-3f);
                // The picture itself is flat, but its box is 0.005 thick.
                Assert.Equal(new Vector3(0.2f, 0.1f, 0.005f), seen.SceneObject.GetBelow<BrelunModel>()!.Get<BoxCollider>()!.WorldBounds.Size,
                    (a, b) => Vector3.Distance(a, b) < 1e-3f);
            }
        // Ten images in two worlds make two requests: within a world the five share one download.
        Assert.Equal(2, CountAsked(k_cat));
        // The cache files a picture under the hash of its address, just as it was given to
        // InitializeWith.
        string key = GameUtils.GetSHA256(k_cat)!;
        Assert.All(worlds, world => Assert.True(In(world, () => PersistentFileCacheManager.Instance.GetWebCache().IsInPersistentModels(key, "img.png", null, out _))));
    }

    [Fact]
    public void A_picture_dragged_out_of_a_browser_comes_too()
    {
        // The space stays escaped all the way, so the address that is dropped asks for the same
        // path that is served.
        World world = StartWithCloud();
        Serve("/a%20cat.png", MakePng(20, 10));
        In(world, () => world.DropFile(new Uri(Server.Home, "/a%20cat.png").AbsoluteUri));
        Run(2);
        Assert.True(world.FindAll<ImageNetworkObject>().Single().ModelIsReady);
    }

    [Theory]
    [InlineData(100, 100, 0.2f, 0.2f)]
    [InlineData(10, 200, 0.025f, 0.5f)]
    [InlineData(4000, 100, 0.8f, 0.02f)]
    public void Every_picture_comes_in_a_size_in_which_it_can_be_taken(int width, int height, float wide, float high)
    {
        // The measure is a width of 0.2, and the shape is kept. 10 by 200 would be 4 high and
        // shrinks to 0.5, which leaves it 0.025 wide; 4000 by 100 would be only 0.005 high and
        // grows to 0.02, which makes it 0.8 wide.
        Serve(k_cat, MakePng(width, height));
        World world = StartWithCloud();
        ImageNetworkObject image = SpawnImage(world, k_cat);
        Run(1);
        Vector3 size = In(world, () => GameUtils.GetUnturnedBounds(image.Transform).Size);
        Assert.Equal((wide, high), (MathF.Round(size.X, 3), MathF.Round(size.Y, 3)));
    }

    [Theory]
    [InlineData(0, 0.8f, 4)]
    [InlineData(1, 0.8f, 9)]
    [InlineData(1, 0.1f, 4)]
    public void Pictures_that_are_dropped_on_one_spot_dont_hide_each_other(float pause, float height, int count)
    {
        World world = StartWithCloud();
        string[] files = [.. Enumerable.Range(1, count).Select(i => Path.Combine(Directory.CreateTempSubdirectory().FullName, $"{i}.png"))];
        // Each picture is a pixel wider than the one before, so no two files are the same.
        for (int i = 0; i < files.Length; i++)
            File.WriteAllBytes(files[i], MakePng(200 + i, 100));
        foreach (string file in files)
        {
            In(world, () => world.DropFile(file, new Vector2(0.5f, height)));
            // A pause of 0 drops them at once, before any has loaded; a pause of 1 lets each
            // arrive before the next.
            Run(pause);
        }
        Run(2);
        Array.ForEach(files, file => Directory.Delete(Path.GetDirectoryName(file)!, recursive: true));
        Vector3[] places = [.. world.FindAll<ImageNetworkObject>().Select(image => image.Transform.Position)];
        Assert.Equal(files.Length, places.Length);
        // Takes each pair once: nine pictures make 36 pairs.
        Assert.All(places.SelectMany((_, i) => places.Skip(i + 1), static (one, other) => Vector3.Abs(one - other)),
            apart => Assert.True(apart.X > 0.2f || apart.Y > 0.1f, string.Join(' ', places)));
    }

    [Theory]
    [InlineData(0.5f, 0.8f)]
    [InlineData(0.15f, 0.7f)]
    [InlineData(0.5f, 0.5f)]
    [InlineData(0.5f, 0.2f)]
    public void Of_twenty_pictures_that_are_dropped_at_once_each_is_seen(float x, float y)
    {
        World world = StartWithCloud();
        string folder = Directory.CreateTempSubdirectory().FullName;
        string[] files = [.. Enumerable.Range(0, 20).Select(i => Path.Combine(folder, $"{i}.png"))];
        for (int i = 0; i < files.Length; i++)
            File.WriteAllBytes(files[i], MakePng(200 + i, 150));
        // The drops happen in a single action, so no picture has its place yet when the next one
        // is dropped.
        In(world, () => Array.ForEach(files, file => world.DropFile(file, new Vector2(x, y))));
        Run(3);
        Directory.Delete(folder, recursive: true);
        In(world, () =>
        {
            ImageNetworkObject[] pictures = [.. world.FindAll<ImageNetworkObject>()];
            Assert.Equal(files.Length, pictures.Length);
            Vector3 eye = GameCamera.main.Transform.Position;
            Assert.All(pictures, picture =>
            {
                Vector3 way = picture.Transform.Position - eye;
                Assert.True(GameUtils.IsInCameraView(picture.Transform.Position, GameCamera.main, 0), $"one is out of sight at {picture.Transform.Position}");
                // A ray from the eye to the middle of the picture must meet that picture first. If
                // it meets something else, the message names it; if it meets nothing, there is no
                // name to give.
                Assert.True(world.Physics.Raycast(new Ray(eye, Vector3.Normalize(way)), 10, out RayHit seen, Layers.k_solid)
                    && seen.SceneObject.IsBelow(picture.SceneObject),
                    $"{seen.SceneObject?.Name} is before the one at {picture.Transform.Position}");
            });
        });
    }

    /// <summary>Shelves have sides, boards and vases; cushions lie before the back of a sofa.</summary>
    [Fact]
    public void A_picture_is_seen_wherever_at_a_wall_it_is_let_go()
    {
        World world = Start();
        In(world, () =>
        {
            Vector3 eye = GameCamera.main.Transform.Position;
            var hidden = new List<Vector3>();
            // Looks in 1200 directions: the whole division gives 20 rows, from -8 to 20.5 in steps
            // of 1.5, and the remainder gives 60 columns.
            for (int i = 0; i < 60 * 20; i++)
            {
                Vector3 way = Rotation.FromEuler(new Vector3(i / 60 * 1.5f - 8, i % 60, 0)).Rotate(Vector3.UnitZ);
                // Directions that end in the open or on something that is no wall are passed over.
                if (!world.Physics.Raycast(new Ray(eye, way), 10, out RayHit wall, Layers.k_solid, triggers: false) || !PicturePlace.IsWall(wall.Normal))
                    continue;
                // This is the way from the eye to the place that was found, not the place itself.
                Vector3 place = PicturePlace.Find(world, wall.Point, wall.Normal, new Vector2(0.2f, 0.15f)).Position - eye;
                // The ray ends 0.01 before the place, so the wall that carries the picture doesn't
                // count as hiding it.
                if (world.Physics.Raycast(new Ray(eye, Vector3.Normalize(place)), place.Length() - 0.01f, out _, Layers.k_solid, triggers: true, SightLine.FillsRoom))
                    hidden.Add(wall.Point);
            }
            // Points are collected rather than checked one by one, so a failure lists every spot
            // at once.
            Assert.Empty(hidden);
        });
    }

    [Fact]
    public void A_picture_that_is_dropped_between_two_rooms_stands_in_the_next_one()
    {
        World world = StartWithCloud();
        string folder = Directory.CreateTempSubdirectory().FullName, file = Path.Combine(folder, "late.png");
        File.WriteAllBytes(file, MakePng(200, 100));
        EnterDen(world);
        Run(0.5f);
        // Dropped half a second after the way to the other room has begun.
        In(world, () => world.DropFile(file, new Vector2(0.5f, 0.8f)));
        Run(5);
        Directory.Delete(folder, recursive: true);
        // The world must have arrived, or the picture below would be counted in the wrong place.
        Assert.True(In(world, () => NetManager.Instance.IsOnline));
        Assert.Single(world.FindAll<ImageNetworkObject>());
    }

    [Fact]
    public void Copies_outlive_the_one_that_loaded_and_the_last_one_frees_the_picture()
    {
        // Served once for three images and for the one that is spawned at the end.
        Serve(k_dance, new GifSketch(20, 10).Add(10).Add(20).Add(30).ToFile());
        World world = StartWithCloud();
        ImageNetworkObject[] images = [.. Enumerable.Range(0, 3).Select(_ => SpawnImage(world, k_dance))];
        Run(0.5f);
        Texture texture = TextureOf(images[2]);
        // Copies share one texture, so it may be freed only when the last of them is gone.
        Assert.Same(texture, TextureOf(images[0]));
        In(world, () => images[0].Get<Interactible>()!.DespawnRequest());
        Run(0.2f);
        int version = texture.Version;
        Run(0.5f);
        // The version rises as the animation goes on. About five steps in half a second show that
        // it still runs without the first image, and that two remaining copies don't drive it at
        // double speed.
        Assert.InRange(texture.Version - version, 4, 6);
        Assert.False(texture.IsDestroyed);
        In(world, () => images[1].Get<Interactible>()!.DespawnRequest());
        In(world, () => images[2].Get<Interactible>()!.DespawnRequest());
        Run(0.2f);
        Assert.True(texture.IsDestroyed);

        // The texture is gone by now, so this one is built anew from the cache; the count of
        // requests stays at one.
        ImageNetworkObject again = SpawnImage(world, k_dance);
        Run(0.5f);
        Assert.Equal(ImageNetworkObject.ObjectState.SUCCESS, again.GetState());
        Assert.Equal(1, CountAsked(k_dance));
    }

    [Fact]
    public void A_saved_picture_keeps_its_size_and_needs_no_web_again()
    {
        Serve(k_cat, s_png);
        World world = StartWithCloud();
        ImageNetworkObject image = SpawnImage(world, k_cat, Mode.None);
        Run(0.5f);
        In(world, () => image.Get<Interactible>()!.LocalScaleTo(0.7f));
        DataSave save = In(world, () => PersistenceManager.Instance.BuildDataSave(image.SceneObject, out DataSave built) ? built : null)!;
        In(world, () => image.Get<Interactible>()!.DespawnRequest());
        Run(0.2f);
        // From here on the world has no server to ask, so the picture can't be fetched again.
        world.Web.Home = Task.FromResult<Uri?>(null);
        ImageNetworkObject loaded = Load(), boundless = Load();
        // A scale far beyond reason; the check below wants the width to end near 1000 at most.
        In(world, () => boundless.Get<Interactible>()!.LocalScaleTo(1e6f));
        Run(0.5f);
        Assert.InRange(In(world, () => GameUtils.GetBounds(boundless.Transform, useOnlyRenderables: true).Size.X), 0.7f, 1001);
        // The scale is the width of the picture, so 0.7 is found again as 0.7.
        Assert.Equal(0.7f, In(world, () => GameUtils.GetBounds(loaded.Transform, useOnlyRenderables: true).Size.X), 1e-3f);
        // The picture was spawned with Mode.None, which is kept by the save and turns its box into
        // a trigger.
        Assert.True(loaded.SceneObject.GetBelow<BrelunModel>()!.Get<BoxCollider>()!.IsTrigger);

        // Both images come from the same save, so one can be scaled without spoiling what the
        // other shows.
        ImageNetworkObject Load() => In(world, () => ItemManager.Instance.Spawn(save.persistentData, save.binaryDataRepository, Vector3.Zero, Quaternion.Identity, 0)!
            .Get<ImageNetworkObject>()!);
    }

    /// <summary>As one that comes to a far wall.</summary>
    [Fact]
    public void A_picture_that_is_saved_before_it_is_seen_comes_as_large_as_it_would()
    {
        Serve(k_cat, s_png);
        World world = StartWithCloud();
        ImageNetworkObject image = SpawnImage(world, k_cat);
        image.Growth = 3;
        // A single step is too short for the picture to load, so the save has to carry the growth
        // and not a finished size.
        Step();
        DataSave save = In(world, () => PersistenceManager.Instance.BuildDataSave(image.SceneObject, out DataSave built) ? built : null)!;
        SceneObject loaded = In(world, () => ItemManager.Instance.Spawn(save.persistentData, save.binaryDataRepository, Vector3.Zero, Quaternion.Identity, 0)!);
        Run(0.5f);
        Assert.Equal(3 * In(world, static () => GameManager.Instance.GetDefaultImageSize()), loaded.Get<Interactible>()!.m_currentScale, 1e-3f);
    }

    [Theory]
    [InlineData("/pictures/cat.tiff", 200, "Invalid file format")]
    [InlineData("/pictures/cat.png", 404, "Download failed, Code: 404")]
    [InlineData("/pictures/cat.png", 200, "Empty image")]
    [InlineData("/pictures/dance.gif", 200, "Empty image")]
    public void What_is_no_picture_ends_in_a_message(string url, int code, string message)
    {
        // Only the first 500 bytes are sent in each case. The first case fails by its ending and
        // the second by its code; the last two arrive but can't be read, one of them a PNG under
        // the name of a GIF.
        Script.Answer("GET " + url, new ScriptedAnswer(code, s_png[..500]));
        World world = StartWithCloud();
        ImageNetworkObject image = SpawnImage(world, url);
        Run(1);
        Assert.Equal(ImageNetworkObject.ObjectState.ERROR, image.GetState());
        Assert.Contains(message, Drive(world, "texts"));
        // Only what nobody will ever see can be removed by one press.
        bool isDamaged = message == "Empty image";
        // Remove is offered for a picture that arrived damaged, but not for a wrong ending or a
        // failed download, where the object stays.
        Assert.Equal(isDamaged, Drive(world, "texts").Contains("Remove", StringComparison.Ordinal));
        if (isDamaged)
            Drive(world, "click Remove\nwait 0.2");
        Assert.Equal(isDamaged, !image.IsAlive());
        // A failed picture must leave nothing in the cache, or the next image with this address
        // would find it there.
        Assert.False(In(world, () => PersistentFileCacheManager.Instance.GetWebCache().IsInPersistentModels(GameUtils.GetSHA256(url), "img.png", "*", out _)));
    }

    [Theory]
    [InlineData("file:///etc/hostname.png")]
    [InlineData("../../secret.png")]
    [InlineData("ftp://brelun.example/cat.png")]
    public void Addresses_lead_to_the_web_only(string url)
    {
        World world = StartWithCloud();
        ImageNetworkObject image = SpawnImage(world, url);
        Run(1);
        Assert.Equal(ImageNetworkObject.ObjectState.ERROR, image.GetState());
        // The error must come before any request, so the server has not heard of the address.
        Assert.Equal(0, CountAsked(url));
    }

    [Fact]
    public void What_has_spoiled_in_the_cache_is_fetched_again()
    {
        Serve(k_cat, s_png);
        World world = StartWithCloud();
        string key = GameUtils.GetSHA256(k_cat)!;
        // Puts a cut file exactly where the loader looks first, under the key and name it uses
        // itself.
        In(world, () => PersistentFileCacheManager.Instance.GetWebCache().SaveByteArrayToPersistentModels(s_png[..500], key, "img.png"));
        ImageNetworkObject image = SpawnImage(world, k_cat);
        Run(1);
        Assert.Equal(ImageNetworkObject.ObjectState.SUCCESS, image.GetState());
        // The length shows that the whole picture has taken the place of the 500 bytes, so the
        // next image can load from the cache.
        Assert.True(In(world, () => PersistentFileCacheManager.Instance.GetWebCache()
            .IsInPersistentModels(key, "img.png", null, out string? path) && world.Data.Files.Read(path).Length == s_png.Length));
    }

    /// <summary>
    /// Works only after the picture has loaded, as material and texture are taken to be there.
    /// </summary>
    private static Texture TextureOf(ImageNetworkObject image) => image.SceneObject.GetBelow<MeshRenderer>()!.Material!.Texture!;
}
