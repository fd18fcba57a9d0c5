using Platform.Xr;

namespace Brelun.Controls;

/// <summary>
/// Moves one hand by the mouse. It floats at the user's side and points at what is under the mouse, also while it holds
/// something: so it never stands before what the user looks at.
/// </summary>
internal sealed partial class HandControls(SimulatedHand hand)
{
    private const float k_longestWait = 0.2f;

    private readonly Dragging m_dragging = new();
    private bool m_isTaking;
    private float m_waited;
    private HandButtons m_wanted;
    private HandButtons m_clicked;
    private float m_pull;
    private Vector2 m_releasedAt;

    internal SimulatedHand Hand { get; } = hand;

    internal BPNode Node => Hand.IsLeft ? BPNode.LeftHand : BPNode.RightHand;

    /// <summary>The mouse moves the hand itself, and not only its ray.</summary>
    internal bool IsReaching
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            m_depth = 0;
            Glide();
        }
    }

    /// <summary>The hand keeps its buttons and its place before the user while the other hand is driven. What it holds is put down there.</summary>
    internal bool IsLatched { get; set; }

    internal HeldThing? Held => m_dragging.Held;

    internal Bounds? LandingBox => m_dragging.LandingBox;

    /// <summary>The hand has something though no button is held.</summary>
    internal bool KeepsThing => Held is not null && m_wanted == HandButtons.None && !m_isTaking && !IsLettingGo;

    /// <summary>
    /// Where in the window the press ended, while the hand has yet to do what the button was pressed for: that ends
    /// where it was let go, however far the mouse has gone on.
    /// </summary>
    internal Vector2? EndsAt => m_wanted == HandButtons.None && (m_clicked != HandButtons.None || IsLettingGo) ? m_releasedAt : null;

    /// <summary>Ends as a click does what the hand has of the room. False if it has nothing that stands there.</summary>
    /// <param name="place">In the window.</param>
    internal bool PutDown(Vector2 place)
    {
        if (Held is not { IsNew: false, IsSolid: true })
            return false;
        (m_releasedAt, m_clicked, m_wanted) = (place, m_clicked | (KeepsThing ? HandButtons.Select : HandButtons.None), HandButtons.None);
        return true;
    }

    /// <summary>Whether the hand has yet to let go of something before it can press another thing.</summary>
    internal bool MustLetGoBefore(SceneObject? pressed) =>
        IsLettingGo && !m_isTaking && !(Held is { } held && pressed.OrNull()?.IsBelow(held.SceneObject) == true);

    /// <param name="wanted">Buttons that are held now.</param>
    /// <param name="pull">Strength of the trigger while select is wanted.</param>
    internal void Update(in HandInput input, HandButtons wanted, float pull)
    {
        if (!m_isTaking && !input.HoldsThing && DeskControls.Instance.Tool?.FindStroke(input, (wanted & HandButtons.Select) != 0) is { } stroke)
        {
            NoteButtons(wanted, stroke.Pull);
            Work(input, stroke);
            return;
        }
        if (!IsReaching && m_wanted == HandButtons.None && wanted != HandButtons.None && !input.HoldsThing && input.Aim.IsOnThing)
            BeginTaking(input);
        if (m_wanted != HandButtons.None && wanted == HandButtons.None)
            m_releasedAt = input.PointedAt;
        NoteButtons(wanted, pull);
        Turn(input);
        Place(input);
        if (m_isTaking && IsReadyToTake(input))
            m_isTaking = false;
        PressButtons();
        if (!IsReaching)
            input.BodyPart.OrNull()?.PauseCollisions();
    }

    /// <summary>Works with the tool of an editor. The hand stays at its side, out of the line of sight.</summary>
    private void Work(in HandInput input, in DeskStroke stroke)
    {
        Hand.Pose = PlaceToAim(input with { Aim = input.Aim with { Target = stroke.Target } });
        Hand.Pointer = Hand.Seen.ToLocal(stroke.Pointer);
        PressButtons();
        input.BodyPart.OrNull()?.PauseCollisions();
    }

    internal void Reset()
    {
        Hand.ReleaseAll();
        m_wanted = m_clicked = HandButtons.None;
        m_wrist = Quaternion.Identity;
        m_stretch = 0;
        m_isTaking = false;
        IsLatched = false;
        Glide();
    }

    /// <summary>The hand is on its way to a thing, or with it to its place: buttons count once it is there.</summary>
    private bool IsOnItsWay => m_isTaking || m_dragging.IsSettling;

    /// <summary>A press or its end has yet to reach the hand. One click keeps a thing in it, the next one ends that.</summary>
    private bool IsLettingGo => (Hand.Buttons & (HandButtons.Select | HandButtons.Grab)) != HandButtons.None
        ? m_wanted == HandButtons.None
        : (m_wanted | m_clicked) != HandButtons.None;

    /// <summary>Whether the hand can take what it points at: hands look twice before they turn from one thing to another.</summary>
    private bool IsReadyToTake(in HandInput input)
    {
        m_waited += input.Delta;
        return m_waited > k_longestWait || m_beyond == 0 && (!m_takenPart.IsAlive() || HasFound(m_takenPart, input.Tracker));
    }

    /// <summary>Whether the hand has noticed that it points at a thing: from now on a press takes that.</summary>
    internal static bool HasFound(SceneObject part, BeaconTrackerEdit? tracker)
    {
        if (tracker is not { IsLookingForThings: true } || part.Layer is not (Layers.StaticObj or Layers.DynamicObj) || part.GetAbove<Interactible>() is not { } thing)
            return true;
        // It never will be: the press tells why.
        if (BeaconTrackerEdit.DeedOfAnother(thing) is not null)
            return true;
        // Members of a group are found as the group.
        return tracker.GetTargetBeacon().OrNull()?.GetOwner() is { } owner && thing.SceneObject.IsBelow(owner);
    }

    private void NoteButtons(HandButtons wanted, float pull)
    {
        // What is pressed and let go on the way to a thing still counts as one click there.
        if (IsOnItsWay)
            m_clicked |= m_wanted & ~wanted;
        m_wanted = wanted;
        if (pull > 0)
            m_pull = pull;
    }

    private void PressButtons()
    {
        if (IsOnItsWay)
            return;
        HandButtons held = m_wanted | m_clicked;
        m_clicked = HandButtons.None;
        Hand.PullTrigger((held & HandButtons.Select) != 0 ? m_pull : 0);
        Hand.Set(HandButtons.Grab, (held & HandButtons.Grab) != 0);
    }
}
