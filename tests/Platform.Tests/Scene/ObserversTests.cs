/*
 * Checks that lists of observers and listeners stay sound while they are being run. One test
 * changes the list, destroys a member and throws, all from inside the first callback; the other
 * destroys the owner of a listener between two runs.
 */
namespace Platform.Tests.Scene;

public sealed class ObserversTests : WorldTest
{
    private sealed class Window : Component
    {
        public List<int> Heard { get; } = [];
        public void Hear(int news) => Heard.Add(news);
    }

    [Fact]
    public void Who_comes_goes_fails_or_is_destroyed_while_they_are_told_spoils_it_for_nobody()
    {
        using IDisposable _ = World.Enter();
        Window[] windows = [.. Enumerable.Range(0, 5).Select(_ => World.CreateObject("window").Add<Window>())];
        Window latecomer = World.CreateObject("latecomer").Add<Window>();
        var observers = new Observers<Window>();
        Assert.All(windows, window => Assert.True(observers.Add(window)));
        // Adding the same observer twice is refused, so nobody is told twice.
        Assert.False(observers.Add(windows[0]));

        Log.Expect("An observer failed");
        observers.Tell(1, (window, news) =>
        {
            window.Hear(news);
            if (window == windows[0])
            {
                observers.Remove(window);
                observers.Add(latecomer);
                windows[3].SceneObject.Destroy();
                throw new InvalidOperationException("broken window");
            }
        });
        observers.Tell(2, (window, news) => window.Hear(news));

        // The first window removed itself after 1, the fourth was destroyed before its turn, and
        // the latecomer joined during the first round and so hears just 2.
        Assert.Equal(["1", "1 2", "1 2", "", "1 2", "2"], windows.Append(latecomer).Select(window => string.Join(' ', window.Heard)));
        // A destroyed observer is passed over but stays listed until it is removed.
        Assert.True(observers.Remove(windows[3]));
    }

    [Fact]
    public void Destroyed_owners_of_listeners_hear_nothing_and_are_let_go()
    {
        using IDisposable _ = World.Enter();
        var listeners = new ListenerList<int>();
        Window window = World.CreateObject("window").Add<Window>();
        listeners.Add(window.Hear);
        listeners.Run(1);
        window.SceneObject.DestroyNow();
        listeners.Run(2);
        Assert.Equal([1], window.Heard);
        // Here the dead owner's listener has been dropped by the second run itself.
        Assert.Equal(0, listeners.Count);
    }
}
