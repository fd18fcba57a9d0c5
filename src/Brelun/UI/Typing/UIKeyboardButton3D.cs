/*
 * Sends the shifted or unshifted key to the owning keyboard on a press. The keyboard calls
 * SetOwner on its buttons when it is created, and later switches them through SetShiftState.
 */
namespace Brelun.UI;

/// <summary>Types when it is pressed, not when it is released.</summary>
public sealed class UIKeyboardButton3D : UIButton3DWithRepeat
{
    [Authored] public UI_KEYBOARD_KEY m_key;
    [Authored] public UI_KEYBOARD_KEY m_shiftKey;
    [Authored(optional: true)] public bool m_displaysVFX = true;
    [Authored(optional: true)] public Vector3 m_vfxScale = Vector3.One;

    /// <summary>Degrees by which the effect is turned.</summary>
    [Authored(optional: true)] public Vector3 m_vfxExtraRot;

    private UIKeyboard? m_myKeyboard;
    private bool m_isShifted;

    /// <summary>
    /// Runs before anything is set from outside, so a key that shall repeat while held needs
    /// m_allowsRepeat switched on afterwards.
    /// </summary>
    public UIKeyboardButton3D() => m_allowsRepeat = false;

    private UI_KEYBOARD_KEY CurrentKey => m_isShifted ? m_shiftKey : m_key;

    public void SetOwner(UIKeyboard keyboard) => m_myKeyboard = keyboard;

    public void SetShiftState(bool shiftOn)
    {
        // A new button starts unshifted, so a first call with false ends here and leaves its label
        // untouched.
        if (m_isShifted == shiftOn)
            return;
        m_isShifted = shiftOn;
        // Keys that shift does not change may show an icon.
        if (m_shiftKey != m_key)
            SetButtonText(UIKeyboard.s_keyToVisualStringMap[CurrentKey]);
    }

    protected override void Press()
    {
        // Without an owner the result is null, which also ends the press without effect or click.
        if (m_myKeyboard.OrNull()?.KeyPressed(CurrentKey) != true)
            return;
        if (m_displaysVFX && m_myModel.OrNull() is { } model)
        {
            Quaternion rotation = model.Transform.Rotation * Rotation.FromEuler(m_vfxExtraRot);
            FloatingTextManager.Instance.OrNull()?.ShowKeystrokeVFX(model.Transform.Position, rotation, m_vfxScale);
        }
        UIManager.Instance.OrNull()?.PlayClick(Transform.Position);
    }
}
