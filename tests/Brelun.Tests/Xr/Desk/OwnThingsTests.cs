using Brelun.Content;
using Brelun.Manipulation;
using Brelun.Tests.Content;
using Brelun.VoxelEditor;
using Brelun.VoxelEngine;
using Platform.Graphics;
using Platform.Maths;
using Platform.Models.Gltf;
using Platform.Scene;

namespace Brelun.Tests.Xr;

/// <summary>Things of all kinds that people bring or make, by all the ways in which each can come.</summary>
public sealed class OwnThingsTests : ArrivingTest
{
    private const string k_imports = "/UI container/Main menu/Pages/Web imports/Cards/ItemSlots/Slot", k_window = "/UI container/Import window";

    private readonly List<Thing> m_things = [];
    private World m_me = null!, m_friend = null!;

    [Fact]
    public async Task They_have_one_sensible_size_for_everybody_and_after_a_program_that_ended_while_they_loaded()
    {
        (m_me, m_friend) = StartTogether();
        string[] files = WriteFiles();
        await AddOnPage(files);
        Drive(m_me, "clear\nwait 1");
        Keeper keeper = In(m_me, () => m_me.CreateObject("Keeper").Add<Keeper>());

        Drive(m_me, Lines("mouseclick Import", "mouseclick \"Web imports\"", $"until 10 \"{k_imports}6/Image card\""));
        Bring("figure behind a link", Lines($"mouseclick \"{k_imports}1/Asset card\"", $"until 10 \"{k_window}/Published thing/Asset/Buttons/Download\"",
            $"mouseclick \"{k_window}/Published thing/Asset/Buttons/Download\"") + Pull($"\"{k_window}/Published thing/Asset/Thing/Model\""));
        Thing film = BringFromCardAndWindow("film", $"{k_imports}2/Video card", "Film"), zip = BringFromCardAndWindow("zip", $"{k_imports}3/Model card", "Model"),
            model = BringFromCardAndWindow("GLB", $"{k_imports}4/Model card", "Model"), gif = BringFromCardAndWindow("GIF", $"{k_imports}5/Image card", "Picture"),
            picture = BringFromCardAndWindow("picture", $"{k_imports}6/Image card", "Picture");
        foreach (string file in files)
            Bring($"dropped {Path.GetFileName(file)}", () => Drop(m_me, file));
        foreach ((string tab, string card, string window) in (ReadOnlySpan<(string, string, string)>)
            [("Pictures", "Image", "Picture"), ("3D models", "Model", "Model"), ("Videos", "Video", "Film")])
        {
            Drive(m_me, Find(tab, card, tab == "Videos" ? Lines("mouseclick Accept", "type green", "key Enter") : ""));
            BringFromCardAndWindow($"{card} of Discover", CardOf(card), window);
        }
        Thing text = Bring("text", () => In(m_me, () =>
        {
            var written = ItemManager.Instance.Spawn((int)InternalItems.TextLabel, ItemType.Internal, Vector3.UnitY, Quaternion.Identity, 0)!.Get<TextNetworkObject>()!;
            written.SetText("Hello");
            written.SetSize(0.025f);
        }));
        Thing painting = Bring("painting", () => In(m_me, () => new VoxelFigure(0.01f, "coral -9:9 0:12 0; cream -5:5 3:9 0").Spawn(Vector3.UnitY, 180)));
        Thing figure = Bring("figure", () => In(m_me, () => Figures.Owl.Spawn(Vector3.UnitY, 180)));

        Thing[] kept = [picture, gif, film, model, zip, text, painting, figure];
        for (int i = 0; i < kept.Length; i++)
            SaveToInventory(kept[i].Object.SceneObject, $"items/A/{i + 1:00}/{i + 1:00}");
        for (int i = 0; i < kept.Length; i++)
            Assert.Equal(kept[i].Size, Bring($"{kept[i].Name} of the inventory", FromSlot(i + 1)).Size, 0.005f);

        Assert.True(keeper.Early > 10, $"only {keeper.Early} things were saved while they loaded");
        World late = StartWithCloud(), restarted = StartWithCloud(m_me.Data);
        In(late, () => NetManager.Instance.ConnectToOnlineRoom(s_den));
        NetworkObject[] restored = In(restarted, () => m_things.Select(thing =>
            ItemManager.Instance.Spawn(keeper.Saves[thing.Object].persistentData, keeper.Saves[thing.Object].binaryDataRepository, Vector3.UnitY, Quaternion.Identity, 0)!
                .Get<NetworkObject>()!).ToArray());
        Run(6);
        string[] faults = [.. m_things.SelectMany((thing, i) => (string?[])
        [
            thing.Size is > 0.05f and < 0.75f ? null : $"{thing.Name} is {thing.Size} m large",
            Compare(thing, m_friend, SeenBy(m_friend, thing.Object), "for a friend"),
            Compare(thing, late, SeenBy(late, thing.Object), "for a latecomer"),
            Compare(thing, restarted, restored[i], "after a sudden end"),
        ]).OfType<string>()];
        Assert.True(faults.Length == 0, string.Join("\n", faults));
    }

    private void SaveToInventory(SceneObject thing, string place) =>
        In(m_me, () => PersistenceManager.Instance.SaveToDisk(place, thing, VoxelPreviewController.MakeThumbnail(thing)));

    private static string? Compare(Thing thing, World world, NetworkObject? seen, string where)
    {
        float size = seen is null ? 0 : SizeOf(world, seen);
        return MathF.Abs(size - thing.Size) < 0.005f ? null : $"{thing.Name} is {size} m large {where}, not {thing.Size}";
    }

    private static float SizeOf(World world, NetworkObject thing) => In(world, () => GameUtils.GetUnturnedBounds(thing.Transform).Size.LargestComponent());

    /// <summary>Twice as large as a room, so that nobody overlooks their own size.</summary>
    private string[] WriteFiles()
    {
        (GltfWriter glb, GltfWriter zip) = In(m_me, () => (ModelObjectTests.WriteBox(m_me, size: 10), ModelObjectTests.WriteBox(m_me, size: 12)));
        (string Name, byte[] Content)[] files =
        [
            ("picture.png", PictureFile.ToPng(20, 10, [.. Enumerable.Repeat((byte)200, 800)])),
            ("moves.gif", new GifSketch(8, 6).Add(40).Add(90).ToFile()),
            ("model.glb", glb.ToBytes()),
            ("model.zip", zip.ToArchive()),
        ];
        return Array.ConvertAll(files, file =>
        {
            string path = Path.Combine(ShelfFolder, file.Name);
            File.WriteAllBytes(path, file.Content);
            return path;
        });
    }

    /// <summary>The newest come first in the program.</summary>
    private async Task AddOnPage(string[] files)
    {
        const string email = "ann@brelun.example";
        using var browser = new HttpClient { BaseAddress = Server.Home };
        await Send("/imports/login", ("email", email));
        await Send("/imports/verify", ("email", email), ("code", Codes[email]));
        foreach (string file in files)
        {
            using var form = new MultipartFormDataContent { { new ByteArrayContent(await File.ReadAllBytesAsync(file)), "files", Path.GetFileName(file) } };
            await browser.PostAsync("/imports/add", form);
        }
        foreach (string link in (string[])["https://films.example/watch?v=green", "BRL:A:owl"])
        {
            using var form = new MultipartFormDataContent { { new StringContent(link), "link" } };
            await browser.PostAsync("/imports/add", form);
        }

        Task Send(string path, params (string Name, string Value)[] fields) =>
            browser.PostAsync(path, new FormUrlEncodedContent(fields.ToDictionary(field => field.Name, field => field.Value)));
    }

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
        NetworkObject[] before = ThingsOf(m_me);
        bring();
        Run(0.8f);
        NetworkObject[] come = [.. ThingsOf(m_me).Except(before)];
        Assert.True(come.Length == 1, $"{name}: {come.Length} things came");
        var thing = new Thing(name, come[0], SizeOf(m_me, come[0]));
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
        private readonly HashSet<NetworkObject> m_seen = [];

        internal Dictionary<NetworkObject, DataSave> Saves { get; } = [];

        /// <summary>How many were still loading.</summary>
        internal int Early { get; private set; }

        protected override void OnLateFrame()
        {
            foreach (NetworkObject thing in GameManager.Instance.GetStage()?.GetChildren() ?? [])
            {
                // In its first frame it hasn't begun yet.
                if (thing.IsPartOfPerson || m_seen.Add(thing) || Saves.ContainsKey(thing)
                    || !PersistenceManager.Instance.BuildDataSave(thing.SceneObject, out DataSave save))
                    continue;
                Saves[thing] = save;
                Early += thing.IsReady ? 0 : 1;
            }
        }
    }
}
