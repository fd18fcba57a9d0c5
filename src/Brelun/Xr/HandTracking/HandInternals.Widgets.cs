using Platform.Xr;

namespace Brelun.Xr;

/// <summary>The menu button at the wrist and the touchpad on the palm.</summary>
internal sealed partial class HandInternals
{
    /// <summary>Cosine of the angle at which the wrist is turned to the eyes.</summary>
    private const float k_facesEyes = 0.5f;

    private const float k_longestRay = 2;

    private readonly SceneObject m_menuButtonParent;
    private readonly UIButton3D m_menuButton;
    private readonly SceneObject m_handTouchpadParent;
    private readonly VirtualHandTouchpad m_handTouchpad;

    /// <summary>
    /// Whether the touchpad is touched, and where: by the index finger of the other hand. A mouse touches it as a
    /// thumb, or from afar by the other hand's ray.
    /// </summary>
    internal bool GetHandTouchpad(HandInternals other, out Vector2 touchPosition)
    {
        touchPosition = SimulatedHand.Thumb ?? Vector2.Zero;
        if (SimulatedHand.Thumb is not null)
            return true;
        if (!other.FindTouch(m_handTouchpad, out Vector3 finger))
            return false;
        bool isTouched = m_handTouchpad.GetHandTouchpad(finger, out touchPosition);
        touchPosition *= 0.75f;
        // The other hand hides this one from the headset.
        if (isTouched)
            m_trackingLossTime = m_module.World.Clock.Time;
        return isTouched;
    }

    private bool FindTouch(VirtualHandTouchpad touchpad, out Vector3 place)
    {
        SimulatedHand hand = SimulatedHand;
        if (hand is not { IsLedByMouse: true, Pointer: { } pointer })
            return Skeleton.GetIndexFingerTip(out place);
        Pose ray = hand.Seen.ToWorld(pointer);
        bool isHit = touchpad.m_cylinderCollider.Raycast(new Ray(ray.Position, ray.Forward), k_longestRay, out RayHit hit);
        place = hit.Point;
        return isHit && hand.Has(HandButtons.Select);
    }

    internal void OnBeforeDestroy()
    {
        m_menuButtonParent.Destroy();
        m_handTouchpadParent.Destroy();
    }

    private (SceneObject Parent, UIButton3D Button) MakeMenuButton()
    {
        SceneObject parent = m_module.World.CreateObject("Hand menu button", UIManager.Instance.SceneObject);
        UIButton3D button = Make<UIButton3D>(m_module.m_menuButtonPrefab, parent, ConfigValues.m_menuButtonOffsetPosition, ConfigValues.m_menuButtonOffsetRotation);
        button.SetButtonText("Menu");
        button.AddOnPointerDownListener(StateOf(BPAction.Menu)!.SetEventClick);
        return (parent, button);
    }

    private (SceneObject Parent, VirtualHandTouchpad Touchpad) MakeTouchpad()
    {
        SceneObject parent = m_module.World.CreateObject("Hand touchpad", UIManager.Instance.SceneObject);
        var touchpad = Make<VirtualHandTouchpad>(m_module.m_virtualHandTouchpadPrefab, parent, ConfigValues.m_chuiOffsetPosition, ConfigValues.m_chuiOffsetRotation);
        touchpad.SetUseSkinHeightEstimation(MathF.Abs(ConfigValues.m_chuiOffsetPosition.X) < 0.05f);
        return (parent, touchpad);
    }

    private static T Make<T>(Template template, SceneObject parent, Vector3 position, Vector3 rotation) where T : Component
    {
        SceneObject made = parent.World.Instantiate(template, parent);
        made.Transform.SetLocalPose(position, Rotation.FromEuler(rotation));
        return made.Get<T>()!;
    }

    private void PlaceWidgets(bool isVisible, Vector3 cursorOrigin, Quaternion cursorRotation)
    {
        m_menuButtonParent.SetActive(isVisible);
        m_handTouchpadParent.SetActive(isVisible);
        m_handTouchpadParent.Transform.SetPose(cursorOrigin, cursorRotation);
        if (DeskControls.BodyPartOf(Rig.GetBodyPart())?.GetHandUI() is { } menu)
            PlaceTouchpadBelow(menu.m_uiPosition.Transform);
        if (!m_handIsTracked || !Skeleton.GetWrist(out Pose wrist))
            return;
        m_menuButtonParent.Transform.SetPose(wrist.Position, wrist.Rotation);
        Vector3 toEyes = (GameCamera.main.Transform.Position - wrist.Position).NormalisedOrZero();
        m_menuButton.SetInteractionEnabled(Vector3.Dot(wrist.Up, toEyes) > k_facesEyes);
    }

    /// <summary>Puts the touchpad where the menu is, which moves to where it is seen well. What is touched is what is seen.</summary>
    private void PlaceTouchpadBelow(Transform menu)
    {
        m_handTouchpad.Transform.SetPose(menu.Position, menu.Rotation);
        m_handTouchpad.Transform.LocalScale = Vector3.Max(menu.LocalScale, Vector3.One);
    }
}
