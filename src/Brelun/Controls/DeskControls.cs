using Platform.Input;
using Platform.Xr;

namespace Brelun.Controls;

/// <summary>
/// Lets a person at mouse and keyboard move the simulated head and hands. Events are taken in their order, and a
/// frame takes no more than one press or release: so the hand points where the mouse was at that press, and no press
/// is over before anyone saw it. A world without it is used by a script or a test.
/// </summary>
public sealed partial class DeskControls : Singleton<DeskControls>
{
    private readonly HeadControls m_head = new();
    private readonly List<string> m_modeWords = [];
    private readonly List<Bounds> m_keptParts = [];
    private readonly Func<DeskState, bool> m_applies;
    private DeskKeys m_allKeys = null!;
    private WaysOut m_open = null!;
    private DeskTable m_keys = null!;
    private DeskInput m_input = null!;
    private SimulatedRig m_rig = null!;
    private DeskCards m_cards = null!;
    private ToyControls m_toy = null!;
    private StuckToy m_stuck = null!;
    private PadControls m_pad = null!;
    private KeyPointer m_keyPointer = null!;
    private CardPointer m_cardPointer = null!;
    private HandControls m_left = null!;
    private HandControls m_right = null!;

    private DrivenHands m_driven = DrivenHands.Right;
    private bool m_reaches;
    private bool m_isThumbPress;

    /// <summary>The press of the mouse, or that of F, closed a menu and does no more. Nor does one of the mouse while somebody drives.</summary>
    private bool m_isClosingPress, m_isClosingKey;

    public DeskControls() => m_applies = Applies;

    /// <summary>A lesson asks for another size, and the mouse that holds the thing has no button left.</summary>
    internal bool TeachesSize { set => m_cards.TakesRests = value; }

    /// <summary>The tool of an editor, set as long as it is open.</summary>
    internal I_DeskTool? Tool { get; set; }

    /// <summary>The mouse points at something that lies before the view and is no part of the room.</summary>
    internal bool IsMouseElsewhere { get => field || m_cardPointer.IsBusy; set; }

    /// <summary>The mouse is the thumb on the menu of the hand.</summary>
    internal static bool IsOnHandMenu => Instance.OrNull()?.m_keys.HandMenu.IsHeld == true;

    /// <summary>Whether the mouse slides over the menu of a hand, perhaps to a button at the rim, and presses nothing yet.</summary>
    internal static bool IsSlidingOverMenuOf(BodyPart hand) =>
        IsOnHandMenu && !hand.GetActionStart(BPAction.TouchpadPress) && !hand.GetActionActive(BPAction.TouchpadPress);

    protected override void OnCreated()
    {
        (m_input, m_rig) = (World.Desk, World.Xr.Rig);
        m_allKeys = World.Service<DeskKeys>();
        m_open = World.Service<WaysOut>();
        m_keys = new DeskTable(m_allKeys, hasGaze: World.Single<BodyPartManager>()?.GetEditHandUIPrefabFor(BPNode.CenterEye) is not null);
        m_cards = new DeskCards(m_input, m_allKeys, m_keys);
        m_toy = new ToyControls(m_allKeys, m_keys.Pad);
        m_stuck = new StuckToy(m_input, m_keys.PutBack);
        m_pad = new PadControls(m_input, m_toy, Drive);
        m_keyPointer = new KeyPointer(World, m_open);
        m_cardPointer = new CardPointer(World);
        m_left = new HandControls(m_rig.Left);
        m_right = new HandControls(m_rig.Right);
        HeadControls.Recentre(m_rig);
        if (World.Data.Preferences.Get(k_isLeftHanded, 0) != 0)
            Drive(DrivenHands.Left);
        World.ReadingInput.Add(ReadInput, order: -10);
    }

    protected override void OnDestroyed()
    {
        World.ReadingInput.Remove(ReadInput);
        m_cards.Remove();
    }

    protected override void OnLateFrame()
    {
        float delta = World.Clock.Delta;
        HandControls hand = MenuHand;
        if (IsCarrying)
            World.Service<RemovedThings>().LeaveToKeys();
        if (m_input.HasGamepad)
            m_cards.ShowPadCorner(m_toy.IsDriven ? null : HandMenuOf(BPNode.CenterEye)?.OnlyDeed, canMove: !HasMenu(BPNode.CenterEye),
                isCarrying: TrackerOf(BPNode.CenterEye)?.KeepsThing == true, CanBringBack);
        else
            m_cards.ShowCorner(DescribeMode(), HasOddHands, m_keys.ThingMenu.IsOn ? HandMenuOf(hand.Node)?.OnlyDeed : null, CanBringBack);
        hand = m_left.IsLatched ? m_left : m_right.IsLatched ? m_right : hand;
        HeldThing? held = hand.IsLatched ? HeldThing.Find(TrackerOf(hand.Node), m_keptParts) : hand.Held;
        // What comes out of a menu is kept by the hand, but also by the button as long as that is held.
        bool isKept = hand.KeepsThing && TrackerOf(hand.Node)?.KeepsThing == true;
        m_cards.ShowHint(held, hand.LandingBox, hand.IsLatched ? KeptBy.Key : isKept ? KeptBy.Click : KeptBy.Button, delta);
        m_cards.ShowToy(m_toy.IsDriven ? m_toy.Keys : Tool is null ? null : m_cards.DrawingKeys, delta);
    }

    private void ReadInput()
    {
        float delta = World.Clock.Delta;
        Pose headBefore = m_rig.Head;
        TakeEvents();
        m_toy.Follow();
        m_stuck.Follow(m_toy.Keys, delta);
        if (BodyPartOf(BPNode.CenterEye)?.GetHandUI() is { } menu)
            menu.IsHidden = m_input.HasGamepad;
        m_pad.Follow(m_driven, mayBringBack: CanBringBack && HandMenuOf(BPNode.CenterEye)?.OnlyDeed is null);
        m_allKeys.Read(m_input, m_applies);
        UseKeys();
        if (!m_keys.HandMenu.IsHeld)
            m_keyPointer.Update(m_keys.Choose, MenuHand.Held?.SceneObject, delta);
        // What the button holds already stays in the hand while its menu is used.
        if (m_input.PressedKey == Key.MouseLeft)
            m_isThumbPress = m_keys.HandMenu.IsHeld;
        m_input.IsPointerHeld = m_allKeys.HoldsPointer;

        m_head.Update(m_rig, m_look.Turn, m_keys, FindSteps(), delta);
        PadKeys.Update(m_rig.Gamepad, m_input.Gamepad, m_allKeys);
        m_pad.TakeSpentFrom(m_rig.Gamepad);
        PressForGaze();
        UpdateHand(m_left, headBefore, delta);
        UpdateHand(m_right, headBefore, delta);
    }

    /// <summary>How the sticks of a game controller move the user, for who looks to point. Others don't walk by them.</summary>
    private (Vector2 Walk, Vector2 Look) FindSteps() => m_toy.HasKeys || m_driven != DrivenHands.None
        ? default
        : m_pad.FindSteps(isForThing: Tool is not null || TrackerOf(BPNode.CenterEye)?.IsInteractingWithBeacon() == true);

    private bool Applies(DeskState state) => state switch
    {
        DeskState.Typing => World.Text.Receiver is not null && !PassesField(m_input.PressedLetter),
        DeskState.Answering => m_open.IsAsking,
        DeskState.Driving => m_toy.HasKeys,
        DeskState.Dragging => IsDragging,
        DeskState.Holding => IsCarrying,
        _ => true,
    };

    /// <summary>The mouse's button holds a thing. Whether a new press does so is known a frame later.</summary>
    private bool IsDragging => m_input.IsHeld(Key.MouseLeft) && m_input.PressedKey != Key.MouseLeft && !m_isThumbPress && IsCarrying;

    private bool IsCarrying => IsHolding(m_left) || IsHolding(m_right);

    /// <summary>Whether a hand carries something. The menu of a thing has it in its hand, too, which doesn't count.</summary>
    private bool IsHolding(HandControls hand) => IsDriven(hand) && BodyPartOf(hand) is { IsHoldingThing: true } && !HasMenu(hand.Node);
}
