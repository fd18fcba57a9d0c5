/*
 * Drives World.Web against a local server that answers from a script. A test scripts its answers,
 * sends a request and steps the world, because results reach the transfer and its callback only in
 * a step. In the fixture's world a transfer is over after a step or two. The test of progress uses
 * a world that doesn't wait for background work and steps it until something shows.
 */
using Cloud;
using Cloud.Script;
using Platform.Web;

namespace Platform.Tests.Web;

public sealed class WebClientTests : WorldTest
{
    /// <summary>Where nobody answers.</summary>
    private const string k_nobody = "http://127.0.0.1:1/";

    private readonly CloudScript m_script = new();
    private readonly CloudServer m_server;

    public WebClientTests()
    {
        m_server = CloudServer.Start(new CloudOptions { Script = m_script });
        // Addresses on the machine itself don't count as public, so both are made known before a
        // test sends anything.
        World.Web.Know(m_server.Home.AbsoluteUri);
        World.Web.Know(k_nobody);
    }

    public override void Dispose()
    {
        // The world ends first, so its transfers don't lose their server while it still runs.
        base.Dispose();
        m_server.Dispose();
    }

    private string Address(string path = "/thing") => new Uri(m_server.Home, path).AbsoluteUri;

    [Fact]
    public void An_answer_comes_in_a_later_frame_with_all_that_was_sent()
    {
        m_script.Answer("POST /thing", new ScriptedAnswer(201, "Grüße"u8.ToArray()) { Headers = [("X-Kind", "greeting")] });
        int calls = 0;
        WebRequest request = WebRequest.PostJson(Address("/thing?q=a%20b"), "{}")
            with { Headers = [("Authorization", "Bearer "), ("User-Agent", "odd (X11; rv:10.0) (Chrome)")] };
        WebTransfer transfer = World.Web.Send(this, request, _ => calls++);
        // The answer has arrived once the background work is done, yet the transfer must not show
        // it before the next step. Code that runs after Send in the same frame can rely on that.
        World.Background.WaitForAll();
        Assert.False(transfer.IsDone);
        Assert.Equal(0, calls);
        Step(2);

        // The header was sent as X-Kind and is asked for in lower case, as names of headers ignore
        // case.
        Assert.Equal((true, 201, "Grüße", "greeting", 1, 1f, 1f),
            (transfer.HasSucceeded, transfer.Code, transfer.Text, transfer.Header("x-kind"), calls, transfer.UploadProgress, transfer.DownloadProgress));
        ReceivedRequest received = Assert.Single(m_script.Received);
        Assert.Equal(("POST /thing?q=a%20b", "{}", "application/json"), (received.ToString(), received.Text, received.Headers["Content-Type"]));
        // The space after "Bearer" may get lost on the way, so it's trimmed before comparing.
        Assert.Equal(("Bearer", "odd (X11; rv:10.0) (Chrome)"), (received.Headers["Authorization"].Trim(), received.Headers["User-Agent"]));
    }

    [Fact]
    public void An_upload_has_no_content_type_and_a_form_has_its_fields()
    {
        m_script.Answer("PUT /thing", 200);
        m_script.Answer("POST /thing", 200);
        World.Web.Send(this, WebRequest.Put(Address(), new byte[300_000]));
        Step();
        World.Web.Send(this, new WebRequest(Address()) { Method = HttpMethod.Post, Form = [("username", "Zoë")] });
        Step();

        Assert.Equal(300_000, m_script.Received[0].Body.Length);
        Assert.False(m_script.Received[0].Headers.ContainsKey("Content-Type"));
        Assert.StartsWith("multipart/form-data; boundary=", m_script.Received[1].Headers["Content-Type"]);
        // The name may come with or without quotes. The blank line separates the headers of the
        // part from its value.
        Assert.Matches("name=\"?username\"?\r\n\r\nZoë\r\n", m_script.Received[1].Text);
    }

    /// <summary>
    /// The code is the server's own if a whole answer came, and 0 if it broke off, stalled or
    /// nobody answered. 413 stands for more than LargestAnswer, here 5000 bytes against 4000, and
    /// 400 for an address that can't be requested.
    /// </summary>
    public static TheoryData<string, ScriptedAnswer?, int> Failures => new()
    {
        { "/thing", new ScriptedAnswer(404, "gone"u8.ToArray()), 404 },
        { "/thing", new ScriptedAnswer { CutAfter = 0 }, 0 },
        { "/thing", new ScriptedAnswer(200, new byte[2000]) { CutAfter = 1000 }, 0 },
        { "/thing", new ScriptedAnswer(200, new byte[2000]) { PauseAfter = 1000 }, 0 },
        { "/thing", new ScriptedAnswer(200, new byte[2000]) { Delay = TimeSpan.FromSeconds(30) }, 0 },
        { "/thing", new ScriptedAnswer(200, new byte[2000]) { Hesitation = TimeSpan.FromMilliseconds(10) }, 0 },
        { "/thing", new ScriptedAnswer(200, new byte[5000]), 413 },
        { k_nobody, null, 0 },
        { "file:///etc/hostname", null, 400 },
        { "nonsense", null, 400 },
    };

    [Theory]
    [MemberData(nameof(Failures))]
    public void A_failure_ends_with_a_code_and_a_word(string address, ScriptedAnswer? answer, int code)
    {
        if (answer is not null)
            m_script.Answer("GET /thing", answer);
        // The server's address isn't known when the static rows are made, so "/thing" stands for
        // it until here.
        string whole = address == "/thing" ? Address() : address;
        // Cases in which the server goes quiet get a short limit so that the test ends soon. The
        // others get 20 seconds, lest a slow machine fail them for silence instead of for their
        // own reason.
        bool isSilent = answer is { PauseAfter: not null } or { Delay.Ticks: > 0 } or { Hesitation: not null };
        WebTransfer transfer = World.Web.Send(this, new WebRequest(whole) { LargestAnswer = 4000, LongestSilence = TimeSpan.FromSeconds(isSilent ? 0.3 : 20) });
        Step();
        Assert.Equal((true, false, code), (transfer.IsDone, transfer.HasSucceeded, transfer.Code));
        Assert.NotEmpty(transfer.Error);
        // The content of an error answer stays readable, but a broken transfer doesn't show the
        // part that did arrive.
        Assert.Equal(code == 404 ? "gone" : "", transfer.Text);
    }

    [Fact]
    public void Progress_shows_while_it_runs_and_what_nobody_wants_any_more_breaks_off()
    {
        var world = AddWorld(new WorldOptions { WaitsForBackgroundWork = false });
        // Stopping after 1000 of 2000 bytes holds the progress at exactly 0.5 until the script
        // goes on. Three transfers follow, so the answer is given three times.
        var half = new ScriptedAnswer(200, new byte[2000]) { PauseAfter = 1000 };
        m_script.Answer("GET /thing", half, half, half);
        // The constructor told only the fixture's world about the server, and this is another one.
        world.Web.Know(Address());
        SceneObject owner = world.CreateObject("Owner");
        int calls = 0;
        WebTransfer finished = world.Web.Get(this, Address(), _ => calls++);
        Until(() => finished.DownloadProgress > 0);
        Assert.Equal((0.5f, false), (finished.DownloadProgress, finished.IsDone));
        m_script.GoOn();
        Until(() => finished.IsDone);
        Assert.Equal((200, 1), (finished.Code, calls));

        WebTransfer orphan = world.Web.Get(owner, Address(), _ => calls++), cancelled = world.Web.Get(this, Address(), _ => calls++);
        Until(() => orphan.DownloadProgress > 0 && cancelled.DownloadProgress > 0);
        cancelled.Cancel();
        // Cancelling takes effect at once, without a step, and doesn't run the callback: the count
        // below is still 1.
        Assert.Equal((true, 0), (cancelled.IsDone, cancelled.Code));
        owner.DestroyNow();
        // The first step follows the owner's end, the wait lets the background work finish, and
        // the second step would deliver anything still on its way. The orphan is never marked as
        // done, and its callback doesn't run.
        world.Step(0);
        world.Background.WaitForAll();
        world.Step(0);
        Assert.Equal((false, 1), (orphan.IsDone, calls));

        // Progress moves only in a step, so each look at the condition steps the world first, with
        // no time passing in it. The minute only keeps a failure from hanging.
        void Until(Func<bool> condition) => Assert.True(SpinWait.SpinUntil(
            () =>
            {
                world.Step(0);
                return condition();
            },
            TimeSpan.FromMinutes(1)));
    }
}
