namespace Brelun.Manipulation;

public sealed partial class HandUIPageGrabIconIndicator
{
    /// <summary>How many times as large the arrows are at the held thing, where everything is farther away than on the hand.</summary>
    private const float k_sizeAtThing = 0.03f;

    private const float k_distanceAtThing = 0.05f;
    private const float k_labelAtThing = 0.016f;

    /// <param name="distance">From the middle to the arrows.</param>
    internal static HandUIPageGrabIconIndicator AddTo(SceneObject parent, Ui ui, float size, float distance) => parent.Add<HandUIPageGrabIconIndicator>(indicator =>
    {
        indicator.m_topIcon = AddArrow(ui, parent, Icons.Up, size, new Vector2(0, distance));
        indicator.m_bottomIcon = AddArrow(ui, parent, Icons.Down, size, new Vector2(0, -distance));
    });

    /// <summary>Adds large arrows for the held thing itself. For scaling they have a label, else they show turns too.</summary>
    internal static HandUIPageGrabIconIndicator AddAtThing(SceneObject parent, Ui ui, bool scales)
    {
        SceneObject sceneObject = parent.World.CreateObject("At the thing", parent);
        HandUIPageGrabIconIndicator indicator = AddTo(sceneObject, ui, k_sizeAtThing, k_distanceAtThing);
        if (scales)
        {
            indicator.m_textLabel = ui.Letters(sceneObject, "", k_labelAtThing, Vector2.Zero);
            indicator.m_textLabel.m_plateColor = UiStyle.s_ink;
        }
        else
        {
            indicator.AddTurns(parent.World.CreateObject("Turner", sceneObject), ui, k_sizeAtThing);
        }
        return indicator;
    }

    internal void AddTurns(SceneObject parent, Ui ui, float size)
    {
        m_leftIcon = AddArrow(ui, parent, Icons.Replay, size, Vector2.Zero);
        m_rightIcon = AddArrow(ui, parent, Icons.Refresh, size, Vector2.Zero);
    }

    private static SceneObject AddArrow(Ui ui, SceneObject parent, string icon, float size, Vector2 place)
    {
        UIText3D arrow = ui.Mark(parent, icon, size, place, UiStyle.s_honey);
        arrow.m_plateColor = UiStyle.s_ink;
        arrow.SetActive(false);
        return arrow.SceneObject;
    }
}
