/*
 * Runs a local server on the shipped shelf, opens the menu's GIF search and lets it load page
 * after page, to see how long frames get and whether memory grows. FullPage prepares one full
 * answer, which the script then gives to each search. The local Run steps the world at about 72
 * frames a second and returns the longest frame. At the end the menu changes to another page, and
 * weak references show which pictures are still held. Memory is compared at four points: before
 * the pages, after ten, after all and after leaving.
 */
using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Text.Json.Nodes;
using Brelun.Content;
using Brelun.Menus;
using Brelun.Startup;
using Brelun.UI;
using Cloud;
using Cloud.Script;
using Platform.Graphics;

namespace Bench;

/// <summary>Pages of moving cards from the shelf that comes with the program: the longest frames without drawing, and what they leave behind.</summary>
internal static class DiscoverFigures
{
    private const int k_pages = 30, k_framesOfPage = 200, k_cards = 24;
    private const string k_search = "/gifs/v1/gifs/search";
    private const double k_frame = 1000 / 72.0;

    internal static void Measure()
    {
        // The path leads from the folder of the running binary four levels up and then into the
        // Release build of the program, so that build has to exist.
        string shelf = Path.Combine(AppContext.BaseDirectory, "../../../../src/App/bin/Release/net10.0/shipped/shelf");
        if (!Directory.Exists(shelf))
        {
            Console.WriteLine("The shelf comes with the program: build src/App first.");
            return;
        }
        var script = new CloudScript();
        using var services = CloudServer.Start(new CloudOptions { Shelf = shelf, Script = script });
        // Fetched before any answer is scripted for this address, so it comes from the shelf
        // itself.
        string answer = FullPage(services.Home);
        using var world = new World(new WorldOptions { Templates = Product.FindTemplates(), WaitsForBackgroundWork = false });
        using World.Visit visit = world.Enter();
        Product.Start(world);
        Run(200);
        world.Web.Home = Task.FromResult<Uri?>(services.Home);
        MainMenuWindow menu = UIManager.Instance.GetMainMenu()!;
        menu.SetActive(true);
        menu.ShowMainMenuPage(menu.m_browsePage);
        MainMenuSearchPage search = menu.m_browsePage.m_searchPage;
        menu.m_browsePage.GiphyPressed();
        Run(k_framesOfPage);
        // The search page is already open and has had 200 frames, so the baseline includes what it
        // needs for itself.
        long before = Memory();

        var longest = new List<double>();
        long first = 0;
        for (int i = 0; i < k_pages; i++)
        {
            // The answer has to be in place before the search is sent. The text differs each time,
            // so that each round is a new search.
            script.Answer($"GET {k_search}", 200, answer);
            search.m_searchField.SetTextString($"toy {i}");
            search.OnSearchInputChanged();
            longest.Add(Run(k_framesOfPage));
            // Ten pages give caches and pools time to fill. Growth between here and the last page
            // is a better sign of a leak than growth from the start.
            if (i == 9)
                first = Memory();
        }
        (int cards, int loading) = CountCards(search);
        Console.WriteLine($"{cards} cards, {loading} of them still loading; longest frame of a page: first {longest[0]:0.0} ms, "
            + $"then median {longest.Order().ElementAt(k_pages / 2):0.0} ms, worst {longest.Skip(1).Max():0.0} ms");
        Console.WriteLine($"memory after 10 pages {first >> 20} MB, after {k_pages} pages {Memory() >> 20} MB");
        // Collected while the cards are still shown, for after leaving they might not be found any
        // more. Weak references don't keep the pictures alive.
        List<WeakReference> pictures = FindPictures(world);
        menu.ShowMainMenuPage(menu.m_modePage);
        Run(k_framesOfPage);
        // The order within this text matters: Memory forces a full collection, and only after that
        // are the living pictures counted.
        Console.WriteLine($"before all of it {before >> 20} MB, after leaving {Memory() >> 20} MB, "
            + $"{world.FindAll<ImportPreviewCard>(inactiveToo: true).Count} cards, {pictures.Count(picture => picture.IsAlive)} of {pictures.Count} pictures still held");

        double Run(int frames)
        {
            double worst = 0;
            for (int i = 0; i < frames; i++)
            {
                // The pause below isn't part of the measured time. It only fills up the frame, so
                // that 4 ms of work are followed by 9 ms of sleep in which other threads can load.
                long start = Stopwatch.GetTimestamp();
                world.Step(1 / 72f);
                double time = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
                worst = Math.Max(worst, time);
                if (time < k_frame)
                    Thread.Sleep((int)(k_frame - time));
            }
            return worst;
        }
    }

    /// <summary>
    /// Kept out of line so that no reference to a card is left in the frame of Measure, where it
    /// could survive the collections.
    /// </summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    private static (int Cards, int Loading) CountCards(MainMenuSearchPage search)
    {
        IReadOnlyList<I_GridDisplayItem> cards = search.m_gridDisplay.GetGridItems();
        return (cards.Count, cards.OfType<ImportPreviewCard>().Count(card => card.IsLoading()));
    }

    /// <summary>Pools keep memory for a while; so this says more than its amount.</summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    private static List<WeakReference> FindPictures(World world) =>
        [.. world.FindAll<BrelunGIFPlayer>().Select(player => player.Texture).OfType<Texture>()
            .SelectMany(texture => (WeakReference[])[new(texture), new(texture.Pixels)])];

    /// <summary>What the shelf has, some of it twice, until all cards are in use.</summary>
    private static string FullPage(Uri home)
    {
        using var http = new HttpClient { BaseAddress = home };
        JsonNode found = JsonNode.Parse(http.GetStringAsync($"{k_search}?limit={k_cards}").Result)!;
        JsonArray gifs = found["data"]!.AsArray();
        // Copies are appended and may be copied in turn: with 10 entries, index 10 is the copy of
        // the first. DeepClone is needed because a JSON node can have only one parent. The shelf
        // must have at least one entry, or the index throws.
        for (int i = 0; gifs.Count < k_cards; i++)
            gifs.Add(gifs[i]!.DeepClone());
        // The total equals the number of cards, so the answer presents itself as complete and
        // gives no reason to ask for a further page.
        found["pagination"] = new JsonObject { ["offset"] = 0, ["count"] = k_cards, ["total_count"] = k_cards };
        return found.ToJsonString();
    }

    private static long Memory() => GC.GetTotalMemory(forceFullCollection: true);
}
