using Brelun.Content;
using Brelun.Content.Cloud;
using Cloud;
using Platform.Graphics;
using Platform.Storage;

namespace Brelun.Tests.Content;

/// <summary>A picture that somebody brought is where others ask for it, in whatever room it comes to stand.</summary>
public sealed class SharedFilesTests : CloudTest, I_GetImportsCallback
{
    private readonly List<BrelunImport> m_imports = [];
    private readonly byte[] m_picture = PictureFile.ToPng(2, 1, [255, 0, 0, 255, 0, 255, 0, 255]);
    private readonly CloudServer m_otherClub = CloudServer.Start(new CloudOptions());

    private string Name => ContentFiles.NameOf(m_picture, "png");
    private string Address => ContentFiles.k_address + Name;

    public override void Dispose()
    {
        base.Dispose();
        m_otherClub.Dispose();
    }

    private static SceneObject Hang(World world, string address) => In(world, () =>
    {
        SceneObject picture = ItemManager.Instance.Spawn(GameManager.m_imageObjectItemId, ItemType.Internal, Vector3.UnitY, Quaternion.Identity, 0)!;
        picture.Get<ImageNetworkObject>()!.InitializeWith(address);
        return picture;
    });

    private static int CodeAt(CloudServer server, string address)
    {
        using var http = new HttpClient { BaseAddress = server.Home };
        using var question = new HttpRequestMessage(HttpMethod.Head, address);
        return (int)http.Send(question).StatusCode;
    }

    [Fact]
    public void It_goes_along_into_another_club()
    {
        World world = StartWithCloud();
        In(world, () => SharedFiles.Instance.Share(Address, m_picture));
        Step(3);
        Assert.Equal((200, 404), (CodeAt(Server, Address), CodeAt(m_otherClub, Address)));

        world.Web.Home = Task.FromResult<Uri?>(m_otherClub.Home);
        Hang(world, Address);
        Step(6);
        Assert.Equal(200, CodeAt(m_otherClub, Address));
    }

    [Fact]
    public void Whoever_saves_it_keeps_the_file_and_can_publish_it_elsewhere()
    {
        World ann = StartWithCloud(), bob = StartWithCloud();
        In(ann, () => SharedFiles.Instance.Share(Address, m_picture));
        Step(3);
        SceneObject picture = Hang(bob, Address);
        Step(6);
        Assert.Null(bob.Data.Read(ContentFiles.PlaceOf(Name)));
        DataSave saved = In(bob, () =>
        {
            Assert.True(PersistenceManager.Instance.SaveToDisk("picture", picture, null));
            return PersistenceManager.Instance.LoadDataFromDisk("picture")!;
        });
        Step(3);
        Assert.Equal(m_picture, bob.Data.Read(ContentFiles.PlaceOf(Name)));

        bob.Web.Home = Task.FromResult<Uri?>(m_otherClub.Home);
        bool? areThere = null;
        In(bob, () => SharedFiles.Instance.OfferAll(saved, there => areThere = there));
        Step(4);
        Assert.Equal((true, 200), (areThere, CodeAt(m_otherClub, Address)));
    }

    [Fact]
    public void What_a_friend_brought_outlasts_the_room_that_had_it()
    {
        World ann = StartWithCloud(), bob = StartWithCloud();
        In(ann, () => SharedFiles.Instance.Share(Address, m_picture));
        Step(3);
        SceneObject picture = Hang(bob, Address);
        Step(6);

        bob.Web.Home = Task.FromResult<Uri?>(m_otherClub.Home);
        Hang(bob, Address);
        Step(6);
        Assert.Equal(200, CodeAt(m_otherClub, Address));
        bob.Web.Home = Task.FromResult<Uri?>(null);
        Assert.True(In(bob, () => PersistenceManager.Instance.SaveToDisk("picture", picture, null)));
        Step(3);
        Assert.Equal(m_picture, bob.Data.Read(ContentFiles.PlaceOf(Name)));
    }

    /// <summary>As after a restart of the relay, when the services couldn't be reached at first.</summary>
    [Fact]
    public void Who_has_the_file_brings_it_though_somebody_else_has_put_the_picture_there()
    {
        World[] worlds = StartTwo();
        worlds[1].Data.Write(ContentFiles.PlaceOf(Name), m_picture);
        Hang(worlds[0], Address);
        Run(3);
        Assert.Equal(200, CodeAt(Server, Address));
        Assert.All(worlds, world => Assert.True(world.FindAll<ImageNetworkObject>().Single().ModelIsReady));
    }

    [Fact]
    public void Who_is_logged_in_finds_it_among_the_web_imports()
    {
        World world = StartWithCloud();
        Welcome(world);
        Step(3);
        In(world, () => SharedFiles.Instance.Share(Address, m_picture, new BrelunImport { title = "A \"cat\"", data = Address }));
        Step(4);
        In(world, () => CloudManager.Instance.PerformCloudRequest(GetImportsCloudRequest.CreateRequest(this)));
        Step(3);
        BrelunImport import = Assert.Single(m_imports);
        Assert.Equal(("A \"cat\"", Address, BrelunImport.ImportType.IMAGE), (import.title, import.data, import.type));
    }

    void I_GetImportsCallback.FetchImportsComplete(GetImportsResult result) => m_imports.AddRange(result.GetImportList());

    [Fact]
    public async Task Whoever_asks_before_the_file_has_come_waits_for_it()
    {
        World ann = StartWithCloud();
        Task<byte[]> asked = Ask();
        await Task.Delay(50);
        In(ann, () => SharedFiles.Instance.Share(Address, m_picture));
        Step(3);
        Assert.Equal(m_picture, await asked);

        async Task<byte[]> Ask()
        {
            using var http = new HttpClient { BaseAddress = Server.Home };
            return await http.GetByteArrayAsync(Address);
        }
    }
}
