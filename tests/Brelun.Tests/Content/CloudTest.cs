using Brelun.Content.Cloud;
using Brelun.UI;
using Cloud;
using Cloud.Script;
using Platform.Storage;

namespace Brelun.Tests.Content;

/// <summary>A program without a window that asks a service of its own, whose answers the test may write.</summary>
public abstract class CloudTest : RoomTest
{
    protected CloudTest() => Server = CloudServer.Start(new CloudOptions
    {
        Script = Script,
        Shelf = ShelfFolder,
        Clock = Clock,
        DeliverCode = (email, code) => Codes[email] = code,
        PaintPreview = record => Paint(record),
    });

    protected CloudServer Server { get; }

    /// <summary>What was asked, and what is answered in place of the service.</summary>
    protected CloudScript Script { get; } = new();

    /// <summary>By which the service's codes and logins end.</summary>
    protected LateClock Clock { get; } = new();

    /// <summary>The last access code by address.</summary>
    protected Dictionary<string, string> Codes { get; } = [];

    protected Func<byte[], byte[]?> Paint { get; set; } = static _ => null;

    protected virtual string? ShelfFolder => null;

    protected sealed class LateClock : TimeProvider
    {
        public TimeSpan Ahead { get; set; }
        public override DateTimeOffset GetUtcNow() => base.GetUtcNow() + Ahead;
    }

    protected World StartWithCloud(DataFolder? data = null)
    {
        World world = Start(data: data);
        world.Web.Home = Task.FromResult<Uri?>(Server.Home);
        return world;
    }

    /// <summary>In one room.</summary>
    protected World[] StartTwo()
    {
        World[] worlds = [StartOnline(), StartOnline()];
        foreach (World world in worlds)
            world.Web.Home = Task.FromResult<Uri?>(Server.Home);
        return worlds;
    }

    /// <summary>The next one who asks gets it.</summary>
    protected void Serve(string path, byte[] file) => Script.Answer("GET " + path, new ScriptedAnswer(200, file));

    /// <summary>Logged in by a token that stands for a user.</summary>
    protected World StartLoggedIn(string user = "ann")
    {
        World world = StartWithCloud();
        Script.Answer("POST /cloud/v1/refresh", 200, Refreshed(user));
        In(world, () => CloudManager.Instance.HandleNewRefreshToken($"refresh-{user}"));
        Step(3);
        Assert.True(In(world, () => CloudManager.Instance.IsAuthenticated()));
        return world;
    }

    /// <summary>At the service itself.</summary>
    protected void Welcome(World world, string user = "ann") =>
        In(world, () => CloudManager.Instance.HandleNewRefreshToken(Server.Welcome($"{user}@brelun.example")));

    protected static AssetExportWindow PublishWindow => World.Current.FindAll<AssetExportWindow>(inactiveToo: true).Single();

    protected AssetExportWindow OpenFor(World world, Component thing, string title)
    {
        In(world, () => UIManager.Instance.DisplayExportWindow(thing.SceneObject));
        Run(1);
        return In(world, () =>
        {
            PublishWindow.m_titleInput.SetTextString(title);
            PublishWindow.m_descriptionInput.SetTextString("About it");
            return PublishWindow;
        });
    }

    /// <summary>Publishes it, and returns its code.</summary>
    protected string Publish(World world, Component thing, string title)
    {
        AssetExportWindow window = OpenFor(world, thing, title);
        In(world, window.PublishButtonPressed);
        Run(2);
        Assert.Equal(AssetExportWindow.ExportState.COMPLETE, window.m_currentState);
        string code = $"BRL:A:{window.m_linkField.GetTextString().Split('/')[^1]}";
        In(world, window.DismissButtonPressed);
        return code;
    }

    protected static string Refreshed(string user) =>
        $"{{\"AuthenticationResult\":{{\"IdToken\":\"{IdToken(user)}\",\"AccessToken\":\"access\"}}}}";

    protected static string IdToken(string user) => $"head.{Payload($"{{\"email\":\"{user}@brelun.example\",\"cognito:username\":\"{user}\"}}")}.sign";

    private static string Payload(string json) => System.Buffers.Text.Base64Url.EncodeToString(System.Text.Encoding.UTF8.GetBytes(json));

    public override void Dispose()
    {
        base.Dispose();
        Server.Dispose();
    }
}
