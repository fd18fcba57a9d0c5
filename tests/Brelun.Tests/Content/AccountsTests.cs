using Cloud;
using Cloud.Accounts;
using Cloud.Things;
using Platform.Storage;

namespace Brelun.Tests.Content;

public sealed class AccountsTests : IDisposable
{
    private readonly string m_root = Directory.CreateTempSubdirectory("brelun").FullName;

    public void Dispose() => Directory.Delete(m_root, recursive: true);

    [Fact]
    public void Services_start_anew_beside_accounts_that_cannot_be_read()
    {
        string accounts = Path.Combine(m_root, "cloud/accounts.db");
        Directory.CreateDirectory(Path.GetDirectoryName(accounts)!);
        File.WriteAllText(accounts, new string('?', 5000));
        for (int start = 0; start < 2; start++)
        {
            using DataFolder folder = DataFolder.Open(m_root);
            using var server = CloudServer.Start(new CloudOptions { Data = folder });
            Assert.NotEmpty(server.Welcome("ann@brelun.example"));
        }
        Assert.Equal(5000, new FileInfo(accounts + ".old").Length);
    }

    [Fact]
    public async Task What_was_published_in_the_own_rooms_is_found_at_home_too()
    {
        byte[] content = [1, 2, 3];
        string uid, file = ContentFiles.NameOf(content, "dat");
        using DataFolder atRooms = DataFolder.Open(Path.Combine(m_root, "rooms")), atHome = DataFolder.Open(m_root);
        using var home = CloudServer.Start(new CloudOptions { Data = atHome, Rooms = "rooms", IsForOne = true });
        using var http = new HttpClient { BaseAddress = home.Home };
        Assert.DoesNotContain("Owl", await Ask("none"));
        using (var rooms = CloudServer.Start(new CloudOptions { Data = atRooms }))
        {
            atRooms.Write(ContentFiles.PlaceOf(file), content);
            var assets = new Assets(rooms.Data, TimeProvider.System);
            uid = assets.Create("ann", "Owl", "")!.Uid;
            foreach (string kind in (string[])["prev", "dat"])
                assets.EndUpload(assets.OpenUpload("ann", uid, kind)!, kind, file);
            Assert.DoesNotContain("Owl", await Ask(uid));
            Assert.True(assets.Publish("ann", uid, 0, "1.0"));
            Assert.Contains("Owl", await Ask(uid));
        }
        Assert.Contains("Owl", await Ask(uid));
        Assert.Equal(content, await http.GetByteArrayAsync($"/files/{file}"));

        async Task<string> Ask(string id) =>
            await (await http.PostAsync("/cloud/v1/asset", new StringContent($$"""{"uid":"{{id}}"}"""))).Content.ReadAsStringAsync();
    }

    [Fact]
    public void The_only_user_can_do_without_an_address_again()
    {
        using var home = CloudServer.Start(new CloudOptions { IsForOne = true });
        Assert.Equal("ann@brelun.example", home.FindAddress(home.Welcome("ann@brelun.example")));
        Assert.Equal("ann@brelun.example", home.FindAddress(home.Welcome("me@this-computer")));
        home.ForgetAddress();
        Assert.Null(home.FindAddress(home.Welcome("me@this-computer")));
    }

    [Fact]
    public void Words_of_all_guests_of_a_machine_have_one_limit()
    {
        using var data = new Database(null);
        var users = new Users(data, new Tokens([1], TimeProvider.System), TimeProvider.System, isForOne: false);
        var assets = new Assets(data, TimeProvider.System);
        string story = new('x', 5000);
        int taken = 0;
        string guest = "";
        for (bool fits = true; fits && taken < 1000; taken++)
        {
            if (taken % 50 == 0)
                guest = users.EnterAsGuest("near")!.Uid;
            fits = assets.Create(guest, "Owl", story) is not null;
        }
        Assert.InRange(taken, 100, 999);
        var imports = new Imports(data);
        Assert.Contains(null, Enumerable.Range(0, 3).Select(_ => imports.Add(users.EnterAsGuest("near")!.Uid, "Owl", 0, story[..2000])));
        Assert.NotNull(assets.Create(users.EnterAsGuest("far")!.Uid, "Owl", story));
    }

    [Fact]
    public void Nobody_deletes_the_imports_of_others()
    {
        using var data = new Database(null);
        var imports = new Imports(data);
        Assert.NotNull(imports.Add("ann", "Owl", 0, "/files/owl.png"));
        Assert.False(imports.Delete("ben", imports.Of("ann")[0].Uid));
        Assert.Single(imports.Of("ann"));
    }

    [Fact]
    public void A_user_keeps_a_thousand_imports_and_no_more()
    {
        using var data = new Database(null);
        var imports = new Imports(data);
        Assert.Equal(1000, Enumerable.Range(0, 1002).Count(i => imports.Add("ann", "Owl", 0, $"/files/{i}.png") is not null));
        Assert.NotNull(imports.Add("ben", "Owl", 0, "/files/owl.png"));
    }

    [Fact]
    public void What_is_brought_again_is_the_newest_import_and_not_there_twice()
    {
        using var data = new Database(null);
        var imports = new Imports(data);
        imports.Add("ann", "Owl", 0, "1.png");
        imports.Add("ben", "Owl", 0, "1.png");
        imports.Add("ann", "Cat", 0, "2.png");
        imports.Add("ann", "Bird", 0, "1.png");
        Assert.Equal(["Bird", "Cat"], imports.Of("ann").Select(static import => import.Name));
        Assert.Single(imports.Of("ben"));
    }

    [Fact]
    public void What_is_published_stays_as_it_is()
    {
        using var data = new Database(null);
        var assets = new Assets(data, TimeProvider.System);
        string uid = assets.Create("ann", "Cat", "")!.Uid;
        foreach (string kind in (string[])["prev", "dat"])
            Assert.True(assets.EndUpload(assets.OpenUpload("ann", uid, kind)!, kind, "first"));
        string late = assets.OpenUpload("ann", uid, "dat")!;
        Assert.Equal([true, true, false], ((string[])["1.0", "1.0", "2.0"]).Select(version => assets.Publish("ann", uid, 0, version)));
        Assert.False(assets.EndUpload(late, "dat", "second"));
        Assert.Equal(("first", "1.0"), (assets.Find(uid)!.Data, assets.Find(uid)!.Version));
    }

    [Fact]
    public void One_machine_gets_half_and_all_get_no_more_than_there_is()
    {
        var places = new FairShares(10);
        Assert.Equal([5, 5, 0], ((string[])["ann", "ben", "cat"]).Select(machine => Enumerable.Range(0, 10).Count(_ => places.TryTake(machine))));
        places.GiveBack("ben", 3);
        Assert.Equal([false, true, false], ((string[])["ann", "cat", "cat"]).Select(machine => places.TryTake(machine, 2)));
    }

    [Fact]
    public void The_last_code_is_known_after_a_new_start_until_it_was_used()
    {
        string file = Path.Combine(m_root, "accounts.db");
        string?[] codes = [.. Enumerable.Range(0, 3).Select(start =>
        {
            using var data = new Database(file);
            var users = new Users(data, new Tokens([1], TimeProvider.System), TimeProvider.System, isForOne: true);
            if (start == 0)
                return users.MakeCode("ann@brelun.example");
            string? code = users.LastCode;
            users.TakeCode("ann@brelun.example", code, "near");
            return code;
        })];
        Assert.Equal([codes[0], codes[0], null], codes);
        Assert.DoesNotContain(codes[0]!, File.ReadAllText(file));
    }

    /// <summary>The program enters its user anew at each start, by the name that the machine has for them.</summary>
    [Fact]
    public void The_only_user_keeps_the_address_of_the_last_login()
    {
        using var data = new Database(null);
        var users = new Users(data, new Tokens([1], TimeProvider.System), TimeProvider.System, isForOne: true);
        User first = users.Enter("ann@this-computer");
        Assert.Equal("ann@this-computer", first.Email);
        foreach (string address in (string[])["ann@brelun.example", "ben@brelun.example"])
        {
            Assert.Equal(first.Uid, users.TakeCode(address, users.MakeCode(address), "near")!.Uid);
            Assert.Null(users.LastCode);
            Assert.Equal(address, users.Enter("ann@this-computer").Email);
        }
        Assert.Equal("ben", users.NicknameOf(first.Uid));
    }
}
