/*
 * Sets up two connected worlds, me and friend, and builds the text commands that play a user
 * bringing things into the room. The string helpers only return script text; nothing happens until
 * a test hands it to Drive. They nest: Discover starts with Find, and Discover, FromSlot and
 * FromCode end in Pull, whose drag finishes at window point 900, 560. Drop brings in a file at
 * that same point, and ThingsOf then tells what stands in either world.
 */
using Platform.Graphics;
using Platform.Storage;

namespace Brelun.Tests.Placing;

/// <summary>Somebody with a mouse, and a friend in the same room, to whom things come.</summary>
public abstract class ArrivingTest : ShelfTest
{
    /// <summary>
    /// FromSlot puts the number behind a fixed 0, so slot 3 is looked up as 03.
    /// </summary>
    protected const string k_slot = "/UI container/Main menu/Pages/Box A/Boxes/Box A/A/Window/Box A/0{0}/Icon/Voxel preview";

    protected const string k_search = "/UI container/Main menu/Pages/Discover/Search", k_found = "/UI container/import Window";

    protected (World Me, World Friend) StartTogether()
    {
        // Only me gets the shipped files, so LoadFirstScene has to be called with me and not with
        // friend.
        World me = Start(prepare: Connect, shipped: new ShippedFiles(ShelfFolder)), friend = Start(prepare: Connect);
        foreach (World world in (World[])[me, friend])
            EnterDen(world);
        Run(5);
        Welcome(me);
        In(me, () => GameSettings.Instance.SetEnablePlayMode(false));
        Drive(me, "head 0 1.6 0 0 20");
        return (me, friend);

        // The task is already completed, so the address is there as soon as it is asked for.
        void Connect(World world) => world.Web.Home = Task.FromResult<Uri?>(Server.Home);
    }

    protected static void LoadFirstScene(World me)
    {
        byte[] firstScene = me.Shipped.FindResource("RuntimeAssets/dat/layouts/table_med")!;
        StageOf(me).LoadStageFromDataSave(FileStorageManager.Deserialize<DataSave>(firstScene), loadFast: true);
    }

    /// <summary>Its middle may be empty.</summary>
    protected static string PointOn(World me, NetworkObject thing)
    {
        // Parts with no mesh or no triangles are passed over; First throws if none is left.
        MeshRenderer seen = thing.SceneObject.GetAllBelow<MeshRenderer>().First(part => part.Mesh is { TriangleCount: > 0 });
        Vector3 point = In(me, () => seen.WorldBounds.Center);
        // Commas separate the three numbers, so the culture must not write decimal commas: 1.5,
        // 0.9 and 2 give "1.5,0.9,2".
        return FormattableString.Invariant($"{point.X},{point.Y},{point.Z}");
    }

    /// <summary>
    /// A wait follows each line, the last one too: a and b give a, wait, b, wait. The closing line
    /// break lets the next piece be appended directly.
    /// </summary>
    protected static string Lines(params string[] lines) => string.Join("\nwait 0.6\n", lines) + "\nwait 0.6\n";

    /// <param name="window">Out of which it is pulled; at once out of the list if there is none.</param>
    protected static string Discover(string tab, string card, string? window = null, string search = "") => Find(tab, card, search) + (window is null
        ? Pull($"\"{CardOf(card)}\"")
        : Lines($"mouseclick \"{CardOf(card)}\"", $"until 10 \"/UI container/Import window/{window}/Hollow/Model\"")
            + Pull($"\"/UI container/Import window/{window}/Hollow/Model\""));

    /// <summary>
    /// The search text goes in as it is between two blocks, so it must end with its own line break.
    /// </summary>
    protected static string Find(string tab, string card, string search = "") =>
        Lines("mouseclick Discover", $"mouseclick \"{tab}\"") + search + Lines($"until 10 \"{CardOf(card)}\"");

    protected static string CardOf(string kind) => $"{k_search}/Cards/ItemSlots/Slot1/{kind} card";

    /// <summary>
    /// Only number 1 clicks A on the way; for other numbers the script goes straight from Inventory
    /// to the slot.
    /// </summary>
    protected static string FromSlot(int number) =>
        $"mouseclick Inventory\nwait 0.6\n{(number == 1 ? "mouseclick A\nwait 1\n" : "")}{Pull($"\"{string.Format(k_slot, number)}\"")}";

    /// <param name="isPulled">By somebody who pulls the thing off its first card, too.</param>
    protected static string FromCode(string code, bool isPulled = false)
    {
        const string small = $"\"{k_found}/Small/Thing/Model\"";
        return Lines("mouseclick Import", "mouseclick \"Enter a code\"", "mouseclick BRL:A:...", $"type {code}", "key Enter", $"until 5 \"{k_found}\"", "wait 1.5")
            + (isPulled ? Lines(Pull(small), "wait 1") : Lines($"mouseclick {small}", $"mouseclick \"{k_found}/Asset/Buttons/Download\"", "wait 1"))
            + Pull($"\"{k_found}/Asset/Thing/Model\"");
    }

    /// <summary>
    /// The caller puts quotes around a path. No line break follows the drag, so whoever appends
    /// more must add one, as Lines does in FromCode.
    /// </summary>
    protected static string Pull(string thing) => $"mouse {thing}\nwait 0.4\ndrag 900 560 0.6";

    protected void Drop(World me, string file)
    {
        // The point is given as shares of a 1280 by 720 window with the height counted from below:
        // 900, 560 becomes about 0.70, 0.22.
        In(me, () => me.DropFile(file, new Vector2(900 / 1280f, 1 - 560 / 720f)));
        Run(3);
    }

    protected static NetworkObject[] ThingsOf(World world) =>
        In(world, () => GameManager.Instance.GetStage()!.GetChildren().Where(child => !child.IsPartOfPerson).ToArray());
}
