using System.Text.Json;
using Brelun.Content.Cloud;
using Brelun.Manipulation;
using Brelun.UI;

namespace Brelun.Tests.Menus;

public sealed class WebImportsTests : CloudTest
{
    private const string k_graphQL = "POST /cloud/v1/graphql";

    [Fact]
    public void Imports_come_newest_first_in_pages_and_are_kept_until_another_user_logs_in()
    {
        World world = StartLoggedIn();
        MainMenuWindow menu = In(world, () => UIManager.Instance.GetMainMenu()!);
        Script.Answer(k_graphQL, 200, Imports(30));
        Open(world, menu, menu.m_importPage);
        MainMenuImportPage page = menu.m_importPage;
        Assert.Equal("29-6", Shown(page));
        Assert.True(page.m_nextButton.GetActive() && !page.m_prevButton.GetActive());
        In(world, page.OnNextButtonPressed);
        Assert.Equal("5-0", Shown(page));

        Open(world, menu, menu.m_modePage);
        int asked = CountQuestions();
        Open(world, menu, page);
        Assert.Equal(("29-6", asked), (Shown(page), CountQuestions()));

        Open(world, menu, menu.m_modePage);
        Script.Answer("POST /cloud/v1/refresh", 200, Refreshed("ben"));
        In(world, () => CloudManager.Instance.Logout());
        In(world, () => CloudManager.Instance.HandleNewRefreshToken("refresh-ben"));
        Run(6);
        Script.Answer(k_graphQL, 200, Imports(1));
        Open(world, menu, page);
        Assert.Equal("0-0", Shown(page));
    }

    [Fact]
    public void Deleting_one_asks_for_the_list_again_at_once()
    {
        World world = StartLoggedIn();
        MainMenuWindow menu = In(world, () => UIManager.Instance.GetMainMenu()!);
        Script.Answer(k_graphQL, 200, Imports(2));
        Open(world, menu, menu.m_importPage);
        var card = (ImportPreviewCard)menu.m_importPage.m_gridDisplay.GetGridItems()[0];
        Assert.True(card.Get<OptionsLender>()!.IsContextAvailable(0));

        Script.Answer(k_graphQL, 200, """{"data":{"deleteImport":true}}""");
        Script.Answer(k_graphQL, 200, Imports(1));
        In(world, () => menu.m_importPage.OnDeleteImportCallback(card.Import!.importId));
        Step(8);
        Assert.Contains(Script.Received, request => request.Text.Contains("deleteImport") && request.Text.Contains("id1"));
        Assert.Equal("0-0", Shown(menu.m_importPage));
    }

    [Fact]
    public void What_was_just_brought_stands_first_and_nothing_is_fetched_for_it()
    {
        World world = StartLoggedIn();
        MainMenuWindow menu = In(world, () => UIManager.Instance.GetMainMenu()!);
        Script.Answer(k_graphQL, 200, Imports(0));
        Open(world, menu, menu.m_importPage);
        Bring("first");
        Assert.Equal("first-first", Shown(menu.m_importPage));
        Open(world, menu, menu.m_modePage);
        Bring("second");
        int asked = CountQuestions();
        Open(world, menu, menu.m_importPage);
        Assert.Equal(("second-first", asked), (Shown(menu.m_importPage), CountQuestions()));
        Assert.Equal("id of second", ((ImportPreviewCard)menu.m_importPage.m_gridDisplay.GetGridItems()[0]).Import!.importId);
        Bring("first");
        Assert.Equal("first-second", Shown(menu.m_importPage));

        void Bring(string title)
        {
            Script.Answer(k_graphQL, 200, $$"""{"data":{"createImport":{"status":"OK","uid":"id of {{title}}"} } }""");
            In(world, () => CloudManager.Instance.AddImport(new BrelunImport { title = title, data = $"/files/{title}.png" }));
            Step(6);
        }
    }

    [Fact]
    public void Without_a_login_the_page_says_where_to_log_in()
    {
        World world = StartWithCloud();
        MainMenuWindow menu = In(world, () => UIManager.Instance.GetMainMenu()!);
        Open(world, menu, menu.m_importPage);
        Assert.StartsWith("You are not logged in", menu.m_importPage.m_statusText.m_what.GetTextString());
        In(world, () => menu.m_importPage.m_statusText.m_wayOut.OnPointerClick(new BodyPartPointerEventData(default)));
        Assert.True(menu.m_accountPage.GetActive());
        Assert.False(menu.m_importPage.GetActive());
    }

    private int CountQuestions() => Script.Received.Count(request => $"{request}" == k_graphQL);

    private void Open(World world, MainMenuWindow menu, UIPage3D page)
    {
        In(world, () =>
        {
            menu.SetActive(true);
            menu.ShowMainMenuPage(page);
        });
        Step(6);
    }

    private static string Shown(MainMenuImportPage page)
    {
        string[] titles = [.. page.m_gridDisplay.GetGridItems().Cast<ImportPreviewCard>().Select(card => card.Import!.title)];
        return titles.Length == 0 ? "" : $"{titles[0]}-{titles[^1]}";
    }

    private static string Imports(int count) => JsonSerializer.Serialize(new
    {
        data = new { user = new { imports = Enumerable.Range(0, count).Select(i => new { uid = $"id{i}", name = $"{i}", data = $"/files/{i}.png", type = 0 }) } },
    });
}
