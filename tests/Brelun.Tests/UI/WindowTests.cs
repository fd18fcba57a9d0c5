using Brelun.UI;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.UI;

public sealed class WindowTests : WorldTest
{
    private sealed class Observer : I_UIWindowObserver
    {
        public string Told = "";
        public void OnContentChanged() => Told += "c";
        public void OnTitleChanged() => Told += "t";
    }

    private sealed class NotedPage : UIPage3D
    {
        public string Told = "";
        public override void OnParentWindowActivated() => Told += "+";
        public override void OnParentWindowHiding() => Told += "-";
    }

    private static readonly Template s_window = new("Window", scope =>
    {
        scope.Add<UIWindow3D>(window => window.m_showFirstPageWhenActivePageRemoved = true);
        foreach (string name in (string[])["A", "B", "C"])
        {
            SceneObject page = scope.Child(name);
            page.Add<NotedPage>();
            page.SetActive(false);
        }
        // A page of an inner window is no page of this one.
        scope.Child("Inner", parent: scope.Child("Panel")).Add<UIPage3D>();
    });

    private readonly World.Visit m_visit;
    private readonly UIWindow3D m_window;
    private readonly NotedPage[] m_pages;
    private readonly Observer m_observer = new();

    public WindowTests()
    {
        m_visit = World.Enter();
        SceneObject root = World.Instantiate(s_window);
        m_window = root.Get<UIWindow3D>()!;
        m_pages = [.. root.GetAllBelow<NotedPage>(inactiveToo: true)];
        m_window.AddWindowObserver(m_observer);
    }

    public override void Dispose()
    {
        m_visit.Dispose();
        base.Dispose();
    }

    private string ShownPages => string.Concat(m_pages.Where(page => page.IsAlive() && page.GetActive()).Select(page => page.SceneObject.Name));

    [Fact]
    public void A_window_shows_one_page_and_falls_back_to_the_first()
    {
        Assert.True(m_window.ShowPage(m_pages[1]));
        Assert.Equal("B", ShownPages);
        Assert.True(m_window.ShowPage(m_pages[1]));
        Assert.True(m_window.RemovePage(m_pages[2]));
        Assert.Equal("ct", m_observer.Told);
        Assert.True(m_window.RemovePage(m_pages[1]));
        Assert.Equal("A", ShownPages);
        Assert.True(m_window.ShowPage(null));
        Assert.Equal("", ShownPages);
        Assert.False(m_window.ShowPage(m_pages[1]));
        Log.Expect("cannot show a page that i don't have: ");
    }

    [Fact]
    public void A_window_tells_the_shown_page_before_it_appears_and_goes()
    {
        m_window.SetActive(false);
        m_window.ShowPage(m_pages[0]);
        m_window.SetActive(true);
        m_window.OnDeactivate();
        Assert.Equal("+-", m_pages[0].Told);
        Assert.Equal("", m_pages[1].Told);
    }

    [Fact]
    public void No_page_appears_while_the_window_dies()
    {
        m_window.ShowPage(m_pages[0]);
        m_observer.Told = "";
        m_window.SceneObject.Destroy();
        Step();
        Assert.Equal("", m_observer.Told);
        Assert.All(m_pages.Skip(1), page => Assert.False(page.SceneObject.IsActive));
    }

    [Fact]
    public void A_page_title_counts_only_while_it_is_shown()
    {
        m_window.ShowPage(m_pages[0]);
        m_observer.Told = "";
        m_pages[1].SetTitle("Other");
        Assert.Equal("", m_observer.Told);
        m_pages[0].SetTitle("Settings");
        Assert.Equal("t", m_observer.Told);
        Assert.Equal("Settings", m_pages[0].SceneObject.Name);
    }

    [Fact]
    public void A_deep_window_counts_as_a_high_one()
    {
        SceneObject part = World.CreateObject("Part", m_window.SceneObject);
        part.Add<BoxCollider>(box => box.Size = new Vector3(0.4f, 0.1f, 0.3f));
        m_window.Transform.SetPose(new Vector3(1, 2, 3), Rotation.FromEuler(0, 90, 0));
        Rect rect = m_window.GetRect();
        Assert.Equal((1f, 2f), (rect.X, rect.Y));
        Assert.Equal(0.4f, rect.Width, 1e-4);
        Assert.Equal(0.3f, rect.Height, 1e-4);
    }
}
