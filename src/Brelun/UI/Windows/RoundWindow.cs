namespace Brelun.UI;

/// <summary>
/// A place for round menus within another window. They are as large as it has room for, while their letters keep their
/// size. Two rings take the window's second size, if it has one.
/// </summary>
public sealed class RoundWindow : UIWindow3D
{
    private const float k_margin = 0.001f;
    private const float k_largestScale = 1.15f;

    /// <summary>Height beside the title that a menu with two rings takes, too.</summary>
    private const float k_besideTitle = UiStyle.k_belowTitle + UiStyle.k_titleText / 2;

    /// <summary>Part of the plate's padding that a menu with two rings takes, too.</summary>
    private const float k_belowRoom = 0.6f * UiStyle.k_platePadding;

    /// <summary>Room of the page below its title.</summary>
    [Authored] public Vector2 m_room;

    /// <summary>Tells at the lower left what is pointed at.</summary>
    [Authored] public UIExplanation m_pointed = null!;

    /// <summary>The body of the whole window, for pages that aren't wide themselves.</summary>
    [Authored(optional: true)] public UIWindowBody? m_body;

    private Vector3? m_middle;

    /// <summary>How large a menu of so many rings is shown in a window, which may lie deep in a round one.</summary>
    internal static float ScaleIn(SceneObject window, int rings) =>
        (window.Get<RoundWindow>() ?? window.GetAbove<RoundWindow>())?.ScaleOf(rings) ?? 1;

    /// <summary>Takes the room that there is now: other pages may have given the window another size.</summary>
    protected override void OnEnabled()
    {
        base.OnEnabled();
        TakeRoom();
    }

    public override void WindowOrPageTitleChanged()
    {
        base.WindowOrPageTitleChanged();
        TakeRoom();
    }

    private void TakeRoom()
    {
        // The disc behind a menu holds all of it.
        if (GetCurrentActivePage() is null || UIWindowBody.GroundOf(SceneObject) is not { } ground)
            return;
        int rings = ground.Size.X > 2 * UiStyle.WheelRadius(1) + UiStyle.k_hair ? 2 : 1;
        m_body.OrNull()?.SetWide(rings > 1);
        Vector2 growth = GrowthFor(rings);
        m_middle ??= Transform.LocalPosition;
        Vector3 foot = m_middle.Value + new Vector3(growth.X / 2, -m_room.Y / 2 - growth.Y, 0);
        float high = 2 * (UiStyle.WheelRadius(rings) * ScaleOf(rings) + k_margin);
        Transform.LocalPosition = foot + new Vector3(0, rings > 1 ? high / 2 - k_belowRoom : m_room.Y / 2, 0);
        m_pointed.Transform.LocalPosition = foot - new Vector3((m_room.X + growth.X) / 2, 0, 0);
    }

    public override bool RemovePage(I_UIPage page)
    {
        bool wasRemoved = base.RemovePage(page);
        if (GetCurrentActivePage() is null && SceneObject.IsActiveInHierarchy)
            m_body.OrNull()?.SetWide(false);
        m_pointed.OrNull()?.SetRest("", "");
        return wasRemoved;
    }

    private float ScaleOf(int rings)
    {
        Vector2 room = m_room + GrowthFor(rings) + new Vector2(0, rings > 1 ? k_besideTitle + k_belowRoom : 0);
        return MathF.Min((MathF.Min(room.X, room.Y) - 2 * k_margin) / (2 * UiStyle.WheelRadius(rings)), k_largestScale);
    }

    private Vector2 GrowthFor(int rings) => rings > 1 ? m_body.OrNull()?.WideGrowth ?? default : default;
}
