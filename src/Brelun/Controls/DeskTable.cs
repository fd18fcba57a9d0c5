/*
 * Binds keys to uses, each tied to the DeskState in which it counts, and gathers them in groups
 * that the constructor adds to DeskKeys. That reads them state by state in the order of the enum,
 * and keys of an earlier state that applies are taken from later ones, so one key can stand in
 * several uses here. DeskControls then asks the uses whether they went down or are held. A use
 * that is in no group is not read.
 */
using Platform.Input;
using static Brelun.Controls.DeskState;

namespace Brelun.Controls;

/// <summary>What the keys do for everybody, as the cards show it. Uses without words are for the curious.</summary>
internal sealed class DeskTable
{
    internal readonly KeyUse Look = new(Walking, "Hold: look around", Key.MouseRight) { HoldsPointer = true };
    internal readonly KeyUse Turn = new(Walking, "Look left, right", Key.Q, Key.E);
    internal readonly KeyUse Walk = new(Walking, "Walk, with Shift faster", Key.W, Key.A, Key.S, Key.D);
    internal readonly KeyUse Run = new(Walking, "", Key.LeftShift);
    internal readonly KeyUse Rise = new(Walking, "Head up, down", Key.Space, Key.C);
    internal readonly KeyUse Restart = new(Always, "Back to the start", Key.F5);

    /// <summary>
    /// R also turns the wrist, but Driving is read before Walking, so the toy has it while keys
    /// drive.
    /// </summary>
    internal readonly KeyUse PutBack = new(Driving, "Back on the table", Key.R);

    /// <summary>
    /// During a carry this takes the wheel from MoveHand and the arrows from Choose. A key held for
    /// half a second pushes like 4 notches, at 8 a second.
    /// </summary>
    internal readonly KeyUse MoveThing = new(Holding, "Nearer, farther", Key.Down, Key.Up, Key.Wheel);
    internal readonly KeyUse SizeThing = new(Holding, "Smaller, larger", Key.LeftBracket, Key.RightBracket);
    internal readonly KeyUse TurnThing = new(Holding, "Turn", Key.Left, Key.Right);
    internal readonly KeyUse MoveHand = new(Walking, "", Key.Wheel);
    /// <summary>
    /// F has to stay the first key, as FollowLook sends Keys[0] for a click of the look button.
    /// </summary>
    internal readonly KeyUse ThingMenu = new(Walking, "Menu of the thing", Key.F) { AlsoBy = Key.MouseRight };

    /// <summary>
    /// A use with Ctrl doesn't mark its key as taken, so Z alone stays free for later uses.
    /// </summary>
    internal readonly KeyUse BringBack = new(Walking, "Bring back what you removed", Key.Z) { WithCtrl = true, HasButton = true };

    internal readonly KeyUse Choose = new(Walking, "Next button or thing", Key.Up, Key.Left, Key.Down, Key.Right);
    internal readonly KeyUse Press = new(Walking, "Press it", Key.Enter);

    internal readonly KeyUse MainMenu = new(Walking, "Main menu", Key.Tab);
    /// <summary>Keeps the menu on the hand closed during a drag: the mouse has no button left for it.</summary>
    internal readonly KeyUse NoHandMenu = new(DeskState.Dragging, "", Key.LeftAlt);

    internal readonly KeyUse HandMenu = new(Walking, "Hold: menu on the hand", Key.LeftAlt) { HoldsPointer = true };
    /// <summary>
    /// Always is read before typing or driving takes the whole keyboard, so Escape can still end
    /// either.
    /// </summary>
    internal readonly KeyUse Stop = new(Always, "Stop, let go", Key.Escape);
    internal readonly KeyUse Cancel = new(Walking, "Cancel", Key.X);
    internal readonly KeyUse FullScreen = new(Always, "Full screen", Key.F11);
    internal readonly KeyUse Gamepad = new(Always, "Keys act as a game controller", Key.F2);
    internal readonly KeyUse EndFilm = new(Always, "", Key.F9);
    internal readonly KeyUse Help = new(Always, "", Key.F1);
    internal readonly KeyUse HandTracking = new(Always, "Bare hands or controllers", Key.F3);

    internal readonly KeyUse ChooseHand = new(Walking, "Left, right, both", Key.D1, Key.D2, Key.D3);
    internal readonly KeyUse Reach = new(Walking, "Reach instead of point", Key.V);
    internal readonly KeyUse TurnWrist = new(Walking, "Hold: turn the wrist", Key.R) { HoldsPointer = true };
    /// <summary>
    /// Ctrl is also HalfPull, so grabbing has to work while it is held.
    /// </summary>
    internal readonly KeyUse Grab = new(Walking, "Grab", Key.G, Key.MouseMiddle) { AllowsCtrl = true };
    internal readonly KeyUse Keep = new(Walking, "Keep holding", Key.L);
    internal readonly KeyUse LowerHands = new(Walking, "Point by looking, without hands", Key.D0);
    internal readonly KeyUse HalfPull = new(Walking, "", Key.LeftControl);
    internal readonly KeyUse Answer = new(Answering, "", Key.Enter, Key.PadEnter);

    /// <summary>The keys for what is driven and has none of its own.</summary>
    internal readonly KeyGroup Pad = PadKeys.MakeGroup();

    /// <summary>The groups of keys as they stand on the card of all keys, row by row.</summary>
    internal IReadOnlyList<KeyGroup> Groups { get; }

    /// <param name="hasGaze">One can point by looking.</param>
    internal DeskTable(DeskKeys keys, bool hasGaze)
    {
        // Without gaze, LowerHands joins no group, so 0 never lowers the hands.
        KeyUse[] byGaze = hasGaze ? [LowerHands] : [];
        Groups =
        [
            new KeyGroup("Look and walk", new(Always, "Point", Key.Mouse), Look, Turn, Walk, Run, Rise, Restart),
            new KeyGroup("Take things", new(Always, "Hold: take. Let go: put down", Key.MouseLeft), new(Always, "Click in Create: take, put down", Key.MouseLeft),
                MoveThing, SizeThing, TurnThing, ThingMenu, BringBack, MoveHand),
            new KeyGroup("Menus and window", MainMenu, Choose, Press, HandMenu, NoHandMenu, Stop, Answer, Cancel, FullScreen, Gamepad, EndFilm, Help, HandTracking),
            new KeyGroup("Hands, if you like", [ChooseHand, Reach, TurnWrist, Grab, Keep, .. byGaze, HalfPull]),
        ];
        foreach (KeyGroup group in Groups)
            keys.Add(group);
        // Kept out of Groups, so it is read but is no row of the card.
        keys.Add(new KeyGroup("Toys", PutBack));
    }
}
