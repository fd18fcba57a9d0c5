namespace Platform.Input;

/// <summary>Leads what is typed on the keyboard to whoever asked for it last.</summary>
public sealed class TextEntry
{
    private I_TextReceiver? m_receiver;

    /// <summary>Whoever gets what is typed. While there is somebody, letters are text and no shortcuts.</summary>
    public I_TextReceiver? Receiver
    {
        get => m_receiver.OrNull();
        set => m_receiver = value;
    }

    /// <summary>The first letter may lead to a receiver. Without that, letters are asked for only once there is one.</summary>
    public bool IsExpected { get; set; }

    /// <summary>The mouse is on a field or has pressed one: letters that come before it is ready wait for it.</summary>
    public bool IsAwaited { get; set; }

    /// <summary>The window asks its keyboard for letters.</summary>
    public bool IsWanted => IsExpected || IsAwaited || Receiver is not null;

    /// <summary>What the person copies and pastes, also between programs.</summary>
    public I_Clipboard Clipboard { get; set; } = new OwnClipboard();

    public void Type(string text) => Receiver?.OnTextTyped(text);

    public void Press(TextKey key) => Receiver?.OnTextKey(key);

    /// <summary>The clipboard of a world without a window: nobody else has a part in it.</summary>
    private sealed class OwnClipboard : I_Clipboard
    {
        public string Text { get; set; } = "";
    }
}

public interface I_Clipboard
{
    /// <summary>The copied text. Empty when something else was copied.</summary>
    string Text { get; set; }
}

public interface I_TextReceiver
{
    /// <summary>Takes what was typed: one or more characters, as the keyboard's layout and input method give them.</summary>
    void OnTextTyped(string text);

    void OnTextKey(TextKey key);
}

public enum TextKey { Enter, Backspace, Delete, Left, Right, Up, Down, Home, End, Tab, Escape }
