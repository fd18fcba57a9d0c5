using Brelun.UI;
using Platform.Maths;
using Platform.Physics;

namespace Brelun.Tests.UI;

/// <summary>Whoever adds a button sees whether its window still has room for it.</summary>
public sealed class JuttingTests : RoomTest
{
    private const float k_hair = 0.001f;

    [Fact]
    public void No_widget_juts_out_of_its_window()
    {
        World world = Start();
        using World.Visit visit = world.Enter();
        var faults = new List<string>();
        foreach ((string name, Template template) in GalleryTemplates.All)
        {
            SceneObject window = world.Instantiate(template);
            if (UIWindowBody.GroundOf(window, inactiveToo: true) is { } ground)
                faults.AddRange(
                    from model in window.GetAllBelow<UI3DModel>(inactiveToo: true)
                    where !LiesElsewhere(model) && Juts(window, ground, model)
                    select $"{name}: {model.SceneObject.Path}");
            window.DestroyNow();
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>What pops up lies before the window, and the bar to take it by below.</summary>
    private static bool LiesElsewhere(UI3DModel model) =>
        model.SceneObject.GetAbove<UIElementGrabHandle>() is not null
        || model.SceneObject.GetAbove<UIButton3DPopupMenu>() is { } popup && model.SceneObject.IsBelow(popup.m_popupMenu);

    private static bool Juts(SceneObject window, BoxCollider ground, UI3DModel model)
    {
        if (model.Get<BoxCollider>() is not { } box)
            return false;
        Rect room = NeedsWideWindow(model) ? UIWindowBody.RoomOf(window) : new Rect(-ground.Size.X / 2, -ground.Size.Y / 2, ground.Size.X, ground.Size.Y);
        Vector3 middle = window.Transform.ToLocalPoint(model.Transform.ToWorldPoint(box.Center)), half = box.Size / 2 - new Vector3(k_hair);
        return middle.X - half.X < room.X || middle.X + half.X > room.X + room.Width || middle.Y - half.Y < room.Y || middle.Y + half.Y > room.Y + room.Height;
    }

    private static bool NeedsWideWindow(UI3DModel model)
    {
        for (SceneObject? part = model.SceneObject; part is not null; part = part.Parent)
            if (part.Get<UIPage3D>() is { m_isWide: true } || part.Parent?.Get<UIWindowBody>()?.m_unfolded == part)
                return true;
        return false;
    }
}
