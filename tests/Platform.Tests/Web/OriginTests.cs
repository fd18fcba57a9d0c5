/*
 * Checks that IPv6 addresses alike in their first 56 bits share an origin, so 200 and 2ff match
 * but 300 doesn't, while IPv4 addresses count whole, even mapped into IPv6.
 */
using System.Net;
using Platform.Web;

namespace Platform.Tests.Web;

public sealed class OriginTests
{
    [Theory]
    [InlineData("2001:db8:1:2::5", "2001:db8:1:2:ffff::1", true)]
    [InlineData("2001:db8:1:200::5", "2001:db8:1:2ff::5", true)]
    [InlineData("2001:db8:1:2ff::5", "2001:db8:1:300::5", false)]
    [InlineData("::ffff:192.0.2.7", "192.0.2.7", true)]
    [InlineData("192.0.2.7", "192.0.2.8", false)]
    public void Addresses_of_one_line_count_as_one(string a, string b, bool areOne) =>
        Assert.Equal(areOne, Origin.Of(IPAddress.Parse(a)) == Origin.Of(IPAddress.Parse(b)));
}
