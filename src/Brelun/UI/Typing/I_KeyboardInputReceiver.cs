using Platform.Input;

namespace Brelun.UI;

/// <summary>What the virtual keyboard types into.</summary>
public interface I_KeyboardInputReceiver
{
    void OnKeyboardConnected(UIKeyboard keyboard);
    void OnKeyboardDisconnected();

    /// <summary>The keys were folded or unfolded while they serve it.</summary>
    void OnKeysFolded() { }

    /// <summary>The user wants the keyboard gone.</summary>
    void OnKeyboardCloseRequest();

    /// <returns>Whether the key was used.</returns>
    bool OnKeyboardInput(UI_KEYBOARD_KEY key);

    /// <summary>Called when the real keyboard has typed one letter, or all that is pasted.</summary>
    void OnTextTyped(string text);

    /// <summary>An arrow, Home or End moves the caret, or Delete takes what stands behind it.</summary>
    void OnCaretKey(TextKey key) { }

    bool UsesEnterKey();

    /// <summary>The text was finished with the Enter key; the keyboard has gone.</summary>
    void OnEntered() { }

    /// <summary>The Tab key was pressed: whatever comes next in the window is to be typed into.</summary>
    void OnTabbed() { }

    UI_KEYBOARD_TYPE GetDesiredKeyboardLayout();
    bool CanBeCleared();
    void ClearText();

    /// <summary>What the keyboard stands at.</summary>
    Transform GetAttachmentTransform();

    /// <summary>Where the line ends that leads back from a keyboard that was moved away.</summary>
    Vector3 GetDetachedModeCableLocationWorldPosition();

    /// <summary>Travels with unfolded keys until it is given back.</summary>
    Transform? GetDetachableInputContainer();

    void TakeBackDetachableInputContainer(Transform container);
}

public enum UI_KEYBOARD_TYPE
{
    /// <summary>Keys that begin with letters.</summary>
    DEFAULT = 0,

    /// <summary>Symbols and digits first.</summary>
    NUMBERS = 1,
}
