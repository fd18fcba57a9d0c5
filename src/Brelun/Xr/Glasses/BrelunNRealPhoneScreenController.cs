/*
 * Turns the mouse into a finger on a drawn phone. Each frame OnFrame finds where the mouse ray
 * meets the window's plane and which button's area lies there, and reports the start, course and
 * end of a touch to OnBtnStateChanged. That writes to the rig's Phone, which GlassesController
 * reads for the right hand. The buttons' own click handlers are therefore empty.
 */
using Platform.Input;
using Platform.Xr;

namespace Brelun.Xr;

/// <summary>
/// The phone's screen, shown in a corner of the window: three buttons and a touchpad. The mouse is the finger on it; the
/// glasses take what it does for the phone's own buttons.
/// </summary>
public sealed class BrelunNRealPhoneScreenController : UIWindow3D
{
    private const float k_width = 0.11f;

    [Authored] private UIButton3D m_realTrigger = null!, m_realApp = null!, m_realHome = null!, m_realTouchpad = null!;

    private (UIButton3D Button, UIRect Place)[] m_areas = [];
    /// <summary>
    /// The button on which the present touch began; it stays until the mouse button is let go or
    /// the finger slides off.
    /// </summary>
    private UIButton3D? m_touched;
    private bool m_wasDown;

    public static readonly Template Template = Ui.Window<BrelunNRealPhoneScreenController>("Phone", theme: 1, (phone, ui) =>
    {
        ui.Frame(k_width);
        phone.m_realTouchpad = ui.Tile("Slide or tap", Icons.Move, () => { });
        phone.m_realTrigger = ui.Button("Trigger", () => { });
        ui.Row(() =>
        {
            phone.m_realApp = ui.IconButton(Icons.Options, "App", () => { }, isWide: true);
            phone.m_realHome = ui.IconButton(Icons.Home, "Home", () => { }, isWide: true);
        });
    });

    private SimulatedPhone Phone => World.Xr.Rig.Phone;

    protected override void OnCreated()
    {
        base.OnCreated();
        // The touchpad must stay first, as CalculateTouchPos takes entry 0. Places are measured
        // once, in the window's own frame, so moving the window does no harm but a later change of
        // layout would not be noticed.
        m_areas = Array.ConvertAll([m_realTouchpad, m_realTrigger, m_realApp, m_realHome], button => (button, PlaceOf(button)));
    }

    protected override void OnFrame()
    {
        bool isDown = World.Desk.IsHeld(Key.MouseLeft), wentDown = isDown && !m_wasDown;
        m_wasDown = isDown;
        Vector2 finger = FindFinger();
        // Without a match Find returns the default tuple, whose Button is null.
        UIButton3D? below = Array.Find(m_areas, area => area.Place.Contains(finger)).Button;
        if (wentDown && below is not null)
            OnBtnStateChanged("Enter", m_touched = below, finger);
        else if (m_touched.IsAlive() && isDown && below == m_touched)
            OnBtnStateChanged("Hover", m_touched, finger);
        else if (m_touched.IsAlive())
        {
            // Reached on release and on sliding off. Sliding back with the mouse button still down
            // starts nothing, since a touch needs a fresh press.
            OnBtnStateChanged("Exit", m_touched, finger);
            m_touched = null;
        }
        // The phone claims the mouse while it hovers over an area or a touch lasts. A drag that
        // began elsewhere and merely crosses an area is not claimed.
        if (DeskControls.Instance.OrNull() is { } controls)
            controls.IsMouseElsewhere = below is not null && !isDown || m_touched.IsAlive();
    }

    /// <param name="key">"Enter", "Hover" or "Exit".</param>
    /// <param name="finger">On the screen.</param>
    public void OnBtnStateChanged(string key, UIButton3D go, Vector2 finger)
    {
        // The touchpad gets None, so it leaves the buttons alone and changes only Phone.Touch.
        PhoneButtons flag = go == m_realApp ? PhoneButtons.App : go == m_realTrigger ? PhoneButtons.Trigger : go == m_realHome ? PhoneButtons.Home : PhoneButtons.None;
        if (key == "Enter")
            Phone.Buttons |= flag;
        else if (key == "Exit")
            Phone.Buttons &= ~flag;
        if (go == m_realTouchpad)
            Phone.Touch = key == "Exit" ? null : CalculateTouchPos(finger);
    }

    /// <summary>Where the finger is on the touchpad, from -1 to 1, right and up.</summary>
    private Vector2 CalculateTouchPos(Vector2 finger)
    {
        UIRect pad = m_areas[0].Place;
        // On a pad 0.1 wide, a finger 0.025 right of the centre gives 0.025 * 2 / 0.1 = 0.5.
        return Vector2.Clamp((finger - pad.Center) * 2 / pad.Size, -Vector2.One, Vector2.One);
    }

    /// <summary>Where the mouse is on the screen's plane.</summary>
    private Vector2 FindFinger()
    {
        Ray ray = Aim.Find(World, World.Desk.Position).Ray;
        Vector3 start = Transform.ToLocalPoint(ray.Origin), way = Transform.ToLocalVector(ray.Direction);
        // Goes along the ray to Z = 0: from Z = -0.5 with a way of 1 in Z, that is half the way
        // vector forward.
        Vector3 point = start - way * (start.Z / way.Z);
        return new Vector2(point.X, point.Y);
    }

    private UIRect PlaceOf(UIButton3D button)
    {
        BoxCollider box = button.SceneObject.GetBelow<BoxCollider>(inactiveToo: true)!;
        Vector3 middle = Transform.ToLocalPoint(box.Transform.ToWorldPoint(box.Center));
        return new UIRect(new Vector2(middle.X, middle.Y), new Vector2(box.Size.X, box.Size.Y));
    }

    private readonly record struct UIRect(Vector2 Center, Vector2 Size)
    {
        internal bool Contains(Vector2 point) => MathF.Abs(point.X - Center.X) * 2 < Size.X && MathF.Abs(point.Y - Center.Y) * 2 < Size.Y;
    }
}
