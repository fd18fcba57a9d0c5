/*
 * Checks which addresses count as public and which as near the machine. MayHave judges an address
 * by itself, and AreNeighbours compares one with the machine's own network. The last test sends
 * real transfers to two local servers to see that near ones are refused, directly and after a
 * redirect.
 */
using System.Net;
using Cloud;
using Cloud.Script;
using Platform.Web;

namespace Platform.Tests.Web;

public sealed class PublicWebTests : WorldTest
{
    [Theory]
    [InlineData("https://example.org/a.png", true)]
    [InlineData("http://93.184.215.14/", true)]
    [InlineData("http://[2606:2800:21f:cb07:6820:80da:af6b:8b2c]/", true)]
    [InlineData("http://172.32.0.1/", true)]
    [InlineData("http://localhost/", false)]
    [InlineData("http://LOCALHOST./", false)]
    [InlineData("http://router/", false)]
    [InlineData("http://nas.local/", false)]
    [InlineData("http://127.1/", false)]
    [InlineData("http://2130706433/", false)]
    [InlineData("http://0x7f.0.0.1/", false)]
    [InlineData("http://0/", false)]
    [InlineData("http://10.1.2.3/", false)]
    [InlineData("http://172.31.255.255/", false)]
    [InlineData("http://192.168.0.1/", false)]
    [InlineData("http://169.254.169.254/", false)]
    [InlineData("http://[::1]/", false)]
    [InlineData("http://[::ffff:10.0.0.1]/", false)]
    [InlineData("http://[64:ff9b::a00:1]/", false)]
    [InlineData("http://[fd00::1]/", false)]
    [InlineData("http://[fe80::1]/", false)]
    [InlineData("ftp://example.org/", false)]
    public void Only_what_is_on_the_internet_is_public(string address, bool isPublic) =>
        Assert.Equal(isPublic, PublicWeb.MayHave(new Uri(address)));

    [Theory]
    [InlineData("198.51.100.7", 24, "198.51.100.200", true)]
    [InlineData("198.51.100.7", 32, "198.51.100.7", true)]
    [InlineData("198.51.100.7", 0, "198.51.100.7", true)]
    [InlineData("198.51.100.7", 0, "198.51.100.8", false)]
    [InlineData("198.51.100.7", 29, "198.51.100.8", false)]
    [InlineData("2001:db8::7", 64, "2001:db8::99", true)]
    [InlineData("2001:db8::7", 64, "2001:db8:0:1::7", false)]
    [InlineData("2001:db8::7", 1, "32.1.13.184", false)]
    public void Addresses_beside_those_of_the_machine_are_near(string own, int prefix, string other, bool areNeighbours) =>
        Assert.Equal(areNeighbours, PublicWeb.AreNeighbours(IPAddress.Parse(own), prefix, IPAddress.Parse(other)));

    [Fact]
    public void Strangers_lead_nobody_near_also_not_from_a_known_service()
    {
        var script = new CloudScript();
        using CloudServer service = CloudServer.Start(new CloudOptions { Script = script }), printer = CloudServer.Start(new CloudOptions { Script = script });
        string command = new Uri(printer.Home, "/print").AbsoluteUri, byName = $"http://localhost:{printer.Port}/print";
        script.Answer("GET /away", new ScriptedAnswer(302, []) { Headers = [("Location", command)] });
        // Only the first server is home, so "/away" leads there and its redirect points at the
        // second.
        World.Web.Home = Task.FromResult<Uri?>(service.Home);
        foreach (string address in new[] { command, byName, "/away" })
        {
            WebTransfer transfer = World.Web.Get(this, address);
            Step();
            Assert.Equal((true, WebTransfer.k_near), (transfer.IsDone, transfer.Code));
        }
        // Both servers share the script, so a request that had reached /print would be listed here
        // too.
        Assert.Equal("GET /away", Assert.Single(script.Received).ToString());
    }
}
