namespace Brelun.UI;

/// <summary>
/// On devices with a narrow view: windows open where this object is instead of below the horizon. From the start of the room
/// the menu hides no toy there: it stands left of them in a wide picture, else above them.
/// </summary>
public sealed class FixedWindowPlace : Component
{
    private static readonly Vector3 s_besideTheView = new(-0.195f, 0.1f, 0.53f);

    /// <summary>Distance of a menu that isn't turned: so far away, a hand that is held out from lower down still points at its front.</summary>
    private const float k_beyondHand = 0.57f;

    /// <summary>Half the size of the menu.</summary>
    private static readonly Vector2 s_half = new(0.16f, 0.12f);

    /// <summary>How much wider some pages of the menu are, all of it in its largest size, and with the window that opens beside it.</summary>
    private const float k_wider = 0.05f, k_widest = 0.38f, k_roomForTwo = 0.64f;

    /// <summary>Towards the eyes: half of what would face them, so that rows of letters hardly slant.</summary>
    private static readonly Quaternion s_turn = Rotation.FromEuler(0, -9, 0);

    /// <summary>Narrower pictures are so high that rows would slant: there the menu stands squarely.</summary>
    private const float k_leastTurned = 1.5f;

    /// <summary>By which the turned menu's left edge is nearer than its middle, and its right one farther.</summary>
    private static float Slant => GameUtils.Eye.Aspect < k_leastTurned ? 0 : 0.025f;

    /// <summary>Where things are in the first view, a metre ahead: the left toy and its top, the tall one beside it and the top of all.</summary>
    private const float k_toysFrom = -0.29f, k_firstToyUpTo = -0.056f, k_tallToyFrom = 0.03f, k_toysUpTo = 0.04f;

    /// <summary>Up to where heads reach in the first view, of whoever stands on the other side of the table.</summary>
    private const float k_headsUpTo = 0.46f;

    /// <summary>How far the first view looks down, in degrees; less in upright pictures.</summary>
    private const float k_lookingDown = 20;

    /// <summary>How much smaller the menu may be so that it hides no face.</summary>
    private const float k_smallerForHeads = 1.15f;

    private (float Aspect, int Height, bool IsNear, Quaternion View) m_picture;

    /// <summary>Whether the mouse leads the hand, which then stays before a nearer window; one that is held out would be behind it.</summary>
    private bool m_isLedByMouse;

    private static Vector2 View => WindowsInView.HalfPicture;

    protected override void OnCreated() => UIManager.Instance.OrNull()?.UseFixedUIPlacement(Transform);

    /// <summary>
    /// Finds the place anew when the picture or the view has changed: nearer to the eyes in a low picture, as far as
    /// there is room.
    /// </summary>
    protected override void OnFrame()
    {
        Camera eye = GameUtils.Eye;
        m_isLedByMouse |= World.Xr.Rig.IsLedByMouse;
        Quaternion view = World.Xr.Rig.Place.Rotation;
        if (m_picture == (eye.Aspect, eye.Height, m_isLedByMouse, view))
            return;
        m_picture = (eye.Aspect, eye.Height, m_isLedByMouse, view);
        float beyondHand = Slant > 0 ? s_besideTheView.Z : k_beyondHand;
        float reading = m_isLedByMouse ? GameUtils.FindReadingDistance(beyondHand, UiStyle.k_smallText) : beyondHand;
        float distance = MathF.Min(MathF.Max(reading, k_roomForTwo / (2 * View.X)), beyondHand);
        Transform.SetLocalPose(FindPlaceLeftOfToys(distance) ?? FindPlaceAboveToys(distance, reading, view.ToEuler().X),
            Slant > 0 ? s_turn : Quaternion.Identity);
    }

    /// <summary>The place for the menu left of all toys. Null where the picture isn't wide enough.</summary>
    private static Vector3? FindPlaceLeftOfToys(float distance)
    {
        float x = k_toysFrom * (distance + Slant) - s_half.X - k_wider;
        return x - s_half.X > -View.X * (distance - Slant) ? new Vector3(x, FindHeight(distance), distance) : null;
    }

    /// <summary>
    /// A place for the menu above the left toy, farther away if need be: smaller letters are better than hidden toys. In
    /// an upright picture it is above all toys.
    /// </summary>
    private static Vector3 FindPlaceAboveToys(float distance, float reading, float lookingDown)
    {
        float beside = MathF.Max(distance, MathF.Max(FitHeight(Seen(k_firstToyUpTo)), FitWidth(2 * s_half.X, k_tallToyFrom)));
        float from = Seen(k_toysUpTo), above = MathF.Max(reading, MathF.Max(FitHeight(from), FitWidth(k_widest, View.X)));
        // Its wider pages reach over the tall toy, too.
        if (above > beside)
            return new Vector3(FindSide(beside), FindHighest(beside), beside);
        float aboveHeads = Seen(k_headsUpTo) < View.Y ? FitHeight(Seen(k_headsUpTo)) : float.MaxValue;
        if (aboveHeads < above * k_smallerForHeads)
            (from, above) = (Seen(k_headsUpTo), MathF.Max(above, aboveHeads));
        return new Vector3(FindSide(above), s_half.Y + from * (above + Slant), above);

        float Seen(float height) => MathF.Tan(MathF.Atan(height) + (lookingDown - k_lookingDown) * Scalar.k_degToRad);
    }

    /// <summary>The distance at which the menu fits between a height in the picture and the picture's upper edge.</summary>
    private static float FitHeight(float from) => (2 * s_half.Y + Slant * (View.Y + from)) / (View.Y - from);

    /// <summary>The distance at which a menu of some width fits between the picture's left edge and a place in it.</summary>
    private static float FitWidth(float width, float to) => (width + Slant * (View.X - to)) / (View.X + to);

    private static float FindSide(float distance) => MathF.Max(s_besideTheView.X, s_half.X - View.X * (distance - Slant));

    private static float FindHeight(float distance) => MathF.Min(s_besideTheView.Y, FindHighest(distance));

    private static float FindHighest(float distance) => View.Y * (distance - Slant) - s_half.Y;

    /// <summary>Adds the place of the menu below an eye: at its upper left, so that the middle of the view stays free.</summary>
    public static void AddTo(BuildScope eye) =>
        eye.Child("Window place", s_besideTheView, s_turn).Add<FixedWindowPlace>();
}
