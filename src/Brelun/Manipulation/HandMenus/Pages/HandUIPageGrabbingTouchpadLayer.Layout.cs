namespace Brelun.Manipulation;

public sealed partial class HandUIPageGrabbingTouchpadLayer
{
    private const float k_arrowDistance = 0.0135f;
    private const float k_arrowSize = 0.008f;

    /// <summary>At the held thing, where everything is farther away.</summary>
    private const float k_largeArrowDistance = 0.05f;

    private const float k_largeArrowSize = 0.03f;
    private const float k_labelSize = 0.016f;

    private static readonly Vector3 s_hintPlace = new(0.046f, 0, 0);

    internal static HandUIPageGrabbingTouchpadLayer AddTo(HandUIPageGrabbingTouchpad page, Ui ui, string mode, bool canTurn)
    {
        World world = page.World;
        SceneObject root = world.CreateObject(mode, page.SceneObject);
        ui.Disc<UIButton3D>(page, "Disc", root).AddOnPointerDownListener(page.TouchpadPress);
        return root.Add<HandUIPageGrabbingTouchpadLayer>(layer =>
        {
            var surface = new Vector3(0, page.m_cursorDiskHeight / 2, 0);
            SceneObject face = Flat("Face", root, surface);
            layer.m_extrasForLayerUp = Flat("Ways", root, surface);
            ui.Mark(layer.m_extrasForLayerUp, Icons.Up, k_arrowSize, new Vector2(0, k_arrowDistance), UiStyle.s_soft);
            ui.Mark(layer.m_extrasForLayerUp, Icons.Down, k_arrowSize, new Vector2(0, -k_arrowDistance), UiStyle.s_soft);
            layer.m_iconIndicator = AddArrows(ui, face, k_arrowSize, k_arrowDistance);
            layer.m_cursorIconIndicator = AddArrows(ui, world.CreateObject("At the thing", root), k_largeArrowSize, k_largeArrowDistance);
            if (canTurn)
            {
                ui.Mark(layer.m_extrasForLayerUp, Icons.Previous, k_arrowSize, new Vector2(-k_arrowDistance, 0), UiStyle.s_soft);
                ui.Mark(layer.m_extrasForLayerUp, Icons.Next, k_arrowSize, new Vector2(k_arrowDistance, 0), UiStyle.s_soft);
                SceneObject turner = world.CreateObject("Turner", root);
                AddTurns(ui, layer.m_iconIndicator, Flat("Turns", turner, surface), k_arrowSize);
                layer.m_iconRotationContainer = turner.Transform;
                SceneObject largeTurner = world.CreateObject("Turner", layer.m_cursorIconIndicator.SceneObject);
                AddTurns(ui, layer.m_cursorIconIndicator, largeTurner, k_largeArrowSize);
                layer.m_cursorIconRotationContainer = largeTurner.Transform;
                layer.m_mainButtonStaticText = ui.Letters(face, mode, UiStyle.k_smallText, Vector2.Zero);
            }
            else
            {
                layer.m_mainButtonDynamicText = ui.Letters(face, "", UiStyle.k_titleText, Vector2.Zero);
                layer.m_cursorIconIndicator.m_textLabel = ui.Letters(layer.m_cursorIconIndicator.SceneObject, "", k_labelSize, Vector2.Zero);
                layer.m_cursorIconIndicator.m_textLabel.m_plateColor = UiStyle.s_ink;
            }
            layer.m_tooltipText = ui.Letters(Flat("Hint", root, Vector3.Zero), "", UiStyle.k_smallText, new Vector2(s_hintPlace.X, 0));
            layer.m_tooltipText.m_plateColor = UiStyle.s_ink;
        });

        SceneObject Flat(string name, SceneObject parent, Vector3 place)
        {
            SceneObject flat = world.CreateObject(name, parent);
            flat.Transform.SetLocalPose(place, Rotation.FromEuler(90, 0, 0));
            return flat;
        }
    }

    private static HandUIPageGrabIconIndicator AddArrows(Ui ui, SceneObject parent, float size, float distance) => parent.Add<HandUIPageGrabIconIndicator>(arrows =>
    {
        arrows.m_topIcon = AddArrow(ui, parent, Icons.Up, size, new Vector2(0, distance));
        arrows.m_bottomIcon = AddArrow(ui, parent, Icons.Down, size, new Vector2(0, -distance));
    });

    private static void AddTurns(Ui ui, HandUIPageGrabIconIndicator arrows, SceneObject turner, float size)
    {
        arrows.m_leftIcon = AddArrow(ui, turner, Icons.Replay, size, Vector2.Zero);
        arrows.m_rightIcon = AddArrow(ui, turner, Icons.Refresh, size, Vector2.Zero);
    }

    private static SceneObject AddArrow(Ui ui, SceneObject parent, string icon, float size, Vector2 place)
    {
        UIText3D arrow = ui.Mark(parent, icon, size, place, UiStyle.s_honey);
        arrow.m_plateColor = UiStyle.s_ink;
        arrow.SetActive(false);
        return arrow.SceneObject;
    }
}
