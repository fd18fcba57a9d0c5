using App;
using Brelun.Content.Cloud;
using Cloud;
using Platform.Storage;

namespace Desktop.Tests;

public sealed class ServiceFinderTests
{
    /// <summary>Others go on using what a club serves: there they find what was published from home.</summary>
    [Theory]
    [InlineData(true, false, false)]
    [InlineData(true, true, true)]
    [InlineData(false, true, false)]
    public async Task Whoever_has_visited_a_host_has_the_own_services_at_home_again(bool isOfHost, bool isAtHome, bool hasOwn)
    {
        using CloudServer rooms = CloudServer.Start(new CloudOptions { IsHosted = isOfHost });
        using var own = new OwnRooms(folder: "");
        using var finder = new ServiceFinder(DataFolder.InMemory(), own) { Patience = (TimeSpan.FromMinutes(1), TimeSpan.FromMinutes(1)) };
        finder.Begin();
        ServicePlace place = (await finder.Find(rooms.Home.Authority, isAtHome))!;
        Assert.Equal((hasOwn, hasOwn), (place.Home != rooms.Home, place.Name.Length == 0));
    }
}
