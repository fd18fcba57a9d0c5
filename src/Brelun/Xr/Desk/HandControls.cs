using Platform.Xr;

namespace Brelun.Xr;

/// <summary>
/// Moves one hand by the mouse. It floats at the user's side and points at what is under the mouse. A press on a
/// thing carries it there first, so that the thing then moves with the hand and not at the end of a long beam.
/// </summary>
internal sealed partial class HandControls(SimulatedHand hand)
{
    private const float k_carryTime = 0.08f;
    private const float k_glideTime = 0.15f;
    private const float k_longestWait = 0.2f;

    /// <summary>Frames that the hand stays after letting go: a thing leaves with the speed of its hand.</summary>
    private const int k_restingFrames = 3;

    private readonly Dragging m_dragging = new();
    private Mode m_mode;
    private float m_waited;
    private int m_restingFrames;
    private HandButtons m_wanted;
    private HandButtons m_clicked;
    private float m_pull;

    private enum Mode { Aiming, Carrying, Holding }

    internal SimulatedHand Hand { get; } = hand;

    internal BPNode Node => Hand.IsLeft ? BPNode.LeftHand : BPNode.RightHand;

    /// <summary>The mouse moves the hand itself, and not only its ray.</summary>
    internal bool IsReaching
    {
        get;
        set
        {
            field = value;
            m_depth = 0;
            if (m_mode == Mode.Aiming)
                ChangeTo(Mode.Aiming, k_glideTime);
        }
    }

    /// <summary>It keeps its buttons and its place before the user while the other hand is driven.</summary>
    internal bool IsLatched { get; set; }

    /// <param name="wanted">Buttons that are held now.</param>
    /// <param name="pull">Strength of the trigger while select is wanted.</param>
    internal void Update(in HandInput input, HandButtons wanted, float pull)
    {
        NoteButtons(wanted, pull);
        ChooseMode(input);
        Turn(input);
        Place(input);
        if (m_mode == Mode.Carrying && m_glideLeft <= 0 && IsReadyToTake(input))
            BeginHolding(input);
        PressButtons();
        if (!IsReaching)
            input.BodyPart?.PauseCollisions();
    }

    internal void Reset()
    {
        Hand.ReleaseAll();
        m_wanted = m_clicked = HandButtons.None;
        m_wrist = Quaternion.Identity;
        m_stretch = 0;
        IsLatched = false;
        if (m_mode != Mode.Aiming)
            ChangeTo(Mode.Aiming, k_glideTime);
    }

    /// <summary>To a thing, or with it to its place: buttons count once it is there.</summary>
    private bool IsOnItsWay => m_mode == Mode.Carrying || m_mode == Mode.Holding && m_dragging.IsSettling;

    /// <summary>Hands look twice before they turn from one thing to another.</summary>
    private bool IsReadyToTake(in HandInput input)
    {
        m_waited += input.Delta;
        return m_waited > k_longestWait || !m_takenPart.IsAlive() || HasFound(m_takenPart, input.Tracker);
    }

    /// <summary>The hand has noticed that it points there: from now on a press takes that thing.</summary>
    private static bool HasFound(SceneObject part, BeaconTrackerEdit? tracker)
    {
        if (tracker is not { IsLookingForThings: true } || part.Layer is not (Layers.StaticObj or Layers.DynamicObj) || part.GetAbove<Interactible>() is not { } thing)
            return true;
        // Members of a group are found as the group.
        return tracker.GetTargetBeacon().OrNull()?.GetOwner() is { } owner && thing.SceneObject.IsBelow(owner);
    }

    private void ChooseMode(in HandInput input)
    {
        bool holds = m_wanted != HandButtons.None || input.HoldsThing;
        switch (m_mode)
        {
            case Mode.Aiming when m_wanted != HandButtons.None && !IsReaching && !input.HoldsThing && input.Aim.IsOnThing:
                BeginCarrying(input);
                break;
            case Mode.Holding:
                m_restingFrames = holds ? 0 : m_restingFrames + 1;
                if (m_restingFrames > k_restingFrames)
                    ChangeTo(Mode.Aiming, k_glideTime);
                break;
        }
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
