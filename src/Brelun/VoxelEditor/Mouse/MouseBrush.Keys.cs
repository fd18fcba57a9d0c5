/*
 * Binds the drawing keys to the brush for as long as a model is edited. Begin resets the brush and
 * registers the keys as one group, and End takes them away again. That group doubles as the sign
 * of being in use, so LookClosely and End do nothing while it is null. UseKeys acts on single
 * presses and on circling, while the stroke code reads the wheel, Shift, Ctrl and the grab key
 * itself.
 */
using Platform.Input;
using static Brelun.Controls.DeskState;

namespace Brelun.VoxelEditor;

/// <summary>The keys of a person who draws.</summary>
internal sealed partial class MouseBrush
{
    /// <summary>Cells that the wheel lifts the brush at most.</summary>
    private const int k_highestLift = 30;

    private readonly KeyUse m_draw = new(Always, "Hold: draw", Key.MouseLeft);
    /// <summary>
    /// Lifts the brush before a press and changes the height of a box during a stroke. While
    /// m_circle is held, PlaceBrush counts no notches, and Circle uses them for the distance to the
    /// model.
    /// </summary>
    private readonly KeyUse m_move = new(Drawing, "Brush or box higher", Key.Wheel);
    private readonly KeyUse m_raise = new(Drawing, "Hold: pull a box up", Key.LeftShift);
    private readonly KeyUse m_size = new(Drawing, "Smaller, larger brush", Key.LeftBracket, Key.RightBracket);
    private readonly KeyUse m_undo = new(Drawing, "Undo", Key.Z) { WithCtrl = true };
    private readonly KeyUse m_redo = new(Drawing, "Redo", Key.Y) { WithCtrl = true };
    private readonly KeyUse m_redoToo = new(Drawing, "", Key.Z) { WithCtrl = true, WithShift = true };
    private readonly KeyUse m_light = new(Drawing, "Hold: paint lightly", Key.LeftControl);
    private readonly KeyUse m_turn = new(Drawing, "Turn your own brush", Key.R);
    private readonly KeyUse m_grab = new(Drawing, "Take the model", Key.G, Key.MouseMiddle);
    private readonly KeyUse m_circle = new(Drawing, "Hold: circle it", Key.MouseRight) { HoldsPointer = true };

    /// <summary>What a game controller does here by itself.</summary>
    private readonly KeyUse[] m_onPad =
    [
        new(Drawing, "Hold: draw") { PadNames = ["A"] },
        new(Drawing, "Move the brush") { PadNames = ["L"] },
        new(Drawing, "Brush higher, lower") { PadNames = PadKeys.NamesOf(PadAxis.Pedals) },
        new(Drawing, "Look around") { PadNames = ["R"] },
        new(Drawing, "Hold: move the model") { PadNames = ["Y"] },
        new(Drawing, "Hold: turn, resize it") { PadNames = ["X", "B"] },
    ];

    private KeyGroup? m_group;

    /// <summary>The user's hands go where the mouse points.</summary>
    internal bool IsInUse => m_group is not null;

    /// <summary>
    /// While this is true, FindStroke yields no stroke, forgets a running one and sets the lift
    /// back to 0.
    /// </summary>
    public bool IsGrabbing => m_grab.IsHeld;

    /// <summary>Quarter turns that the user has given to the own brush.</summary>
    private int m_quarters;

    /// <summary>
    /// EditedVolume must be set before, because Reset reads its size and copies its voxels.
    /// </summary>
    internal void Begin()
    {
        Reset();
        if (DeskControls.Instance.OrNull() is not { } desk)
            return;
        m_group = new KeyGroup("Draw", [m_draw, m_move, m_raise, m_size, m_undo, m_redo, m_redoToo, m_light, m_turn, m_grab, m_circle, .. m_onPad]) { GiveUp = GiveUp };
        service.World.Service<DeskKeys>().Add(m_group);
        desk.Tool = this;
    }

    /// <summary>Brings the eyes close to the model, once its panel is shown.</summary>
    internal void LookClosely()
    {
        if (m_group is not null)
            CloseLook.AtDesk?.GoTo(Volume.Hitbox);
    }

    internal void End()
    {
        if (m_group is null)
            return;
        CloseLook.AtDesk?.GoBack();
        service.World.Service<DeskKeys>().Remove(m_group);
        m_group = null;
        if (DeskControls.Instance.OrNull() is { } desk)
            desk.Tool = null;
    }

    internal void UseKeys()
    {
        if (m_size.WentDown)
            service.Brush.Step((int)m_size.Axis);
        if (m_undo.WentDown)
            service.PerformUndo();
        if (m_redo.WentDown || m_redoToo.WentDown)
            service.PerformRedo();
        // Counts 0, 1, 2, 3 and then 0 again. MakeStroke adds 90 degrees for each to the side that
        // the user faces.
        if (m_turn.WentDown)
            m_quarters = (m_quarters + 1) % 4;
        if (m_circle.IsHeld)
            Circle();
    }
}
