namespace Brelun.Manipulation;

/// <summary>Holds the hand menu of a body part at its place on the hand.</summary>
public sealed class PlayerAvatarHandUI : UIProjectionSource
{
    /// <summary>A menu farther from the eyes than this is enlarged to look no smaller: its letters stay readable.</summary>
    private const float k_readable = 0.45f;

    /// <summary>A menu farther from the eyes than this is enlarged while the thumb is on it, so that small petals are easily hit.</summary>
    private const float k_readableInUse = 0.3f;

    /// <summary>How many times a second the menu could go from one size to the other.</summary>
    private const float k_changes = 8;

    private const float k_radius = 0.02f;

    /// <summary>Half the width of the title below the menu, which is wider than the menu.</summary>
    private const float k_halfTitle = 0.028f;

    /// <summary>Width and height of the menu with its title.</summary>
    private static readonly Vector2 s_room = new(2 * k_halfTitle, 0.085f);

    /// <summary>Metres a second at which the menu moves aside.</summary>
    private const float k_asideSpeed = 0.8f;

    /// <summary>By what part a hidden menu is smaller: nothing of it is seen.</summary>
    private const float k_hidden = 0.999f;

    /// <summary>Metres from the wrist towards the eyes at which the menu of a full hand hangs.</summary>
    private const float k_beforeWrist = 0.05f;

    /// <summary>The wrist, in the frame of the hand. A hand that holds something wears its menu there: nothing else is hidden.</summary>
    private static readonly Vector3 s_toWrist = new(0, -0.05f, -0.12f);

    /// <summary>Where the menu sits.</summary>
    [Authored] public SceneObject m_uiPosition = null!;

    private BodyPart? m_ownerBodyPart;
    private float m_partInUse, m_wayToWrist, m_hiddenPart, m_wayAside;

    /// <summary>The menu is hidden: nobody needs it now, and it would be in the way.</summary>
    public bool IsHidden { get; set; }

    /// <summary>The menu is kept in the picture, though the hand itself may be below it.</summary>
    public bool StaysInView { get; set; }

    /// <summary>What the hand points at. The menu never stands between it and the eyes.</summary>
    internal Bounds? Pointed { get; set; }

    internal static PlayerAvatarHandUI AddTo(BuildScope bodyPart)
    {
        SceneObject sceneObject = bodyPart.Child("Hand menu");
        return sceneObject.Add<PlayerAvatarHandUI>(source =>
        {
            source.m_myProjector = HologramProjector.AddTo(bodyPart, sceneObject);
            source.m_uiPosition = bodyPart.Child("Place", parent: sceneObject);
        });
    }

    public void SetOwner(BodyPart owner)
    {
        if (m_ownerBodyPart.IsAlive() && m_ownerBodyPart != owner)
            Log.Warning("New owner bodypart?, what's going on");
        m_ownerBodyPart = owner;
    }

    /// <summary>The round menu being shown.</summary>
    public HandUIWindow? GetCHUI() => GetCurrentUI()?.Get<HandUIWindow>();

    public override void ShowUI(SceneObject? theUI)
    {
        if (theUI.IsAlive())
            TakeInHand(theUI);
        base.ShowUI(theUI);
    }

    public override void ReleaseUI()
    {
        GetCurrentUI()?.SetParent(null);
        base.ReleaseUI();
    }

    protected override void OnFrame()
    {
        // While the menu has no page there is nothing to project.
        I_UIPage? page = GetCHUI()?.GetCurrentActivePage();
        SetVisualsEnabled(page is not null);
        if (page is null)
            m_hiddenPart = k_hidden;
        if (page is not null && GameCamera.Instance.IsAlive())
            TurnTo(GameCamera.main.Transform, isAtWrist: page is HandUIPageGrabbing or HandUIPageGrabbingTouchpad);
    }

    private void TurnTo(Transform eye, bool isAtWrist)
    {
        Transform place = m_uiPosition.Transform;
        Vector3 toEye = eye.Position - Transform.Position;
        place.Rotation = Rotation.LookRotation(eye.Up.ProjectOnPlane(toEye), toEye);
        float step = k_changes * World.Clock.Delta;
        m_partInUse = Scalar.MoveTowards(m_partInUse, m_ownerBodyPart.OrNull() is { HasThumbOnTouchpad: true } ? 1 : 0, step);
        m_wayToWrist = Scalar.MoveTowards(m_wayToWrist, isAtWrist ? 1 : 0, step);
        m_hiddenPart = Scalar.MoveTowards(m_hiddenPart, IsHidden || GameCamera.IsAway ? k_hidden : 0, step);
        float size = (1 - m_hiddenPart) * MathF.Max(toEye.Length() / Scalar.Lerp(k_readable, k_readableInUse, m_partInUse), 1);
        place.LocalScale = new Vector3(size);
        // It grows upwards: below it is its title.
        Vector3 onHand = Transform.Position + eye.Up * ((size - 1) * k_radius);
        Vector3 atWrist = Transform.ToWorldPoint(s_toWrist) + toEye.NormalisedOrZero() * k_beforeWrist;
        place.Position = Vector3.Lerp(onHand, atWrist, m_wayToWrist);
        m_wayAside = Scalar.MoveTowards(m_wayAside, FindWayAside(eye, place.Position, size), k_asideSpeed * World.Clock.Delta);
        place.Position += eye.Right * m_wayAside;
        if (StaysInView)
            place.Position = GameUtils.KeepInView(place.Position, s_room * size);
    }

    /// <summary>How far the menu moves sideways to hide nothing that is pointed at: right of it, or left of it where the view ends.</summary>
    private float FindWayAside(Transform eye, Vector3 place, float size)
    {
        Vector3 seen = eye.ToLocalPoint(place);
        if (Pointed is not { } thing || seen.Z <= 0)
            return 0;
        float half = k_halfTitle * size;
        (Vector2 least, Vector2 most) = GameUtils.FindAreaInView(thing, seen.Z);
        if (seen.X < least.X - half || seen.X > most.X + half || seen.Y < least.Y - half || seen.Y > most.Y + half)
            return 0;
        return GameUtils.FindPlaceInView(thing, new Rect(-half, -half, 2 * half, 2 * half), seen.Z, gap: 0).X - seen.X;
    }

    private void TakeInHand(SceneObject theUI)
    {
        if (theUI.Get<HandUIWindow>() is not { } window)
        {
            Log.Error("can't show a hand UI that doesn't have a HandUIWindow component");
            return;
        }
        theUI.SetParent(m_uiPosition, keepWorldPose: false);
        theUI.Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        theUI.Transform.LocalScale = Vector3.One;
        if (m_ownerBodyPart.IsAlive())
            window.SetControllingBodyPart(m_ownerBodyPart.m_bodyPartNode);
    }
}
