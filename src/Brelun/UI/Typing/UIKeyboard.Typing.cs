/*
 * Passes pressed keys to the receiver and keeps shift, the layout and the clear button in step
 * with them. KeyPressed sends the key on, then ends a shift that was meant for one letter.
 * ShiftPressed tells single shift, caps lock and off apart by the latch's state and a cooldown.
 */
namespace Brelun.UI;

/// <summary>Shift holds for one letter. Pressed twice in a row it holds until it is pressed again.</summary>
public sealed partial class UIKeyboard
{
    /// <returns>Whether the receiver used the key.</returns>
    public bool KeyPressed(UI_KEYBOARD_KEY theKey)
    {
        bool isUsed = Receiver?.OnKeyboardInput(theKey) ?? false;
        // Space, back space and Enter leave shift on for the letter that follows. Another key ends
        // it even if the receiver refused it.
        if (theKey is not (UI_KEYBOARD_KEY.SPACE or UI_KEYBOARD_KEY.BACKSPACE or UI_KEYBOARD_KEY.ENTER))
            EndShift();
        if (isUsed)
            RefreshClearButton();
        return isUsed;
    }

    private void EndShift()
    {
        if (!m_shiftButton.IsToggled() || m_isOnCapsLockMode)
            return;
        m_shiftButton.SetToggleVisual(false);
        SetKeysShiftState(false);
    }

    /// <summary>Called for the shift key, after it has switched.</summary>
    public void ShiftPressed()
    {
        if (m_shiftButton.IsToggled())
        {
            m_enterCapsLockModeTimer.StartCooldown(k_timeForCapsLock);
            m_isOnCapsLockMode = false;
            SetKeysShiftState(true);
        }
        else if (m_enterCapsLockModeTimer.IsOnCooldown())
        {
            // A second press in time has just switched the latch off, so it is set on again below.
            // Stopping the cooldown makes a third press, however quick, reach the last branch and
            // end caps lock.
            m_enterCapsLockModeTimer.StopCooldown();
            m_isOnCapsLockMode = true;
            FloatingTextManager.Instance.OrNull()?.Display("Caps lock", m_shiftButton.Transform.Position);
            m_shiftButton.SetToggleVisual(true);
            SetKeysShiftState(true);
        }
        else
        {
            m_isOnCapsLockMode = false;
            SetKeysShiftState(false);
        }
    }

    public void OnLayoutSwitchPressed() => SwitchToLayout(letters: !m_layoutSwitchToggle.IsToggled());

    public void OnClearPressed()
    {
        Receiver?.ClearText();
        RefreshClearButton();
    }

    public void SwitchToLayout(bool letters)
    {
        m_lettersLayout.SetActive(letters);
        m_symbolsLayout.SetActive(!letters);
        // Sets the latch too, so that it agrees when the switch didn't come from a press on it.
        m_layoutSwitchToggle.SetToggleVisual(!letters);
    }

    public void SetKeysShiftState(bool shiftOn)
    {
        foreach (UIKeyboardButton3D button in m_buttons)
            button.SetShiftState(shiftOn);
    }

    /// <summary>
    /// Hidden when there is no receiver or its text is empty.
    /// </summary>
    private void RefreshClearButton() => m_clearButton.SetActive(Receiver?.CanBeCleared() ?? false);
}
