using System.Text.Json;
using Brelun.UI;
using Platform.Input;

namespace Brelun.Tests.Menus;

public sealed class DiscoverTests : CloudTest
{
    private const string k_gifs = "GET /gifs/v1/gifs/search", k_pics = "GET /links/r/pics/.json";

    [Fact]
    public void A_community_is_listed_once_and_paged_without_asking_again()
    {
        (World world, MainMenuBrowsePage page) = OpenDiscover();
        Script.Answer(k_pics, 200, Posts(30));
        SearchMenuProviderReddit communities = page.m_searchPage.m_redditProvider;
        In(world, () => communities.m_subRedditField.SetTextString("  Pics "));
        In(world, communities.SearchParametersChanged);
        Step(5);
        Assert.Equal("pics", communities.m_subRedditField.GetTextString());
        Assert.StartsWith("pics,", In(world, () => GameSettings.Instance.GetCustomPreference("GamePref_RDH", "")));
        Assert.Equal("0-23 next", Shown(page));

        int asked = Script.Received.Length;
        In(world, page.m_searchPage.OnNextButtonPressed);
        Step();
        Assert.Equal("24-29 previous", Shown(page));
        In(world, communities.SearchParametersChanged);
        Step();
        Assert.Equal("0-23 next", Shown(page));
        Assert.DoesNotContain(Script.Received[asked..], request => request.Path.StartsWith("/links", StringComparison.Ordinal));

        In(world, () => GameSettings.Instance.ResetPreferences());
        Assert.Equal(SearchMenuProviderReddit.m_redditHistoryDefault, communities.m_historyWidget.SerializeHistory());
    }

    [Fact]
    public void GIFs_are_paged_by_whole_pages()
    {
        (World world, MainMenuBrowsePage page) = OpenDiscover();
        Search(world, page, "horse", 0);
        Assert.Equal("0-23 next", Shown(page));
        Go(24, page.m_searchPage.OnNextButtonPressed);
        Assert.Equal("24-47 previous next", Shown(page));
        Go(48, page.m_searchPage.OnNextButtonPressed);
        Assert.Equal("48-49 previous", Shown(page));
        Go(24, page.m_searchPage.OnPreviousButtonPressed);
        Assert.Equal("24-47 previous next", Shown(page));

        void Go(int offset, Action press)
        {
            Script.Answer(k_gifs, 200, Gifs(offset));
            In(world, press);
            Step(5);
            Assert.Contains($"&offset={offset}&", Script.Received.Last(request => request.Path.StartsWith("/gifs", StringComparison.Ordinal)).Path);
        }
    }

    [Fact]
    public void Who_comes_back_to_the_page_finds_the_same_part_of_the_results()
    {
        (World world, MainMenuBrowsePage page) = OpenDiscover();
        Search(world, page, "horse", 0);
        Script.Answer(k_gifs, 200, Gifs(24));
        In(world, page.m_searchPage.OnNextButtonPressed);
        Step(5);
        In(world, () => MainMenuManager.Instance.GiveWayTo(this));
        Step(2);
        Assert.Empty(world.FindAll<ImportPreviewCard>());
        Script.Answer(k_gifs, 200, Gifs(24));
        In(world, () => MainMenuManager.Instance.ComeBackAfter(this));
        Step(5);
        Assert.Equal("24-47 previous next", Shown(page));
        Assert.Contains("&offset=24&", Script.Received.Last(request => request.Path.StartsWith("/gifs", StringComparison.Ordinal)).Path);
    }

    [Fact]
    public void Who_leaves_the_field_as_it_was_finds_the_same_cards()
    {
        (World world, MainMenuBrowsePage page) = OpenDiscover();
        Search(world, page, "horse", 0);
        I_GridDisplayItem[] cards = [.. page.m_searchPage.m_gridDisplay.GetGridItems()];
        In(world, page.m_searchPage.OnSearchInputChanged);
        Step(5);
        Assert.Equal(cards, page.m_searchPage.m_gridDisplay.GetGridItems());
    }

    [Fact]
    public void Words_that_came_along_are_looked_for_once_the_terms_of_films_are_accepted()
    {
        (World world, MainMenuBrowsePage page) = OpenDiscover();
        Search(world, page, "horse", 0);
        In(world, page.YouTubePressed);
        In(world, () => MainMenuManager.Instance.GiveWayTo(this));
        Step(2);
        In(world, () => MainMenuManager.Instance.ComeBackAfter(this));
        Step(5);
        Assert.DoesNotContain(Script.Received, request => request.Path.StartsWith("/videos", StringComparison.Ordinal));
        In(world, page.m_searchPage.m_youTubeProvider.OnAcceptTermsPressed);
        Type(world, page, "horse");
        Step(5);
        Assert.Contains("q=horse", Script.Received.Last(request => request.Path.StartsWith("/videos", StringComparison.Ordinal)).Path);
    }

    /// <summary>With the mouse on the menu. Beside it letters do what they always do.</summary>
    [Fact]
    public void Whoever_types_at_the_page_searches_and_the_words_go_along_to_the_other_tabs()
    {
        (World world, MainMenuBrowsePage page) = OpenDiscover();
        var desk = new Desk(world);
        Step(60);
        UIInputTextField community = page.m_searchPage.m_redditProvider.m_subRedditField, field = page.m_searchPage.m_searchField;
        desk.Move(desk.ToWindow(page.m_tabToggleGroup.Transform.Position));
        Step(20);
        Vector3 place = world.Xr.Rig.Head.Position;
        foreach (char letter in "wax")
        {
            Key key = Key.A + letter - 'a';
            desk.Press(key);
            desk.Type($"{letter}");
            Step(5);
            desk.Release(key);
        }
        Assert.Equal(place, world.Xr.Rig.Head.Position);
        Assert.Equal("wax", community.GetTextString());
        desk.Press(Key.Enter);
        desk.Release(Key.Enter);
        Step(20);

        In(world, page.GiphyPressed);
        Assert.Equal("wax", field.GetTextString());
        Type(world, page, "horse");
        In(world, page.RedditPressed);
        Assert.Equal("horse", community.GetTextString());

        Tap(Key.X);
        Assert.NotNull(world.Text.Receiver);
        Tap(Key.Escape);
        Tap(Key.X);
        Assert.Null(world.Text.Receiver);

        desk.Move(new Vector2(1200, 60));
        Step(20);
        desk.Press(Key.W);
        Step(20);
        Assert.NotEqual(place, world.Xr.Rig.Head.Position);

        void Tap(Key key)
        {
            desk.Press(key);
            Step(5);
            desk.Release(key);
            Step(5);
        }
    }

    [Fact]
    public void Of_two_searches_only_the_second_one_is_shown()
    {
        (World world, MainMenuBrowsePage page) = OpenDiscover();
        Script.Answer(k_gifs, 200, Gifs(0));
        Script.Answer("GET /gifs/v1/stickers/search", 200, Gifs(48));
        In(world, page.GiphyPressed);
        Type(world, page, "horse");
        In(world, () =>
        {
            page.m_searchPage.m_giphyProvider.m_stickerToggle.SetToggleVisual(true);
            page.m_searchPage.m_giphyProvider.OnFiltersChanged();
        });
        Step(8);
        Assert.Equal("48-49 previous", Shown(page));
    }

    [Theory]
    [InlineData(200, """{"data":[]}""", "No results")]
    [InlineData(500, "", "Search error")]
    public void A_page_without_cards_says_why(int code, string answer, string expected)
    {
        (World world, MainMenuBrowsePage page) = OpenDiscover();
        In(world, page.GiphyPressed);
        Step(3);
        Script.Answer(k_gifs, code, answer);
        Type(world, page, "horse");
        Step(5);
        Assert.Equal("", Shown(page));
        Assert.Equal(expected, page.m_searchPage.m_statusText.m_what.GetTextString());
        Assert.Equal(code != 200, page.m_searchPage.m_statusText.m_wayOut.GetActive());
    }

    [Fact]
    public void Leaving_the_page_frees_its_cards_and_gives_the_menu_its_size_back()
    {
        (World world, MainMenuBrowsePage page) = OpenDiscover();
        MainMenuWindow menu = In(world, () => UIManager.Instance.GetMainMenu()!);
        Assert.True(menu.m_body.IsWide);
        Search(world, page, "horse", 0);
        Assert.Equal(24, world.FindAll<ImportPreviewCard>().Count);
        In(world, () => menu.ShowMainMenuPage(menu.m_modePage));
        Step(2);
        Assert.False(menu.m_body.IsWide);
        Assert.Empty(world.FindAll<ImportPreviewCard>());
    }

    private (World World, MainMenuBrowsePage Page) OpenDiscover()
    {
        World world = StartWithCloud();
        MainMenuWindow menu = In(world, () => UIManager.Instance.GetMainMenu()!);
        In(world, () =>
        {
            MainMenuManager.Instance.ShowMainMenuInFrontOfPlayer(force: true);
            menu.ShowMainMenuPage(menu.m_browsePage);
        });
        Step(5);
        return (world, menu.m_browsePage);
    }

    private void Search(World world, MainMenuBrowsePage page, string text, int offset)
    {
        // The page asks for something to show before anything is typed.
        In(world, page.GiphyPressed);
        Step(3);
        Script.Answer(k_gifs, 200, Gifs(offset));
        Type(world, page, text);
        Step(5);
    }

    private static void Type(World world, MainMenuBrowsePage page, string text) => In(world, () =>
    {
        page.m_searchPage.m_searchField.SetTextString(text);
        page.m_searchPage.OnSearchInputChanged();
    });

    /// <summary>Numbers of the first and the last card, and where one can go from there.</summary>
    private static string Shown(MainMenuBrowsePage page)
    {
        MainMenuSearchPage search = page.m_searchPage;
        string[] titles = [.. search.m_gridDisplay.GetGridItems().Cast<ImportPreviewCard>().Select(card => card.Import!.title)];
        List<string> parts = titles.Length == 0 ? [] : [$"{titles[0]}-{titles[^1]}"];
        if (search.m_previousButton.GetActive())
            parts.Add("previous");
        if (search.m_nextButton.GetActive())
            parts.Add("next");
        return string.Join(' ', parts);
    }

    private static string Gifs(int offset, int total = 50)
    {
        int count = Math.Min(24, total - offset);
        return JsonSerializer.Serialize(new
        {
            data = Enumerable.Range(offset, count).Select(i => new { title = $"{i}", images = new { downsized = new { url = $"/files/{i}.gif" } } }),
            pagination = new { offset, count, total_count = total },
        });
    }

    private static string Posts(int count) => JsonSerializer.Serialize(new
    {
        data = new { children = Enumerable.Range(0, count).Select(i => new { data = new { title = $"{i}", author = "ann", url = $"/files/{i}.png" } }) },
    });
}
