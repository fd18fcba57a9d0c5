using Brelun.UI;
using Platform.Maths;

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

    [Fact]
    public void A_popup_stays_open_from_one_end_of_its_slider_to_the_next_widget()
    {
        UIButton3DPopupMenu popup = null!;
        UISlider3D slider = null!;
        UIToggle3D toggle = null!;
        Open(ui => popup = ui.IconPopup(Icons.Settings, "Options", 0.15f, () =>
        {
            slider = ui.Slider("", 0, 1, 0, () => { });
            toggle = ui.Toggle("Loud", () => { });
        }));
        popup.ShowPopup();
        foreach (UI3DModel? place in (UI3DModel?[])[slider.m_cornerPieceRight!.m_myModel, slider.m_myModel, slider.m_cornerPieceLeft!.m_myModel,
            slider.m_myModel, toggle.m_myModel])
        {
            Pointer.Aim(place!.GetCenterWorldPosition());
            Seconds(1);
            Assert.True(popup.m_popupMenu.IsActive, place.SceneObject.Path);
        }
        Pointer.Aim(Vector3.UnitY);
        Seconds(1.5f);
        Assert.False(popup.m_popupMenu.IsActive);
    }

    [Fact]
    public void A_handle_can_be_taken_at_the_very_end_of_its_slider()
    {
        UISlider3D slider = null!;
        Open(ui => slider = ui.Slider("", 0, 1, 0, () => { }));
        slider.SetValue(1);
        Pointer.Aim(slider.m_cornerPieceRight!.m_myModel!.GetCenterWorldPosition());
        Seconds(0.5f);
        Pointer.Press();
        Seconds(0.1f);
        Assert.Equal(1, slider.GetValue());
        Pointer.Aim(slider.m_myModel!.GetCenterWorldPosition());
        Seconds(0.5f);
        Pointer.Release();
        Seconds(0.1f);
        Assert.InRange(slider.GetValue(), 0.45f, 0.55f);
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

    [Fact]
    public void A_window_that_widens_keeps_its_upper_left_corner()
    {
        UIWindowBody body = null!;
        SceneObject plate = null!;
        UIButton3D left = null!;
        Open(ui =>
        {
            body = ui.Widens(0.3f, 0.25f);
            left = ui.Button("Stays", () => { });
            body.Follow(ui.Button("Goes along", () => { }).SceneObject, right: true, down: true);
            plate = ui.Unfolding("More", () => ui.Button("Further", () => { }));
        });
        Transform follower = body.SceneObject.FindChild("Goes along")!.Transform;
        (Vector3 rest, Vector3 place, Bounds small) = (left.Transform.Position, follower.Position, Ground());
        body.SetWide(true);
        Bounds wide = Ground();
        AssertNear(new Vector3(0.3f, 0.25f, small.Size.Z), wide.Size);
        AssertNear(new Vector3(small.Min.X, small.Max.Y, small.Min.Z), new Vector3(wide.Min.X, wide.Max.Y, wide.Min.Z));
        Assert.True(plate.IsActive);
        AssertNear(rest, left.Transform.Position);
        AssertNear(place + new Vector3(wide.Size.X - small.Size.X, small.Size.Y - wide.Size.Y, 0), follower.Position);
        body.SetWide(false);
        Assert.Equal(small, Ground());
        AssertNear(place, follower.Position);

        Bounds Ground() => Bounds.FromSize(body.m_box.Transform.Position, body.m_box.Size);
    }

    private void Open(Action<Ui> layout) => World.Instantiate(Ui.Part<UIWindow3D>("Window", (_, ui) =>
    {
        ui.Frame(0.2f + 2 * UiStyle.k_windowPadding);
        layout(ui);
    }));
}
