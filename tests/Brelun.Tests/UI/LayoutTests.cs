using Brelun.UI;

namespace Brelun.Tests.UI;

public sealed class LayoutTests : WidgetTest
{
    [Fact]
    public void Popups_open_to_where_their_window_has_room()
    {
        List<UIButton3DPopupMenu> popups = [];
        Open(ui =>
        {
            popups.Add(ui.Popup("First", () => ui.Options(() => { }, "A", "B", "C")));
            ui.Row(() => { }, leastHeight: 0.1f);
            popups.Add(ui.Popup("Last", () => ui.Options(() => { }, "A", "B", "C")));
        });
        Assert.True(popups[0].m_popupMenu.Transform.LocalPosition.Y < 0);
        Assert.True(popups[1].m_popupMenu.Transform.LocalPosition.Y > 0);
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(0.5f, 0.1f)]
    [InlineData(7, 0.2f)]
    public void Progress_fills_its_track_to_the_share_that_is_done(float share, float expectedEnd)
    {
        UIProgressBar bar = null!;
        Open(ui => bar = ui.Progress("Loading"));
        bar.SetProgress(share, "some");
        Assert.Equal(share > 0, bar.m_filled.IsActive);
        if (share > 0)
            Assert.Equal(expectedEnd, bar.m_lastEnd.Transform.LocalPosition.X + UiStyle.k_trackHeight / 2, 1e-5f);
    }

    private void Open(Action<Ui> layout) => World.Instantiate(Ui.Part<UIWindow3D>("Window", (_, ui) =>
    {
        ui.Frame(0.2f + 2 * UiStyle.k_windowPadding);
        layout(ui);
    }));
}
