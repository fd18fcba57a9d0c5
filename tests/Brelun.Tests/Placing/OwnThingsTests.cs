/*
 * Brings things into one world by every route the test knows (dropped files, web imports,
 * Discover, making, inventory, codes) and checks that each keeps one size in every other world.
 * All routes end in Bring, which demands exactly one new thing, measures it and adds it to a
 * shared list. Meanwhile a Keeper saves each thing early, often while it still loads. At the end
 * the list is compared with the world of a friend, with one that joined late and with one that
 * spawns the early saves again.
 */
using Brelun.Content;
using Brelun.Manipulation;
using Brelun.VoxelEngine;
using Platform.Graphics;
using Platform.Maths;
using Platform.Models.Gltf;

namespace Brelun.Tests.Placing;

/// <summary>Things of all kinds that people bring or make, by all the ways in which each can come.</summary>
public sealed class OwnThingsTests : ArrivingTest
{
    private const string k_imports = "/UI container/Main menu/Pages/Web imports/Cards/ItemSlots/Slot", k_window = "/UI container/Import window";

    /// <summary>
    /// Everything brought so far, in order; the index pairs a thing with its restored copy, and the
    /// count chooses where the next one is put.
    /// </summary>
    private readonly List<Thing> m_things = [];
    private readonly Dictionary<Thing, string> m_codes = [];
    private World m_me = null!, m_friend = null!;

    [Fact]
    public async Task They_have_one_sensible_size_for_everybody_and_after_a_program_that_ended_while_they_loaded()
    {
        (m_me, m_friend) = StartTogether();
        Drive(m_me, "clear\nwait 1");
        // Has to be there before the first thing comes, since Saves is later looked up for each of
        // them and a missing key would throw.
        Keeper keeper = In(m_me, () => m_me.CreateObject("Keeper").Add<Keeper>());

        BringDropped();
        Thing[] made = Make();
        // Box size 10 instead of 8 gives other contents than the dropped files have, such as 200
        // instead of 160 in the PNG; from 13 on, 20 * boxSize would no longer fit into a byte. The
        // links go last and so are the newest cards.
        await AddOnPage(WriteFiles("page", boxSize: 10), ["https://films.example/watch?v=green", .. made.Select(CodeOf)]);
        Thing[] kept = [.. BringFromWebImports(made), .. made];
        BringFromDiscover();
        BringFromInventory(kept);
        // Enters the den only after BringByCode, which expects to find a single thing in this
        // world at a time.
        World late = StartWithCloud();
        BringByCode(kept, late);

        // Without enough saves from the time of loading, the comparison after the restart would
        // prove little.
        Assert.True(keeper.Early > 10, $"only {keeper.Early} things were saved while they loaded");
        World restarted = StartWithCloud(m_me.Data);
        EnterDen(late);
        // ToArray stays inside the lambda because Select is lazy: otherwise the spawning would run
        // outside of In. The order is that of m_things, so restored[i] belongs to thing i.
        NetworkObject[] restored = In(restarted, () => m_things.Select(thing =>
            ItemManager.Instance.Spawn(keeper.Saves[thing.Object].persistentData, keeper.Saves[thing.Object].binaryDataRepository, Vector3.UnitY, Quaternion.Identity, 0)!
                .Get<NetworkObject>()!).ToArray());
        Run(6);
        // Gathers all faults before failing, so that one run names every wrong size; a check that
        // holds gives null, which OfType drops.
        string[] faults = [.. m_things.SelectMany((thing, i) => (string?[])
        [
            thing.Size is > 0.05f and < 0.75f ? null : $"{thing.Name} is {thing.Size} m large",
            Compare(thing, m_friend, SeenBy(m_friend, thing.Object), "for a friend"),
            Compare(thing, late, SeenBy(late, thing.Object), "for a latecomer"),
            Compare(thing, restarted, restored[i], "after a sudden end"),
        ]).OfType<string>()];
        Assert.True(faults.Length == 0, string.Join("\n", faults));
    }

    /// <summary>They are found among the web imports, too.</summary>
    private void BringDropped()
    {
        foreach (string file in WriteFiles("drop", boxSize: 8))
            Bring($"dropped {Path.GetFileName(file)}", () => Drop(m_me, file));
    }

    /// <summary>The newest come first there.</summary>
    /// <param name="published">Added by their codes.</param>
    /// <returns>A film, and one of each kind of file.</returns>
    private Thing[] BringFromWebImports(Thing[] published)
    {
        const string asset = $"{k_window}/Published thing/Asset";
        Drive(m_me, Lines("mouseclick Import", "mouseclick \"Web imports\"", $"until 10 \"{k_imports}12/Image card\""));
        // Counts through the cards from the newest: 1 to 3 are the figure, painting and text, 4
        // the film, 5 to 8 the page's files from zip back to picture, 9 to 12 the dropped ones.
        // Slot 12 is therefore the one waited for above. Another upload or another order shifts
        // these numbers.
        int slot = 0;
        foreach (Thing thing in published.Reverse())
            BringAgain(thing, "on the page", Lines($"mouseclick \"{k_imports}{++slot}/Asset card\"", $"until 10 \"{asset}/Buttons/Download\"",
                $"mouseclick \"{asset}/Buttons/Download\"") + Pull($"\"{asset}/Thing/Model\""));
        Thing[] things = [.. ((string[])["film", "zip", "GLB", "GIF", "picture"]).Select(kind => BringFromImports(kind, ++slot))];
        // These are not returned, so they skip inventory and codes, but Bring has listed them for
        // the final comparison.
        foreach (string kind in (string[])["zip", "GLB", "GIF", "picture"])
            BringFromImports($"{kind} that was dropped before", ++slot);
        return things;

        // Only the first word of the kind counts: "zip that was dropped before" opens a Model
        // card, while GIF and picture fall through to Image.
        Thing BringFromImports(string kind, int slot)
        {
            (string card, string window) = kind.Split(' ')[0] switch { "film" => ("Video", "Film"), "zip" or "GLB" => ("Model", "Model"), _ => ("Image", "Picture") };
            return BringFromCardAndWindow(kind, $"{k_imports}{slot}/{card} card", window);
        }
    }

    private void BringFromDiscover()
    {
        foreach ((string tab, string card, string window) in (ReadOnlySpan<(string, string, string)>)
            [("Pictures", "Image", "Picture"), ("GIFs", "Image", "Picture"), ("3D models", "Model", "Model"), ("Videos", "Video", "Film")])
        {
            // Only the videos need a click on Accept and a search before there are cards.
            Drive(m_me, Find(tab, card, tab == "Videos" ? Lines("mouseclick Accept", "type green", "key Enter") : ""));
            BringFromCardAndWindow($"{tab} of Discover", CardOf(card), window);
        }
        Bring("featured figure", Lines("mouseclick Import", "mouseclick Featured", $"until 10 \"{k_found}/Asset/Buttons/Download\"",
            $"mouseclick \"{k_found}/Asset/Buttons/Download\"") + Pull($"\"{k_found}/Asset/Thing/Model\""));
    }

    /// <summary>
    /// The order matters: the codes are added to the page in it, and the web imports show them
    /// reversed.
    /// </summary>
    private Thing[] Make() =>
    [
        Bring("text", () => In(m_me, () =>
        {
            var written = ItemManager.Instance.Spawn((int)InternalItems.TextLabel, ItemType.Internal, Vector3.UnitY, Quaternion.Identity, 0)!.Get<TextNetworkObject>()!;
            written.SetText("Hello");
            written.SetSize(0.025f);
        })),
        Bring("painting", () => In(m_me, () => new VoxelFigure(0.01f, "coral -9:9 0:12 0; cream -5:5 3:9 0").Spawn(Vector3.UnitY, 180))),
        Bring("figure", () => In(m_me, () => Figures.Owl.Spawn(Vector3.UnitY, 180))),
    ];

    private void BringFromInventory(Thing[] things)
    {
        // Place and slot both count from 1: the first thing is saved at items/A/01/01 and taken
        // from slot 1.
        for (int i = 0; i < things.Length; i++)
            SaveToInventory(things[i].Object.SceneObject, $"items/A/{i + 1:00}/{i + 1:00}");
        for (int i = 0; i < things.Length; i++)
            BringAgain(things[i], "of the inventory", FromSlot(i + 1));
    }

    /// <param name="other">Of somebody who knows nothing but the code.</param>
    private void BringByCode(Thing[] things, World other)
    {
        Welcome(other, "ben");
        Drive(other, "head 0 1.6 0 0 20\nuntil 5 Home\nmouse 640 300\nclear\nwait 1");
        foreach (Thing thing in things)
        {
            // One script serves both worlds, the one that already has the thing and the one that
            // knows only its code.
            string way = FromCode(CodeOf(thing));
            BringAgain(thing, "by its code", way);
            Drive(other, way + "\nwait 0.8");
            Assert.Null(Compare(thing, other, Assert.Single(ThingsOf(other)), "where only its code is known"));
            // Empties the world again, as Assert.Single allows one thing per round.
            Drive(other, "clear\nwait 1");
        }
    }

    /// <summary>
    /// Publishes a thing on the first request only; made things already have their code from the
    /// page when BringByCode asks again.
    /// </summary>
    private string CodeOf(Thing thing) => m_codes.TryGetValue(thing, out string? code) ? code : m_codes[thing] = Publish(m_me, thing.Object, thing.Name);

    /// <summary>
    /// The copy may differ by 5 mm from the size at first arrival, and goes through Bring, so it is
    /// compared in the other worlds as well.
    /// </summary>
    private void BringAgain(Thing thing, string name, string way) => Assert.Equal(thing.Size, Bring($"{thing.Name} {name}", way).Size, 0.005f);

    private void SaveToInventory(SceneObject thing, string place) =>
        In(m_me, () => PersistenceManager.Instance.SaveToDisk(place, thing, VoxelPreviewController.MakeThumbnail(thing)));

    /// <summary>
    /// Gives null if the sizes agree within 5 mm: 0.304 passes for 0.3, 0.306 does not. A thing
    /// that is missing counts as size 0 and is so reported as well.
    /// </summary>
    private static string? Compare(Thing thing, World world, NetworkObject? seen, string where)
    {
        float size = seen is null ? 0 : SizeOf(world, seen);
        return MathF.Abs(size - thing.Size) < 0.005f ? null : $"{thing.Name} is {size} m large {where}, not {thing.Size}";
    }

    private static float SizeOf(World world, NetworkObject thing) => In(world, () => GameUtils.GetUnturnedBounds(thing.Transform).Size.LargestComponent());

    /// <param name="boxSize">Of the models: larger than a room, and far below a millimetre in the zip, so that nobody overlooks their own size.</param>
    private string[] WriteFiles(string name, int boxSize)
    {
        (GltfWriter glb, GltfWriter zip) = In(m_me, () => (ModelObjectTests.WriteBox(m_me, size: boxSize), ModelObjectTests.WriteBox(m_me, size: boxSize * 1e-6f)));
        (string Ending, byte[] Content)[] files =
        [
            // So narrow that it comes larger than others.
            ("png", PictureFile.ToPng(200, 10, [.. Enumerable.Repeat((byte)(20 * boxSize), 8000)])),
            ("gif", new GifSketch(8, 6).Add((byte)(4 * boxSize)).Add(90).ToFile()),
            ("glb", glb.ToBytes()),
            ("zip", zip.ToArchive()),
        ];
        // Keeps the order picture, GIF, GLB, zip, on which the slot numbers of the web imports
        // rest.
        return Array.ConvertAll(files, file =>
        {
            // The name keeps the dropped files and those for the page from overwriting each other
            // in the one folder.
            string path = Path.Combine(ShelfFolder, $"{name}.{file.Ending}");
            File.WriteAllBytes(path, file.Content);
            return path;
        });
    }

    private async Task AddOnPage(string[] files, string[] links)
    {
        const string email = "ann@brelun.example";
        // One client for all requests, since its cookies carry the login on to the uploads.
        using var browser = new HttpClient { BaseAddress = Server.Home };
        await Send("/imports/login", ("email", email));
        await Send("/imports/verify", ("email", email), ("code", Codes[email]));
        // Each upload is awaited before the next, which fixes the order of the cards.
        foreach (string file in files)
        {
            using var form = new MultipartFormDataContent { { new ByteArrayContent(await File.ReadAllBytesAsync(file)), "files", Path.GetFileName(file) } };
            await browser.PostAsync("/imports/add", form);
        }
        foreach (string link in links)
        {
            using var form = new MultipartFormDataContent { { new StringContent(link), "link" } };
            await browser.PostAsync("/imports/add", form);
        }

        Task Send(string path, params (string Name, string Value)[] fields) =>
            browser.PostAsync(path, new FormUrlEncodedContent(fields.ToDictionary(field => field.Name, field => field.Value)));
    }

    /// <summary>
    /// Takes the same card twice, dragged directly and then from the window a click opens; only the
    /// first thing is returned, but both are listed.
    /// </summary>
    private Thing BringFromCardAndWindow(string name, string card, string window)
    {
        string hollow = $"{k_window}/{window}/Hollow/Model";
        Thing first = Bring($"{name} out of its card", Pull($"\"{card}\""));
        Bring($"{name} out of its window", Lines($"mouseclick \"{card}\"", $"until 10 \"{hollow}\"") + Pull($"\"{hollow}\""));
        return first;
    }

    private Thing Bring(string name, string way) => Bring(name, () => Drive(m_me, way));

    /// <summary>It makes room for the next one.</summary>
    private Thing Bring(string name, Action bring)
    {
        // Whatever is there after the action but not in this snapshot has come by it; none or
        // several fail the test under the given name.
        NetworkObject[] before = ThingsOf(m_me);
        bring();
        Run(0.8f);
        NetworkObject[] come = [.. ThingsOf(m_me).Except(before)];
        Assert.True(come.Length == 1, $"{name}: {come.Length} things came");
        var thing = new Thing(name, come[0], SizeOf(m_me, come[0]));
        // Lines things up a metre apart in rows of eight, using the count before this one is
        // added: the first goes to x -4, z -2, the tenth to x -3, z -3.
        In(m_me, () => come[0].Get<Interactible>()!.LocalTranslateTo(new Vector3(m_things.Count % 8 - 4, 0.5f, -2 - m_things.Count / 8)));
        if (come[0] is YoutubeNetworkObject film)
            In(m_me, () => film.ShareStatus(isPlaying: false));
        m_things.Add(thing);
        return thing;
    }

    /// <param name="Size">Of its longest side, where it came.</param>
    private sealed record Thing(string Name, NetworkObject Object, float Size);

    /// <summary>Saves each thing as soon as it is there, as a program does that ends then.</summary>
    private sealed class Keeper : Component
    {
        /// <summary>
        /// Add returns true only at the first sight of a thing, which skips it for that frame; from
        /// the next one on it can be saved.
        /// </summary>
        private readonly HashSet<NetworkObject> m_seen = [];

        internal Dictionary<NetworkObject, DataSave> Saves { get; } = [];

        /// <summary>How many were still loading.</summary>
        internal int Early { get; private set; }

        protected override void OnLateFrame()
        {
            // A thing that cannot be saved yet is tried again each frame. Once saved it is left
            // alone, so that a later, complete state never replaces the early one.
            foreach (NetworkObject thing in GameManager.Instance.GetStage()?.GetChildren() ?? [])
            {
                // In its first frame it hasn't begun yet.
                if (thing.IsPartOfPerson || m_seen.Add(thing) || Saves.ContainsKey(thing)
                    || !PersistenceManager.Instance.BuildDataSave(thing.SceneObject, out DataSave save))
                    continue;
                Saves[thing] = save;
                // Counts only things whose save succeeded before they were ready.
                Early += thing.IsReady ? 0 : 1;
            }
        }
    }
}
