/*
 * Builds the objects of one touchpad layer and wires them into its fields. Both modes get a disc
 * that reports presses to the page, up and down marks, arrow indicators and a hint. The scale
 * layer adds a text that changes with the scale, while the move layer adds sideways marks, a fixed
 * word and the parts that turn.
 */
namespace Brelun.Manipulation;

public sealed partial class HandUIPageGrabbingTouchpadLayer
{
    private const float k_arrowDistance = 0.0135f;
    private const float k_arrowSize = 0.008f;

    /// <summary>Metres from the disc to the hint beside it, away from the petals.</summary>
    private const float k_hintDistance = 0.046f;

    internal static HandUIPageGrabbingTouchpadLayer AddTo(HandUIPageGrabbingTouchpad page, Ui ui, string mode, bool scales)
    {
        World world = page.World;
        SceneObject root = world.CreateObject(mode, page.SceneObject);
        ui.Disc<UIButton3D>(page, "Disc", root).AddOnPointerDownListener(page.TouchpadPress);
        // The top face of the disc, taking its origin as the middle of its height.
        var surface = new Vector3(0, page.m_cursorDiskHeight / 2, 0);
        SceneObject face = Flat("Face", root), ways = Flat("Ways", root);
        return root.Add<HandUIPageGrabbingTouchpadLayer>(layer =>
        {
            layer.m_extrasForLayerUp = ways;
            AddWay(Icons.Up, 0, 1);
            AddWay(Icons.Down, 0, -1);
            layer.m_iconIndicator = HandUIPageGrabIconIndicator.AddTo(face, ui, k_arrowSize, k_arrowDistance);
            layer.m_cursorIconIndicator = HandUIPageGrabIconIndicator.AddAtThing(root, ui, scales);
            // Empty until SetControllingBodypart fills it; that also mirrors it to the other side
            // for the left hand.
            layer.m_tooltipText = ui.Letters(Flat("Hint", root), "", UiStyle.k_smallText, new Vector2(k_hintDistance, 0));
            layer.m_tooltipText.m_plateColor = UiStyle.s_ink;
            // Leaving early keeps both rotation containers null, and by that SetTransforming knows
            // that this layer has no left or right.
            if (scales)
            {
                layer.m_mainButtonDynamicText = ui.Letters(face, "", UiStyle.k_titleText, Vector2.Zero);
                return;
            }
            AddWay(Icons.Previous, -1, 0);
            AddWay(Icons.Next, 1, 0);
            layer.m_mainButtonStaticText = ui.Letters(face, mode, UiStyle.k_smallText, Vector2.Zero);
            // Stays unrotated between the root and the flat arrows: the layer turns it about its
            // own Y axis, which must stand upright on the disc. Turning the flat object itself
            // would tip the arrows out of the surface.
            SceneObject turner = world.CreateObject("Turner", root);
            layer.m_iconIndicator.AddTurns(Flat("Turns", turner), ui, k_arrowSize);
            layer.m_iconRotationContainer = turner.Transform;
            layer.m_cursorIconRotationContainer = layer.m_cursorIconIndicator.m_leftIcon!.Parent!.Transform;
        });

        void AddWay(string icon, int x, int y) => ui.Mark(ways, icon, k_arrowSize, new Vector2(x, y) * k_arrowDistance, UiStyle.s_soft);

        SceneObject Flat(string name, SceneObject parent)
        {
            SceneObject flat = world.CreateObject(name, parent);
            // A quarter turn about X lays the XY plane of texts and icons onto the disc.
            flat.Transform.SetLocalPose(surface, Rotation.FromEuler(90, 0, 0));
            return flat;
        }
    }
}
