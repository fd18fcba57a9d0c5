/*
 * Tests how models come into the room as networked objects: from a scripted library, from the
 * cache, from another world and from dropped files. GiveBox or GiveArchive puts the library's
 * answers in place, Spawn makes an object for a uid, and Run or Step lets time pass until its
 * state can be checked. Drop is the other way in, with a file let go at a point of the view.
 * Loading takes several steps, so a check that comes too early sees a model still on its way.
 * WriteBox supplies a plain model for both ways.
 */
using System.IO.Compression;
using Brelun.Content;
using Brelun.Content.Cloud;
using Brelun.Manipulation;
using Brelun.UI;
using Brelun.Xr;
using Cloud.Script;
using Platform.Graphics;
using Platform.Maths;
using Platform.Models.Gltf;
using Platform.Physics;
using Platform.Storage;
using Mode = Brelun.Content.BrelunModel.CollisionMode;
using State = Brelun.Content.SketchfabNetworkObject.ObjectState;

namespace Brelun.Tests.Content;

public sealed class ModelObjectTests : CloudTest, I_GetImportsCallback
{
    private const string k_details = """
        {"uid":"box","name":"Box","description":"One. Two","faceCount":12,"isDownloadable":true,"animationCount":0,
        "license":{"label":"CC Attribution-nonCOMMERCIAL- NoDerivs"}}
        """;

    /// <summary>
    /// FetchImportsComplete adds to this list and doesn't clear it, so a test that asked twice
    /// would find both answers in it.
    /// </summary>
    private readonly List<BrelunImport> m_imports = [];

    /// <summary>
    /// Objects with the same uid share one download and one mesh. The mesh lives until the last of
    /// them is gone, and a later object is loaded from what was kept.
    /// </summary>
    [Fact]
    public void A_model_is_fetched_once_and_its_copies_follow()
    {
        World world = StartAsReader();
        GiveBox(world);
        SketchfabNetworkObject first = Spawn(world, "box"), second = Spawn(world, "box");
        var states = new List<State>();
        // A state is noted when it differs from the last one noted, so the list shows their order
        // however many steps each takes. A state that came and went within one step would be
        // missed, so each has to last until a step ends. Forty steps are the limit for a model
        // that never gets ready.
        for (int i = 0; i < 40 && !first.IsReady; i++)
        {
            Step();
            if (states.Count == 0 || states[^1] != first.GetState())
                states.Add(first.GetState());
        }
        Assert.Equal([State.NONE, State.DOWNLOADING, State.DECOMPRESSING, State.LOADING, State.SUCCESS], states);
        // The login has sent a GET as well, so this number means nothing by itself. It is compared
        // with later counts, to show that no request was added.
        int asked = Downloads;
        SketchfabNetworkObject third = Spawn(world, "box");
        Run(1);

        Assert.True(second.IsReady && third.IsReady);
        Assert.Equal(asked, Downloads);
        Assert.Equal(MeshOf(first), MeshOf(third));
        Assert.Equal(0.39f, In(world, () => GameUtils.GetUnturnedBounds(third.Transform)).Size.LargestComponent(), 3);
        Assert.Equal("S:box", third.GetAuthorsListSerialized().Single());
        // The faces and the title come straight from k_details. The description is set one
        // sentence to a line and the missing full stop is added: "One. Two" becomes "One.", "Two."
        // and a line break after both.
        Assert.Equal((12, 3, "Box", "One.\nTwo.\n"), (third.GetTriangleCount(), third.GetLicenseMask(), third.GetTitle(), third.GetDescription()));

        // The cache makes another program independent of the library.
        Mesh mesh = MeshOf(first)!;
        In(world, () => first.Get<Interactible>()!.DespawnRequest());
        Run(0.1f);
        Assert.False(mesh.IsDestroyed);
        // The third object is asked to go only if the second one agreed. Both have to leave,
        // because a single user would keep the mesh alive.
        In(world, () => second.Get<Interactible>()!.DespawnRequest() && third.Get<Interactible>()!.DespawnRequest());
        Run(0.5f);
        Assert.True(mesh.IsDestroyed);
        // The mesh is destroyed by now, so this object has to load again, and the equal count
        // below shows that it does so without the library.
        SketchfabNetworkObject later = Spawn(world, "box");
        Run(0.5f);
        Assert.True(later.IsReady);
        Assert.Equal(asked, Downloads);
    }

    [Fact]
    public void Others_see_it_in_the_same_size_and_need_an_account_of_their_own()
    {
        World ann = StartOnline(), ben = StartOnline(), cleo = StartOnline();
        foreach (World world in new[] { ann, ben, cleo })
            world.Web.Home = Task.FromResult<Uri?>(Server.Home);
        LogIn(ann);
        LogIn(ben);
        LogIn(cleo);
        // Cleo had an account and left it before the model came, so her copy knows the uid but may
        // not fetch the model.
        In(cleo, () => SketchfabManager.Instance.Logout());
        // Answers to the same route are used up in the order in which they were given. Ann and Ben
        // both fetch the model with their own accounts, which takes two sets.
        for (int i = 0; i < 2; i++)
            GiveBox(ann);
        SketchfabNetworkObject model = Spawn(ann, "box");
        Run(2);

        SketchfabNetworkObject seen = SeenBy(ben, model)!, missing = SeenBy(cleo, model)!;
        Assert.True(seen.IsReady);
        Assert.Equal(0.39f, In(ben, () => GameUtils.GetUnturnedBounds(seen.Transform)).Size.LargestComponent(), 3);
        Assert.Equal(State.ERROR_NOT_AUTHENTICATED, missing.GetState());
        Assert.Contains("Error: Not authenticated<br>Log into your Sketchfab account", missing.SceneObject.GetAllBelow<UIText3D>().Select(text => text.m_text));
        // The mode is set on Ben's copy and read from Ann's object, so it has to travel back to
        // the one who brought the model. A concave mesh also rules out physics, which the second
        // value shows.
        In(ben, () => seen.LocalSetCollisionMode(Mode.MeshColliderConcave));
        Run(0.5f);
        Assert.Equal((Mode.MeshColliderConcave, false), (model.GetCollisionMode(), model.ModelCanHavePhysics));
    }

    [Fact]
    public void A_model_that_came_before_the_login_is_shown_after_it()
    {
        // The first request for a guest's access fails, which leaves the world without an account.
        // Nothing below logs in or touches the model again: time alone has to bring the access and
        // then the model.
        Script.Answer("GET /library/guest", 500);
        World world = StartWithCloud();
        GiveBox(world);
        SketchfabNetworkObject model = Spawn(world, "box");
        Run(0.5f);
        Assert.Equal(State.ERROR_NOT_AUTHENTICATED, model.GetState());
        Run(12);
        Assert.True(model.IsReady);
    }

    /// <summary>Also the cache knows it, which has nothing else to tell.</summary>
    [Fact]
    public void What_isnt_for_everybody_says_so_in_every_copy()
    {
        World[] worlds = StartTwo();
        foreach (World world in worlds)
        {
            LogIn(world);
            // These answers go in before the plain ones of GiveBox and are therefore used first,
            // one for each of the two worlds.
            Script.Answer("GET /models/v3/models/box", 200, k_details.Replace("{\"uid\"", "{\"isAgeRestricted\":true,\"uid\""));
        }
        GiveBox(worlds[0]);
        SketchfabNetworkObject first = Spawn(worlds[0], "box");
        Run(2);
        Assert.True(first.GetIsRestricted() && SeenBy(worlds[1], first)!.GetIsRestricted());

        In(worlds[0], () => first.Get<Interactible>()!.DespawnRequest());
        Run(0.5f);
        // The first object is gone, so this one is made from the cache, and the restriction has to
        // be found there too.
        SketchfabNetworkObject cached = Spawn(worlds[0], "box");
        Run(1);
        var record = new PersistentData();
        var bytes = new BinarySaveDataRepository();
        Assert.True(In(worlds[0], () => cached.Get<Persistence>()!.Save(record, bytes)));
        // No time passes between this spawn and the check, so a loaded object has to know of its
        // restriction at once and not after the model has been read.
        NetworkObject saved = In(worlds[0], () => ItemManager.Instance.Spawn(record, bytes, default, Quaternion.Identity, 0)!.Get<NetworkObject>()!);
        Assert.True(cached.GetIsRestricted() && saved.GetIsRestricted());
        // The second world asks its whole stage, which has to find the restriction on a copy
        // somewhere below it.
        Assert.True(In(worlds[1], () => StageOf(worlds[1]).GetIsRestrictedWithChildren()));
    }

    [Fact]
    public void A_model_that_the_services_of_the_room_never_had_comes_from_whoever_brings_it()
    {
        World[] worlds = StartTwo();
        foreach (World world in worlds)
            LogIn(world);
        // The model is put straight into the first world's cache, under an id for which the script
        // has no answer. It is unpacked in a temporary folder and then moved, as the cache takes
        // over a finished folder. The second world can get it from the first one alone.
        In(worlds[0], () =>
        {
            PersistentFileCache cache = PersistentFileCacheManager.Instance.GetSketchfabCache();
            string folder = cache.GetUniqueTemporaryStoragePath();
            ModelArchive.Unpack(World.Current.Data.Files, WriteBox(World.Current).ToArchive(), folder);
            Assert.True(cache.MoveToPersistentModels(folder, "older"));
        });
        SketchfabNetworkObject model = Spawn(worlds[0], "older");
        Run(3);
        Assert.True(model.IsReady && SeenBy(worlds[1], model)!.IsReady);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_dropped_model_stands_there_for_everybody(bool isPacked)
    {
        World ann = StartOnline(), ben = StartOnline();
        foreach (World world in new[] { ann, ben })
            world.Web.Home = Task.FromResult<Uri?>(Server.Home);
        // The writer gives either an archive of several files or one binary file, and both have to
        // end in the same way for the two worlds.
        GltfWriter writer = In(ann, () => WriteBox(ann));
        Drop(ann, isPacked ? writer.ToArchive() : writer.ToBytes());

        SketchfabNetworkObject model = ann.FindAll<SketchfabNetworkObject>().Single(), seen = SeenBy(ben, model)!;
        Assert.True(model.IsReady && seen.IsReady);
        // Its lower side is on what was under the mouse.
        Bounds box = In(ann, () => GameUtils.GetBounds(model.Transform, useOnlyRenderables: true));
        // The ray starts in the middle of the model. Without the layers StaticObj and DynamicObj
        // it passes through the model itself and meets what lies beneath, whose height has to
        // match the lower side to two decimals.
        Assert.True(ann.Physics.Raycast(new Ray(box.Center, -Vector3.UnitY), 5, out Platform.Physics.RayHit below,
            Layers.k_pointable & ~(1 << Layers.StaticObj | 1 << Layers.DynamicObj), triggers: false));
        Assert.Equal(box.Min.Y, below.Point.Y, 2);
    }

    /// <summary>A Mac puts notes about its files into the archive, under the same names.</summary>
    [Fact]
    public void A_model_is_found_however_it_was_packed()
    {
        World world = StartWithCloud();
        byte[] model = In(world, () => WriteBox(world).ToBytes());
        // The second entry has the ending of a model but holds mere text, so choosing by the
        // ending alone could pick the wrong one. The real one has its ending in capitals and lies
        // in a folder.
        Drop(world, Zip(("box/BOX.GLB", model), ("__MACOSX/box/._BOX.GLB", "notes"u8.ToArray())));
        Assert.True(world.FindAll<SketchfabNetworkObject>().Single().IsReady);
    }

    /// <summary>Some stand far from their own origin, others are measured in millimetres.</summary>
    [Theory]
    [InlineData(50_000, 1)]
    [InlineData(0, 20_000)]
    [InlineData(0, 5e7f)]
    [InlineData(0, 1e-5f)]
    public void Any_model_can_be_touched_wherever_its_points_are(float place, float size)
    {
        World world = StartWithCloud();
        Drop(world, In(world, () => WriteBox(world, new Vector3(place, 0, place / 2), size).ToBytes()));
        SketchfabNetworkObject model = world.FindAll<SketchfabNetworkObject>().Single();
        // A ray of length 1 from here ends at the height of the model's own position. It can only
        // meet a surface above that, so a hit also shows that the position lies below the top of
        // the model and not far away with its points.
        Vector3 above = model.Transform.Position + Vector3.UnitY;
        // It is twice as wide as high.
        float top = model.Transform.Position.Y + In(world, () => GameManager.Instance.GetDefault3DModelSize()) / 4;
        // The shape for touching is built anew in each mode, and each has to give the same top
        // within 2 mm. With a width of D the box is D/2 high, and its top lies D/4 above its
        // middle.
        foreach (BrelunModel.CollisionMode mode in Enum.GetValues<BrelunModel.CollisionMode>())
        {
            In(world, () => model.LocalSetCollisionMode(mode));
            Run(0.1f);
            Assert.True(world.Physics.Raycast(new Ray(above, -Vector3.UnitY), 1, out Platform.Physics.RayHit hit), $"{mode}");
            Assert.Same(model, hit.Collider.SceneObject.GetAbove<SketchfabNetworkObject>());
            Assert.Equal(top, hit.Point.Y, 0.002f);
        }
        // Doubling the current scale has to double the width, whatever scale the model needed to
        // reach its default size. The quotient is therefore 2 for a box of 0.00001 as for one of
        // 50 million.
        float side = In(world, () =>
        {
            var hand = model.Get<Interactible>()!;
            hand.LocalScaleTo(hand.m_currentScale * 2);
            return GameUtils.GetUnturnedBounds(model.Transform).Size.X / GameManager.Instance.GetDefault3DModelSize();
        });
        Assert.Equal(2, side, 0.01f);
        // Extreme sizes could pass the checks above and still leave unusable numbers on the way.
        // The lines found are joined into the message, so a failure names them.
        string[] broken = [.. Log.Lines.Where(line => line.Contains("broken number"))];
        Assert.True(broken.Length == 0, string.Join("\n", broken));
    }

    /// <summary>There it would stand on the floor, where nobody sees it.</summary>
    [Fact]
    public void A_model_that_is_dropped_behind_the_table_comes_to_stand_on_it()
    {
        World world = StartWithCloud();
        // At 0.5 the point lies higher in the view than the 0.3 of the other drops and looks past
        // the table. The range below is one of height alone.
        Drop(world, In(world, () => WriteBox(world).ToBytes()), height: 0.5f);
        Assert.InRange(world.FindAll<SketchfabNetworkObject>().Single().Transform.Position.Y, 0.9f, 1.2f);
    }

    [Fact]
    public void A_model_as_text_takes_the_files_that_are_dropped_with_it()
    {
        World world = StartWithCloud();
        string folder = Directory.CreateTempSubdirectory().FullName;
        using (var archive = new ZipArchive(new MemoryStream(In(world, () => WriteBox(world).ToArchive()))))
            archive.ExtractToDirectory(folder);
        string[] files = Directory.GetFiles(folder);
        // The test needs a model that is spread over several files. With a single one, the first
        // drop below would already be complete.
        Assert.True(files.Length > 1);
        string model = Array.Find(files, file => file.EndsWith(".gltf"))!;
        // Some programs begin each text with a mark.
        File.WriteAllText(model, File.ReadAllText(model), System.Text.Encoding.UTF8);

        // Dropped alone, the text can't find its other files: no object may appear, and the
        // message has to say what is missing.
        In(world, () => world.DropFile(model, new Vector2(0.5f, 0.3f)));
        Run(1);
        Assert.Empty(world.FindAll<SketchfabNetworkObject>());
        Assert.Contains("is missing:", Drive(world, "texts"));
        // The files are dropped within one visit to the world, with no step between them, so they
        // count as belonging together whatever their order. The folder may go only after the
        // models have been read, hence the wait before it is deleted.
        In(world, () => Array.ForEach(files, file => world.DropFile(file, new Vector2(0.5f, 0.3f))));
        Run(3);
        Directory.Delete(folder, recursive: true);
        Assert.True(world.FindAll<SketchfabNetworkObject>().Single().IsReady);
        Assert.DoesNotContain("can't be shown", Drive(world, "texts"));
    }

    [Fact]
    public void Binary_models_share_a_picture_that_is_dropped_with_them_and_name_one_that_is_missing()
    {
        World world = StartWithCloud();
        string folder = Directory.CreateTempSubdirectory().FullName;
        string[] files = [.. new[] { "tree.glb", "paint.png", "rock.GLB" }.Select(name => Path.Combine(folder, name))];
        // This model names its picture with a folder and a capital letter, while the file dropped
        // is plain paint.png. It has to be found by its bare name, whatever its case.
        File.WriteAllBytes(files[0], WriteTriangle("Textures/Paint.png"));
        File.WriteAllBytes(files[1], PictureFile.ToPng(1, 1, [200, 0, 0, 255]));
        File.WriteAllBytes(files[2], WriteTriangle("paint.png"));

        In(world, () => Array.ForEach(files, file => world.DropFile(file, new Vector2(0.5f, 0.3f))));
        Run(3);
        Assert.Equal(2, world.FindAll<SketchfabNetworkObject>().Count);
        Assert.All(world.FindAll<Brelun3DModel>(), model => Assert.NotNull(model.SceneObject.GetAllBelow<MeshRenderer>().First().Materials[0].Texture));
        // A picture that was used by a model must not also turn up as an object of its own.
        Assert.Empty(world.FindAll<ImageNetworkObject>());

        // Now the picture isn't among the dropped files. The model is still shown, as the third
        // one that is ready, and a message names what it lacks.
        In(world, () => world.DropFile(files[2], new Vector2(0.5f, 0.3f)));
        Run(1.5f);
        Directory.Delete(folder, recursive: true);
        Assert.Contains("paint.png is missing:", Drive(world, "texts"));
        Assert.Equal(3, world.FindAll<SketchfabNetworkObject>().Count(model => model.IsReady));
    }

    /// <summary>
    /// Builds a binary model with one triangle whose material points to a picture outside the file.
    /// The name goes into the JSON as it is, so it must be plain ASCII without quotes or
    /// backslashes.
    /// </summary>
    private static byte[] WriteTriangle(string picture)
    {
        // Three points of three floats make 9 * 4 = 36 bytes, the length that the buffer states
        // below. They are written into the text itself, so the file needs no binary chunk.
        string numbers = Convert.ToBase64String(System.Runtime.InteropServices.MemoryMarshal.AsBytes<float>([0, 0, 0, 0, 1, 0, 1, 0, 0]));
        // Two braces mark a hole in this string. The closing braces after the texture's index are
        // therefore kept apart by spaces, as two in a row wouldn't compile.
        string text = $$"""
            {"asset":{"version":"2.0"},"buffers":[{"byteLength":36,"uri":"data:application/octet-stream;base64,{{numbers}}"}],
            "bufferViews":[{"buffer":0,"byteLength":36}],"accessors":[{"bufferView":0,"componentType":5126,"count":3,"type":"VEC3"}],
            "images":[{"uri":"{{picture}}"}],"textures":[{"source":0}],"materials":[{"pbrMetallicRoughness":{"baseColorTexture":{"index":0} } }],
            "meshes":[{"primitives":[{"attributes":{"POSITION":0},"material":0}]}],"nodes":[{"mesh":0}],"scenes":[{"nodes":[0]}]}
            """;
        // A chunk has to be a multiple of 4 bytes long, filled up with spaces: 501 characters
        // become 504. This counts characters, which equals bytes only for ASCII. The total length
        // adds 12 bytes of file header and 8 of chunk header, which is the 20 below.
        byte[] description = System.Text.Encoding.UTF8.GetBytes(text.PadRight((text.Length + 3) / 4 * 4));
        return [.. "glTF"u8, .. BitConverter.GetBytes(2), .. BitConverter.GetBytes(20 + description.Length),
            .. BitConverter.GetBytes(description.Length), .. "JSON"u8, .. description];
    }

    /// <summary>A frame is for those who saved the model or see it from others.</summary>
    [Fact]
    public void A_dropped_model_that_cant_be_shown_leaves_only_words()
    {
        World world = StartWithCloud();
        Welcome(world);
        Drop(world, Zip(("scene.gltf", """{"asset":{"version":"2.0"},"extensionsRequired":["EXT_new_compression"]}"""u8.ToArray())));
        Assert.Empty(world.FindAll<SketchfabNetworkObject>());
        Assert.Contains("It is compressed with EXT_new_compression", Drive(world, "texts"));

        Drop(world, In(world, () => WriteBox(world).ToBytes()));
        // The list of imports is asked for after one failed and one good drop. A single entry with
        // the good model's id shows that the failed one wasn't saved.
        In(world, () => CloudManager.Instance.PerformCloudRequest(GetImportsCloudRequest.CreateRequest(this)));
        Run(0.5f);
        Assert.Equal(world.FindAll<SketchfabNetworkObject>().Single().GetModelId(), Assert.Single(m_imports).data);
    }

    /// <summary>Not on the first one, nor on the floor before the table.</summary>
    [Fact]
    public void Models_that_are_dropped_on_one_another_stand_beside_each_other()
    {
        World world = StartWithCloud();
        Welcome(world);
        Drive(world, "clear\nhead 0 1.6 0 0 36\nwait 1");
        // Drop waits before it returns, so each model stands there before the next one is aimed at
        // the same point.
        for (int i = 0; i < 4; i++)
            Drop(world, In(world, () => WriteBox(world).ToBytes()), height: 0.5f);
        Bounds[] boxes = [.. world.FindAll<SketchfabNetworkObject>().Select(static model => model.SceneObject.ColliderWorldBounds()!.Value)];
        Assert.Equal(4, boxes.Length);
        Assert.All(boxes, box => Assert.Equal(HomeRoom.TableTop.Y, box.Min.Y, 0.01f));
        // A box also intersects itself, so exactly one hit for each means that no two of the four
        // overlap.
        Assert.All(boxes, box => Assert.Single(boxes, box.Intersects));
    }

    void I_GetImportsCallback.FetchImportsComplete(GetImportsResult result) => m_imports.AddRange(result.GetImportList());

    /// <summary>
    /// Lets a file go in the middle of the view, at a height given as a part of it, and waits. The
    /// temporary file has no telling extension, so its kind has to be seen from its content. It is
    /// deleted after the wait, by which time the world must have finished with it.
    /// </summary>
    private void Drop(World world, byte[] file, float height = 0.3f)
    {
        string path = Path.GetTempFileName();
        File.WriteAllBytes(path, file);
        In(world, () => world.DropFile(path, new Vector2(0.5f, height)));
        Run(3);
        File.Delete(path);
    }

    [Fact]
    public void A_saved_model_keeps_its_size_and_what_is_known_of_it()
    {
        World world = StartAsReader();
        GiveBox(world);
        SketchfabNetworkObject model = Spawn(world, "box");
        Run(1);
        // The box is 2 wide in its file, so a scale of 0.1 makes it 0.2 wide, the size that the
        // loaded object has to show again.
        In(world, () => model.Get<Interactible>()!.LocalScaleTo(0.1f));
        Run(0.2f);
        var record = new PersistentData();
        var bytes = new BinarySaveDataRepository();
        Assert.True(In(world, () => model.Get<Persistence>()!.Save(record, bytes)));
        SketchfabNetworkObject loaded = In(world, () => ItemManager.Instance.Spawn(record, bytes, default, Quaternion.Identity, 0)!.Get<SketchfabNetworkObject>()!);
        Run(1);

        Assert.True(loaded.IsReady);
        Assert.Equal(0.2f, In(world, () => GameUtils.GetUnturnedBounds(loaded.Transform)).Size.LargestComponent(), 3);
        Assert.Equal((12, 3, "Box"), (loaded.GetTriangleCount(), loaded.GetLicenseMask(), loaded.GetTitle()));
    }

    /// <summary>
    /// The rows refuse the three requests of a download one after the other: the details, the link
    /// and the archive itself.
    /// </summary>
    [Theory]
    [InlineData("GET /models/v3/models/box", 404, State.ERROR, "Code: 404")]
    [InlineData("GET /models/v3/models/box/download", 429, State.ERROR, "Download limit reached")]
    [InlineData("GET /box.zip", 500, State.ERROR, "Code: 500")]
    public void A_refusal_is_told(string route, int code, State state, string text)
    {
        World world = StartAsReader();
        // The refusal has to be given before GiveBox, whose good answer for the same route would
        // otherwise be used first. The other two routes keep their good answers, so the loading
        // gets as far as the refused one.
        Script.Answer(route, code);
        GiveBox(world);
        AssertFails(world, "box", state, text);
    }

    [Fact]
    public void Nothing_is_written_outside_of_the_model_and_no_id_leads_elsewhere()
    {
        World world = StartAsReader();
        // The three names lead out of the folder in different ways: upwards, from the root, and
        // through a folder that is left again. The archive has to be refused with the same words
        // as bytes that are no archive.
        GiveArchive(Zip(("../evil.gltf", []), ("/evil.gltf", []), ("a/../../evil.gltf", [])));
        AssertFails(world, "box", State.ERROR, "Invalid compressed data");
        GiveArchive([1, 2, 3]);
        AssertFails(world, "box", State.ERROR, "Invalid compressed data");
        GiveArchive(Zip(("scene.gltf", """
            {"asset":{"version":"2.0"},"extensionsUsed":["EXT_new_compression"],"extensionsRequired":["EXT_new_compression"]}
            """u8.ToArray())));
        AssertFails(world, "box", State.ERROR, "3D Model not supported<br>It is compressed with EXT_new_compression");
        AssertFails(world, "../items", State.ERROR, "Internal error");

        // Looks through all of the world's files at the end: none of the failures may have left an
        // entry of the archive or a temporary folder behind.
        Assert.DoesNotContain(world.Data.Files.FilesBelow("/"), file => file.Name.Contains("evil") || file.Path.Contains("/tmp/"));
    }

    private int Downloads => Script.Received.Count(request => request.Method == "GET");

    private World StartAsReader()
    {
        World world = StartWithCloud();
        LogIn(world);
        return world;
    }

    /// <summary>
    /// Logs in with an account that the script accepts. The answers must be in place before Login
    /// is called, and six steps give the requests time to finish. The outcome is read from the
    /// manager, which is why the callback can be empty.
    /// </summary>
    private void LogIn(World world)
    {
        world.Data.Secrets.Set("skfb_access_token", new string('t', 40));
        Script.Answer("POST /library/oauth2/token/", 200, $$"""{"access_token":"{{new string('t', 40)}}"}""");
        Script.Answer("GET /library/v3/me", 200, """{"username":"ann"}""");
        In(world, () => SketchfabManager.Instance.Login("ann", "secret", new Nobody()));
        Step(6);
        Assert.True(In(world, () => SketchfabManager.Instance.IsLoggedIn()));
    }

    private sealed class Nobody : I_SketchfabLoginCallback
    {
        public void LoginResult(bool didLogin, string errorMessage) { }
    }

    private void GiveBox(World world) => GiveArchive(In(world, () => WriteBox(world).ToArchive()));

    /// <summary>
    /// Makes a box of width by 1 by 1, times size, in the world and writes it down. The object is
    /// removed at once, so that a later search or ray can't meet it in place of the model. Must be
    /// called inside a visit to the world.
    /// </summary>
    internal static GltfWriter WriteBox(World world, Vector3 place = default, float size = 1, float width = 2)
    {
        SceneObject box = world.CreateObject("Box");
        box.Transform.LocalPosition = place;
        box.Transform.LocalScale = new Vector3(width, 1, 1) * size;
        box.Add<MeshRenderer>(renderer => (renderer.Mesh, renderer.Material) = (Primitives.Box, new Material(Shading.Lit, new Colour(1, 0, 0))));
        var writer = new GltfWriter();
        writer.Add(box);
        box.DestroyNow();
        return writer;
    }

    /// <summary>
    /// Answers the three requests in the order in which a download makes them: details, link,
    /// archive. The size of 1 in the link is not that of the archive, and models load all the same.
    /// </summary>
    private void GiveArchive(byte[] archive)
    {
        Script.Answer("GET /models/v3/models/box", 200, k_details);
        Script.Answer("GET /models/v3/models/box/download", 200, """{"gltf":{"url":"/box.zip","expires":0,"size":1}}""");
        Script.Answer("GET /box.zip", new ScriptedAnswer(200, archive));
    }

    /// <summary>
    /// The object has no model until InitializeWith gives it the uid, from which the loading
    /// starts. The box mode is set right after, before any step has passed.
    /// </summary>
    private static SketchfabNetworkObject Spawn(World world, string uid) => In(world, () =>
    {
        SketchfabNetworkObject model = ItemManager.Instance.Spawn(GameManager.m_sketchfabItemId, ItemType.Internal, new Vector3(0, 1, 1),
            Quaternion.Identity, 0)!.Get<SketchfabNetworkObject>()!;
        model.InitializeWith(uid);
        model.LocalSetCollisionMode(Mode.BasicBox);
        return model;
    });

    /// <summary>
    /// Spawns a model that has to fail and compares the end of its message. The object is removed
    /// afterwards, so the next call for the same uid starts afresh and can use new answers.
    /// </summary>
    private void AssertFails(World world, string uid, State state, string text)
    {
        SketchfabNetworkObject model = Spawn(world, uid);
        Run(0.5f);
        Assert.Equal(state, model.GetState());
        Assert.Contains(model.SceneObject.GetAllBelow<UIText3D>(), shown => shown.m_text.EndsWith(text));
        In(world, () => model.Get<Interactible>()!.DespawnRequest());
        Run(0.2f);
    }

    private static Mesh? MeshOf(SketchfabNetworkObject model) => model.GetModel()!.GetBelow<MeshRenderer>()!.Mesh;

    /// <summary>
    /// The archive writes its directory when it is disposed, so the bytes are taken after that
    /// block. Entries are closed one by one, since only one can be open while an archive is being
    /// created.
    /// </summary>
    private static byte[] Zip(params (string Name, byte[] Content)[] files)
    {
        var result = new MemoryStream();
        using (var archive = new ZipArchive(result, ZipArchiveMode.Create))
            foreach ((string name, byte[] content) in files)
                using (Stream entry = archive.CreateEntry(name).Open())
                    entry.Write(content);
        return result.ToArray();
    }
}
