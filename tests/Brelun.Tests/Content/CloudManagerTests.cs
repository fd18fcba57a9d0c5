using Brelun.Content.Cloud;
using Cloud.Script;

namespace Brelun.Tests.Content;

public sealed class CloudManagerTests : CloudTest, I_GetImportsCallback, I_LoginCallback, I_DeleteImportCallback
{
    private const string k_refresh = "POST /cloud/v1/refresh";
    private const string k_graphQL = "POST /cloud/v1/graphql";
    private const string k_noImports = """{"data":{"user":{"imports":[]}}}""";

    private readonly List<string> m_told = [];
    private Action? m_onTold;

    void I_GetImportsCallback.FetchImportsComplete(GetImportsResult result) => Tell($"{result.result}");
    void I_LoginCallback.LoginResult(bool didLogin, int resultCode) => Tell($"login {didLogin} {resultCode}");
    void I_DeleteImportCallback.DeleteImportComplete(CloudRequestResult result, string importId) => Tell($"deleted {result} {importId}");

    private void Tell(string news)
    {
        m_told.Add(news);
        m_onTold?.Invoke();
    }

    private void AskForImports(World world, int times = 1) => In(world, () =>
    {
        for (int i = 0; i < times; i++)
            Assert.True(CloudManager.Instance.PerformCloudRequest(GetImportsCloudRequest.CreateRequest(this)));
    });

    private int Asked(string route) => Script.Received.Count(request => request.ToString() == route);

    [Fact]
    public void Who_is_not_logged_in_is_refused_before_anything_is_sent()
    {
        World world = StartWithCloud();
        Assert.False(In(world, () => CloudManager.Instance.PerformCloudRequest(GetImportsCloudRequest.CreateRequest(this))));
        Step(3);
        Assert.Empty(m_told);
        Assert.Equal(0, Asked(k_graphQL));
        Assert.Null(world.FindObject("/GetImports"));
    }

    [Fact]
    public void Three_requests_that_meet_an_ended_login_cause_one_refresh_and_run_once_more()
    {
        World world = StartLoggedIn();
        Script.Answer(k_graphQL, 401);
        Script.Answer(k_graphQL, 401);
        Script.Answer(k_graphQL, 401);
        Script.Answer(k_graphQL, 200, k_noImports);
        Script.Answer(k_graphQL, 401);
        Script.Answer(k_graphQL, 200, k_noImports);
        Script.Answer(k_refresh, 200, Refreshed("ann"));
        AskForImports(world, 3);
        Step(6);
        Assert.Equal(["ERROR", "SUCCESS", "SUCCESS"], m_told.Select(news => news == "NETWORK_ERROR" ? "ERROR" : news).Order());
        Assert.Equal((2, 6), (Asked(k_refresh), Asked(k_graphQL)));
        Assert.All(Script.Received.Where(request => request.ToString() == k_graphQL), request =>
            Assert.Equal($"Bearer {IdToken("ann")}", request.Headers["Authorization"]));
        Assert.Empty(world.Find<CloudManager>()!.SceneObject.Children);
    }

    [Theory]
    [InlineData(401, "")]
    [InlineData(0, "refresh-ann")]
    [InlineData(503, "refresh-ann")]
    public void Only_a_refused_refresh_forgets_the_login(int code, string kept)
    {
        World world = StartLoggedIn();
        Script.Answer(k_graphQL, 401);
        Script.Answer(k_refresh, new ScriptedAnswer(code == 0 ? 200 : code) { CutAfter = code == 0 ? 0 : null });
        AskForImports(world);
        Step(5);
        Assert.Equal(["UNAUTHORIZED"], m_told);
        Assert.Equal(kept, world.Data.Secrets.Get("CloudRT"));
        Assert.False(In(world, () => CloudManager.Instance.IsAuthenticated()));
    }

    [Fact]
    public void Logging_out_ends_requests_that_wait_and_a_late_refresh_changes_nothing()
    {
        World world = StartLoggedIn();
        Script.Answer(k_graphQL, 401);
        Script.Answer(k_graphQL, 200, k_noImports);
        Script.Answer(k_refresh, 200, Refreshed("ann"));
        // The second answer is delivered first, in the same frame in which the first begins to wait.
        m_onTold = () => CloudManager.Instance.Logout();
        AskForImports(world, 2);
        Step(6);
        Assert.Equal(["SUCCESS", "UNAUTHORIZED"], m_told.Order());
        Assert.False(In(world, () => CloudManager.Instance.IsAuthenticated() || CloudManager.Instance.HasRefreshToken()));
        Assert.Equal("", world.Data.Secrets.Get("CloudRT"));
    }

    [Fact]
    public void A_refresh_that_never_ends_holds_up_no_other_login()
    {
        World world = StartLoggedIn();
        Script.Answer(k_refresh, new ScriptedAnswer(200, new byte[100]) { PauseAfter = 50 });
        Script.Answer(k_refresh, 200, Refreshed("bob"));
        Assert.True(In(world, () => CloudManager.Instance.RefreshToken()));
        Assert.True(SpinWait.SpinUntil(() => Asked(k_refresh) == 2, TimeSpan.FromMinutes(1)));
        In(world, () =>
        {
            CloudManager.Instance.Logout();
            CloudManager.Instance.HandleNewRefreshToken("refresh-bob");
        });
        Assert.True(SpinWait.SpinUntil(() => Asked(k_refresh) == 3, TimeSpan.FromMinutes(1)));
        Step(3);
        Assert.Equal("bob", In(world, () => CloudManager.Instance.GetUserID()));
    }

    [Fact]
    public void Whoever_logs_in_while_an_old_login_is_refreshed_becomes_the_user()
    {
        World world = StartLoggedIn();
        Script.Answer(k_refresh, 401);
        Script.Answer(k_refresh, 200, Refreshed("bob"));
        In(world, () =>
        {
            Assert.True(CloudManager.Instance.RefreshToken());
            CloudManager.Instance.HandleNewRefreshToken("refresh-bob");
        });
        Step(6);
        Assert.Equal(("bob", "bob@brelun.example"), In(world, () => (CloudManager.Instance.GetUserID(), CloudManager.Instance.GetEmail())));
        Assert.Equal("refresh-bob", world.Data.Secrets.Get("CloudRT"));
    }

    [Theory]
    [InlineData(200, """{"AuthenticationResult":{"AccessToken":"a","RefreshToken":"r","IdToken":"i"}}""", "login True 200")]
    [InlineData(200, """{"AuthenticationResult":{"AccessToken":"a","RefreshToken":"r","IdToken":""}}""", "login False 200")]
    [InlineData(200, "not even JSON", "login False 200")]
    [InlineData(400, "", "login False 400")]
    [InlineData(500, "", "login False 500")]
    public void A_login_is_answered_once(int code, string answer, string told)
    {
        World world = StartWithCloud();
        Script.Answer("POST /cloud/v1/verify", code, answer);
        Script.Answer(k_refresh, 200, Refreshed("ann"));
        Assert.True(In(world, () => CloudManager.Instance.Login("ann@brelun.example", "A\"B", this)));
        Step(6);
        Assert.Equal([told], m_told);
        Assert.Equal("""{"email":"ann@brelun.example","code":"A\u0022B"}""", Script.Received[0].Text);
        Assert.False(Log.Has("refresh-") || Log.Has("AuthenticationResult\""));
    }

    [Fact]
    public void A_failure_told_with_code_200_is_one_and_a_cancelled_deletion_tells_nobody()
    {
        World world = StartLoggedIn();
        Script.Answer(k_graphQL, 200, """{"errors":[{"message":"no such import"}]}""");
        Script.Answer(k_graphQL, 200, """{"data":{"deleteImport":null}}""");
        In(world, () => CloudManager.Instance.PerformCloudRequest(DeleteImportCloudRequest.CreateRequest("7\"}", this)));
        Step(3);
        Assert.Equal(["deleted ERROR 7\"}"], m_told);
        Assert.Equal("""{"query":"mutation{deleteImport(user_uid:\u0022ann\u0022,import_uid:\u00227\\u0022}\u0022)}"}""", Script.Received[^1].Text);

        In(world, () =>
        {
            I_CloudRequest second = DeleteImportCloudRequest.CreateRequest("8", this);
            CloudManager.Instance.PerformCloudRequest(second);
            CloudManager.Instance.CancelCloudRequest(second);
        });
        Step(3);
        Assert.Single(m_told);
    }
}
