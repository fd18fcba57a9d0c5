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
    public void Nobody_deletes_the_imports_of_others()
    {
        using var data = new Database(null);
        var imports = new Imports(data);
        Assert.True(imports.Add("ann", "Owl", 0, "/files/owl.png"));
        Assert.False(imports.Delete("ben", imports.Of("ann")[0].Uid));
        Assert.Single(imports.Of("ann"));
    }
}
