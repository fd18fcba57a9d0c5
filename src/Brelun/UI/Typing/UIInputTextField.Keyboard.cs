/*
 * Links a text field to the keyboard that serves it. A click or a tab asks UIManager to connect,
 * and OnKeyboardConnected then keeps the keyboard and places the caret or the selection. Typed
 * letters pass through WithLetter, which checks them against the text before the caret, and Write,
 * which joins the result with the text behind it and hands it to SetText. OnKeyboardDisconnected
 * drops the keyboard and lets the finished text be tidied and announced.
 */
using System.Globalization;
using System.Text;
using Platform.Text;

namespace Brelun.UI;

public partial class UIInputTextField : I_KeyboardInputReceiver
{
    private UIKeyboard? m_connectedKeyboard;

    private bool IsEditing => m_connectedKeyboard.IsAlive();

    public override void OnPointerEnter(BodyPartPointerEventData eventData)
    {
        SetModelHighligtedState(true);
        base.OnPointerEnter(eventData);
    }

    public override void OnPointerExit(BodyPartPointerEventData eventData)
    {
        SetModelHighligtedState(false);
        base.OnPointerExit(eventData);
    }

    public override void OnPointerClick(BodyPartPointerEventData eventData)
    {
        base.OnPointerClick(eventData);
        UIManager.Instance.OrNull()?.PlayClick(Transform.Position);
        // Held only for the length of this click, because FindPlaceFor reads it, also when the
        // click is what connects the keyboard. It is cleared at the end, so that a later
        // connection by tab puts the caret at the end of the text.
        m_pressedPlace = eventData.Current.Target.IsAlive() ? PlaceOf(m_text.FindPlace(eventData.Current.Point)) : null;
        if (m_connectedKeyboard.OrNull() is { } keyboard)
            PutCaret(FindPlaceFor(keyboard));
        // Its page may have gone while it was pressed.
        else if (SceneObject.IsActiveInHierarchy)
            UIManager.Instance.ConnectKeyboardTo(this);
        m_pressedPlace = null;
    }

    public void DisconnectKeyboard() => m_connectedKeyboard.OrNull()?.CloseRequest();

    public void OnKeyboardConnected(UIKeyboard keyboard)
    {
        m_connectedKeyboard = keyboard;
        // While all is selected, TextBefore and TextAfter are both empty, so the first letter
        // replaces the old text. An empty field has nothing to select.
        m_isSelected = m_isReplacedByTyping && m_editingTextString.Length > 0;
        m_caret = FindPlaceFor(keyboard);
        SetModelClickedState(true);
        ShowValue();
    }

    public void OnKeysFolded()
    {
        ShowValue();
        m_text.Rebuild();
    }

    public void OnKeyboardDisconnected()
    {
        // Cleared before the listeners run, so that they find the field no longer editing and
        // LeaveKeyboard does nothing if one of them disables it.
        m_connectedKeyboard = null;
        m_isSelected = false;
        ShowValue();
        SetModelClickedState(false);
        InvokeInputComplete();
    }

    public void OnKeyboardCloseRequest()
    {
        if (IsEditing)
            LeaveKeyboard();
        else
            Log.Error("got close request but i didn't have a keyboard!");
    }

    public bool OnKeyboardInput(UI_KEYBOARD_KEY key)
    {
        // Tries the room with a single space, whatever the key is. With a limit of 5 and five
        // letters in the field, 5 + 1 is too many and the message comes up; a selected text counts
        // as empty and leaves room.
        if (key != UI_KEYBOARD_KEY.BACKSPACE && !HasRoomFor(TextBefore, " "))
            SayItIsFull();
        bool isUsed = key switch
        {
            UI_KEYBOARD_KEY.ENTER => Write(WithLetter(TextBefore, "\n")),
            UI_KEYBOARD_KEY.BACKSPACE => Remove(CaretSteps.Before(m_editingTextString, m_caret, m_holdsMarkup), m_caret),
            _ => Write(WithLetter(TextBefore, UIKeyboard.s_keyToCharMap[key].ToString())),
        };
        // A refused letter ends here without telling the listeners. Enter and back space are told
        // even when they change nothing, but still return false.
        if (!isUsed && key is not (UI_KEYBOARD_KEY.ENTER or UI_KEYBOARD_KEY.BACKSPACE))
            return false;
        NotifyKeyPressed();
        return isUsed;
    }

    /// <summary>Adds what the real keyboard has typed. However long it is, it is shown and told once.</summary>
    public void OnTextTyped(string text)
    {
        // The new text grows in a local copy, so that a long paste ends in one Write and one
        // notice.
        string old = TextBefore, written = old;
        bool isFull = false;
        foreach (Rune letter in text.ReplaceLineEndings("\n").EnumerateRunes())
        {
            string next = m_holdsMarkup ? letter.ToString().AsLetters() : letter.ToString();
            isFull = !HasRoomFor(written, next);
            if (isFull)
                break;
            // A letter that is refused is left out and the next one is tried; only a lack of room
            // ends the loop.
            written = WithLetter(written, next) ?? written;
        }
        if (written != old && Write(written))
            NotifyKeyPressed();
        if (isFull)
            SayItIsFull();
    }

    public bool UsesEnterKey() => m_allowMultiline;

    /// <summary>Tells that the text was finished. Where nothing else is to be done, the next field of the window is typed into.</summary>
    public void OnEntered()
    {
        if (m_onEnteredEvents.Count > 0)
            m_onEnteredEvents.Run("exception thrown by m_onEnteredEvents");
        else
            OnTabbed();
    }

    public void OnTabbed()
    {
        if (NextField() is { } next)
            UIManager.Instance.ConnectKeyboardTo(next);
    }

    public UI_KEYBOARD_TYPE GetDesiredKeyboardLayout() =>
        m_contentType is CONTENT_TYPE.INTEGER or CONTENT_TYPE.DECIMAL ? UI_KEYBOARD_TYPE.NUMBERS : UI_KEYBOARD_TYPE.DEFAULT;

    public bool CanBeCleared() => m_editingTextString.Length > 0;

    public void ClearText()
    {
        // SetTextString tells nobody, so the listeners are told separately.
        SetTextString("");
        NotifyKeyPressed();
    }

    public Transform GetAttachmentTransform() => Transform;
    public Vector3 GetDetachedModeCableLocationWorldPosition() => Transform.Position;

    private string? WithLetter(string text, string letter)
    {
        // A line break needs a multiline field that already has some text, before or behind the
        // caret; other control characters are refused.
        if (!HasRoomFor(text, letter) || char.IsControl(letter[0]) && !(letter == "\n" && m_allowMultiline && text.Length + TextAfter.Length > 0))
            return null;
        // More than one char means a surrogate pair, such as an emoji, or a letter that was
        // lengthened for markup. CharacterRules.Validate takes a single char, so these are
        // accepted for DEFAULT only.
        if (letter.Length > 1)
            return m_contentType == CONTENT_TYPE.DEFAULT ? text + letter : null;
        return CharacterRules.Validate(m_contentType, text, letter[0]) is { } taken ? text + taken : null;
    }

    /// <summary>Takes the text as it is now before the caret, unless what stands behind that can't follow it.</summary>
    private bool Write(string? before)
    {
        if (before is null || CharacterRules.Join(m_contentType, before, TextAfter) is not { } text)
            return false;
        SetText(text, before.Length);
        return true;
    }

    /// <summary>
    /// Counts chars, not visible letters. With a limit of 10, four before the caret and five behind
    /// it, one more char fits but an emoji of two does not.
    /// </summary>
    private bool HasRoomFor(string text, string letter) => m_characterLimit <= 0 || text.Length + TextAfter.Length + letter.Length <= m_characterLimit;

    /// <summary>Says, once for a text, that no more letters fit in.</summary>
    private void SayItIsFull()
    {
        // Demand remembers the text it refused, so further keys on the same full text don't repeat
        // the message.
        if (m_refusedText != m_editingTextString)
            Demand(string.Create(CultureInfo.InvariantCulture, $"It holds up to {m_characterLimit:N0} letters"));
    }

    private UIInputTextField? NextField()
    {
        List<UIInputTextField> fields = SceneObject.GetAbove<UIWindow3D>()?.SceneObject.GetAllBelow<UIInputTextField>() ?? [];
        // Skips up to and including this field, then takes the next that doesn't look off. The
        // last field gives null, as does a field outside a window, so tab doesn't wrap around.
        return fields.SkipWhile(field => field != this).Skip(1).FirstOrDefault(static field => !field.LooksOff);
    }

    private void NotifyKeyPressed() => m_onKeyPressedEvents.Run("exception thrown by m_onKeyPressedEvents");

    private void LeaveKeyboard()
    {
        if (IsEditing)
            UIManager.Instance.OrNull()?.DisconnectKeyboardFrom(this);
    }
}
