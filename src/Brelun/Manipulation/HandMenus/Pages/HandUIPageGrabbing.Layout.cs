/*
 * Builds the disc: one touch detector under two faces, with drawn sectors that only show the way,
 * and two real buttons at the rim that tilt. The detector and the tilt buttons report to the
 * handlers of this class, while the drawn sectors are lit and pressed by code. The moving face
 * starts visible and the scaling one hidden.
 */
namespace Brelun.Manipulation;

public sealed partial class HandUIPageGrabbing : I_UiLayout<HandUIPageGrabbing>
{
    /// <summary>
    /// The rim starts 0.0055 outside the disc, so the tilt buttons don't overlap the sectors that
    /// the detector covers.
    /// </summary>
    private static readonly (float Inner, float Outer) s_disc = (0.005f, 0.0185f), s_rim = (0.024f, 0.034f);

    public static readonly Template Template = EditModeHandUIWindow.Page<HandUIPageGrabbing>("", Layout);

    public static void Layout(HandUIPageGrabbing self, Ui ui)
    {
        var detector = ui.Disc<UIButton3D>(self, "Touch", self.SceneObject);
        // OnTouchDetectorDown plays the click itself, as it is also called for a mere touch of the
        // touchpad, without a button event.
        detector.m_clickFeedback = false;
        detector.AddOnPointerEnterListener(self.OnTouchDetectorPointerEnter);
        detector.AddOnPointerExitListener(self.OnTouchDetectorPointerExit);
        detector.AddOnPointerDownListener(self.OnTouchDetectorDown);
        detector.AddOnPointerUpListener(self.OnTouchDetectorUp);

        self.m_moveView = AddFace("Move");
        // Sector 0 is at the top and the count goes clockwise: of four, 1 is right, 2 below and 3
        // left.
        self.m_forwardButtonStub = ui.Sector(self.m_moveView, Icons.Up, 0, 4, s_disc, isTouchable: false);
        self.m_rightButtonStub = ui.Sector(self.m_moveView, Icons.Next, 1, 4, s_disc, isTouchable: false);
        self.m_backButtonStub = ui.Sector(self.m_moveView, Icons.Down, 2, 4, s_disc, isTouchable: false);
        self.m_leftButtonStub = ui.Sector(self.m_moveView, Icons.Previous, 3, 4, s_disc, isTouchable: false);
        self.m_moveCursorIconIndicator = HandUIPageGrabIconIndicator.AddAtThing(self.SceneObject, ui, scales: false);
        // Must stay below m_moveView: IsAtRim knows the tilt buttons by that, and they vanish with
        // the face.
        UIButton3D tiltUp = ui.Sector(self.m_moveView, Icons.Up, 3, 8, s_rim, isTouchable: true);
        tiltUp.AddOnPointerDownListener(self.OnPositiveRotateVerticalDown);
        tiltUp.AddOnPointerUpListener(self.OnPositiveRotateVerticalUp);
        UIButton3D tiltDown = ui.Sector(self.m_moveView, Icons.Down, 4, 8, s_rim, isTouchable: true);
        tiltDown.AddOnPointerDownListener(self.OnNegativeRotateVerticalDown);
        tiltDown.AddOnPointerUpListener(self.OnNegativeRotateVerticalUp);

        self.m_scaleView = AddFace("Size");
        self.m_scaleView.SetActive(false);
        self.m_scaleUpButtonStub = ui.Sector(self.m_scaleView, Icons.Plus, 0, 2, s_disc, isTouchable: false);
        self.m_scaleDownButtonStub = ui.Sector(self.m_scaleView, Icons.Minus, 1, 2, s_disc, isTouchable: false);
        self.m_scaleText = ui.Letters(self.m_scaleView, "1", UiStyle.k_smallText, Vector2.Zero);
        self.m_scaleCursorIconIndicator = HandUIPageGrabIconIndicator.AddAtThing(self.SceneObject, ui, scales: true);

        SceneObject AddFace(string name)
        {
            SceneObject face = self.World.CreateObject(name, self.SceneObject);
            // Turned by 90 degrees about x, what is laid out in the face's x and y lies flat on
            // the disc, lifted by half the cursor disc's height.
            face.Transform.SetLocalPose(new Vector3(0, self.m_cursorDiskHeight / 2, 0), Rotation.FromEuler(90, 0, 0));
            return face;
        }
    }
}
