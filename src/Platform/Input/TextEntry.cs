namespace Platform.Input;

/// <summary>Leads what is typed on the keyboard to whoever asked for it last.</summary>
public sealed class TextEntry
{
    private I_TextReceiver? m_receiver;

    /// <summary>While there is one, letters are text and no shortcuts.</summary>
    public I_TextReceiver? Receiver
    {
        get => m_receiver.OrNull();
        set => m_receiver = value;
    }

    public void Type(string text) => Receiver?.OnTextTyped(text);

    public void Press(TextKey key) => Receiver?.OnTextKey(key);
}

public interface I_TextReceiver
{
    /// <summary>One or more characters, as the keyboard's layout and input method give them.</summary>
    void OnTextTyped(string text);

    void OnTextKey(TextKey key);
}

public enum TextKey { Enter, Backspace, Delete, Left, Right, Up, Down, Home, End, Tab, Escape }
