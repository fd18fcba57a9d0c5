using OpenQA.Selenium;
using OpenQA.Selenium.Chrome;
using Platform.Graphics;

namespace Brelun.Tests.Content;

/// <summary>The web pages as a real browser treats them. `.ci/checks/browser.sh` installs what this needs.</summary>
public sealed class BrowserTests : CloudTest
{
    private const string k_folder = "/usr/bin", k_driver = "chromedriver";
    private const string k_email = "Ann@brelun.example";

    private readonly string m_picture = Path.Combine(Path.GetTempPath(), $"cat{Guid.NewGuid():N}.png");
    private ChromeDriver? m_browser;

    private ChromeDriver Browser => m_browser!;

    public override void Dispose()
    {
        m_browser?.Dispose();
        File.Delete(m_picture);
        base.Dispose();
    }

    [Fact]
    public void Imports_are_collected_and_deleted_in_a_browser()
    {
        Assert.SkipUnless(File.Exists(Path.Combine(k_folder, k_driver)), "There is no Chromium here");
        var options = new ChromeOptions { BinaryLocation = Path.Combine(k_folder, "chromium") };
        options.AddArguments("--headless=new", "--no-sandbox", "--no-proxy-server");
        m_browser = new ChromeDriver(ChromeDriverService.CreateDefaultService(k_folder, k_driver), options);

        Browser.Navigate().GoToUrl(new Uri(Server.Home, "/imports"));
        Enter("email", k_email);
        Browser.Navigate().Refresh();
        Enter("code", Codes[k_email]);

        File.WriteAllBytes(m_picture, PictureFile.ToPng(1, 1, [1, 2, 3, 255]));
        Browser.FindElement(By.Id("files")).SendKeys(m_picture);
        Enter("link", "nothing.txt");
        Assert.Equal("nothing.txt", Browser.FindElement(By.Id("link")).GetAttribute("value"));
        Assert.Contains("no link", Browser.FindElement(By.CssSelector("[role=alert]")).Text);
        Browser.FindElement(By.Id("link")).Clear();
        Enter("link", "https://club.example/cat.gifv");
        Assert.Equal(["https://club.example/cat.gifv", Path.GetFileNameWithoutExtension(m_picture)], Titles);

        Send(By.CssSelector("li button"), static button => button.Click());
        Assert.Equal([Path.GetFileNameWithoutExtension(m_picture)], Titles);
        Send(By.CssSelector("form[action$=logout] button"), static button => button.Click());
        Assert.True(Browser.FindElement(By.Id("email")).Displayed);
    }

    private string[] Titles => [.. Browser.FindElements(By.CssSelector("li span")).Select(title => title.Text)];

    private void Enter(string field, string text) => Send(By.Id(field), box => box.SendKeys(text + Keys.Enter));

    /// <summary>The old page stays for a moment after its form was sent.</summary>
    private void Send(By place, Action<IWebElement> send)
    {
        IWebElement element = Browser.FindElement(place);
        send(element);
        Assert.True(SpinWait.SpinUntil(() => IsGone(element), TimeSpan.FromSeconds(60)));
    }

    private static bool IsGone(IWebElement element)
    {
        try
        {
            return !element.Displayed;
        }
        // The browser has more than one word for it, depending on how far the new page is.
        catch (Exception e) when (e is StaleElementReferenceException or UnknownErrorException)
        {
            return true;
        }
    }
}
