/*
 * Builds the keyboard's template: a panel with a row for the field, two key layouts in one place
 * and a bottom row, and beside it the unfold button and the pointer. The parts are stored in the
 * keyboard's fields while they are made, and the methods for typing and folding later switch them
 * on and off. AddRows turns strings of characters into keys through KeyOf.
 */
namespace Brelun.UI;

public sealed partial class UIKeyboard
{
    /// <summary>The letters of each row as it is typed without shift.</summary>
    private static readonly string[] s_letterRows = ["1234567890", "qwertyuiop", "asdfghjkl_", "zxcvbnm"];
    /// <summary>
    /// Each character here and in the letter rows must also stand in k_characters, or AddRows
    /// throws when it asks for its key.
    /// </summary>
    private static readonly string[] s_symbolRows = ["1234567890", "!#$%&'*+/=", "?^`{}|~\":;", "()\\_-@.,"];

    public static readonly Template Template = Ui.Part<UIKeyboard>("Keyboard", (keyboard, ui) =>
    {
        keyboard.m_myPivot = ui.Panel("Keys", () =>
        {
            ui.Row(() =>
            {
                // Leaves a place free in the row for the field and records the width that remains
                // for it.
                keyboard.m_inputPlace = ui.Room("Input", UiStyle.k_widgetHeight, size => keyboard.m_inputWidth = size.X);
                keyboard.m_clearButton = ui.CommandKey("Clear", Icons.ClearText, keyboard.OnClearPressed).SceneObject;
                ui.CommandKey("Close", Icons.CloseKeyboard, keyboard.OnClosePressed);
            });
            ui.Gap();
            // Both layouts take the same place; SwitchToLayout turns one on and the other off.
            ui.Stack(() =>
            {
                keyboard.m_lettersLayout = ui.Group("Letters", () => AddRows(ui, s_letterRows, () =>
                    keyboard.m_shiftButton = ui.LatchKey("Shift", Icons.Shift, 1, keyboard.ShiftPressed, isIcon: true)));
                keyboard.m_symbolsLayout = ui.Group("Symbols", () => AddRows(ui, s_symbolRows, null));
            });
            ui.Row(() =>
            {
                keyboard.m_layoutSwitchToggle = ui.LatchKey("Symbols", "#+=", 2, keyboard.OnLayoutSwitchPressed);
                ui.Key(UI_KEYBOARD_KEY.S_AT);
                ui.Key(UI_KEYBOARD_KEY.S_COMMA);
                ui.Key(UI_KEYBOARD_KEY.SPACE, units: 3);
                ui.Key(UI_KEYBOARD_KEY.S_DOT);
                ui.Key(UI_KEYBOARD_KEY.S_MINUS);
                ui.Stack(() =>
                {
                    keyboard.m_enterButton = ui.Key(UI_KEYBOARD_KEY.ENTER, icon: Icons.Enter).SceneObject;
                    keyboard.m_enterReplacements = ui.CommandKey("Done", Icons.Confirm, keyboard.CloseRequest).SceneObject;
                });
            });
        }, size => keyboard.m_size = size);
        keyboard.m_unfoldButton = ui.UnfoldKey(keyboard.OnUnfoldPressed);
        // Starts hidden; Fold shows either this button or the keys.
        keyboard.m_unfoldButton.SceneObject.SetActive(false);
        keyboard.m_laserPointer = ui.PointerArrow();
    });

    /// <summary>The last row has something before its keys, and back space behind them.</summary>
    private static void AddRows(Ui ui, string[] rows, Action? beforeLast)
    {
        foreach (string row in rows)
            ui.Row(() =>
            {
                // Compared by content, so no earlier row may equal the last, or it would get back
                // space too.
                bool isLast = row == rows[^1];
                if (isLast)
                    beforeLast?.Invoke();
                // The second key is the one for shift: q gets Q, while 1 has no capital and gets
                // itself.
                foreach (char character in row)
                    ui.Key(KeyOf(character)!.Value, KeyOf(char.ToUpperInvariant(character)));
                if (isLast)
                    ui.Key(UI_KEYBOARD_KEY.BACKSPACE, units: 2, icon: Icons.BackSpace).m_allowsRepeat = true;
            });
    }
}
