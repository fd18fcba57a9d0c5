using Brelun.UI;
using Platform.Maths;
using Platform.Physics;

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

    [Theory]
    [InlineData("Go")]
    [InlineData("Use an address")]
    [InlineData("Use an address that is longer than its button")]
    [InlineData("Use an address that is longer than its button", "Go")]
    public void Icon_and_caption_stay_together_in_the_middle_of_their_button(params string[] captions)
    {
        UIButton3D button = null!;
        Open(ui => ui.Column(0.12f, () => button = ui.MainButton("Log out", Icons.Logout, () => { })));
        Step(2);
        foreach (string caption in captions)
            button.SetLabel(Icons.Mail, caption);
        Step(2);
        (float left, float right) = (EndOf(button.m_iconContainer!, -1), EndOf(button.m_textContainer!, 1));
        Assert.Equal(0, left + right, 0.004f);
        Assert.InRange(right, 0.005f, 0.06f);

        float EndOf(SceneObject part, int side)
        {
            UIText3D text = part.GetBelow<UIText3D>()!;
            Bounds letters = text.GetTextBoundsUnscaled();
            return button.Transform.ToLocalPoint(text.GetTextObject()!.Transform.ToWorldPoint(letters.Center + side * letters.Extents)).X;
        }
    }

    [Fact]
    public void A_switch_takes_the_room_of_what_went_beside_it()
    {
        UIToggle3D toggle = null!;
        UIButton3D whole = null!;
        Open(ui =>
        {
            whole = ui.Button("Whole row", Icons.Mail, () => { });
            ui.Row(() =>
            {
                toggle = ui.Toggle("Loud", () => { });
                ui.IconButton(Icons.Mail, "Goes", () => { }).SetActive(false);
            });
        });
        Ui.Widen(toggle, UiStyle.k_widgetHeight + UiStyle.k_betweenEquals);
        Rect row = AreaOf(whole.m_myModel!);
        foreach (UI3DModel model in (UI3DModel[])[toggle.m_myModel!, toggle.m_mySelectedModel!])
        {
            Rect area = AreaOf(model);
            Assert.Equal((row.X, row.MaxX), (area.X, area.MaxX), (a, b) => MathF.Abs(a.Item1 - b.Item1) + MathF.Abs(a.Item2 - b.Item2) < 0.0001f);
        }

        static Rect AreaOf(UI3DModel model)
        {
            float half = model.Get<BoxCollider>()!.Size.X / 2, middle = model.Transform.Position.X;
            return new Rect(middle - half, 0, 2 * half, 0);
        }
    }

    private void Open(Action<Ui> layout) => World.Instantiate(Ui.Part<UIWindow3D>("Window", (_, ui) =>
    {
        ui.Frame(0.2f + 2 * UiStyle.k_windowPadding);
        layout(ui);
    }));
}
