namespace Brelun.UI;

/// <summary>
/// A line of text that the user types. While the keyboard serves it, text and box travel with the keyboard.
/// </summary>
public partial class UIInputTextField : UIElement3D
{
    public readonly ListenerList m_onInputCompleteEvents = new();
    public readonly ListenerList m_onKeyPressedEvents = new();

    /// <summary>The text was finished with the Enter key, which often means the main button beside it.</summary>
    public readonly ListenerList m_onEnteredEvents = new();

    [Authored(optional: true)] public bool m_allowMultiline;

    /// <summary>Lines that are shown while nobody types; 0 for all.</summary>
    [Authored(optional: true)] public int m_linesAtRest;

    [Authored(optional: true)] public CONTENT_TYPE m_contentType;

    /// <summary>Most letters of the text; 0 for any number.</summary>
    [Authored(optional: true)] public int m_characterLimit;

    /// <summary>Text that is shown while the field is empty and not being edited.</summary>
    [Authored(optional: true)] public string m_emptyFieldText = "";

    /// <summary>Shows a dot for each character: for passwords.</summary>
    [Authored(optional: true)] public bool m_isMasked;

    /// <summary>Its text may have tags. Brackets that are typed are no part of them: they are held doubled.</summary>
    [Authored(optional: true)] public bool m_holdsMarkup;

    /// <summary>Its text can be read as well while it is off.</summary>
    [Authored(optional: true)] public bool m_keepsColour;

    [Authored(optional: true)] public float m_edgePadding = 0.005f;

    /// <summary>Room for an icon before the text.</summary>
    [Authored(optional: true)] public float m_textInset;

    [Authored] public UIFieldText m_text = null!;
    [Authored] public SceneObject m_inputBox = null!;

    /// <summary>Its size while the text is short.</summary>
    [Authored] public Vector2 m_boxSize;

    /// <summary>Icon in the box, at its left edge.</summary>
    [Authored(optional: true)] public SceneObject? m_icon;

    private string m_editingTextString = "";
    private bool m_initialized;

    protected override void OnCreated()
    {
        base.OnCreated();
        InitializeOnDemand();
    }

    protected override void OnDisabled() => LeaveKeyboard();

    /// <summary>Shows another text, and tells nobody. A caret that was moved stays where it is.</summary>
    public void SetTextString(string newText) =>
        SetText(newText, m_caret == m_editingTextString.Length ? newText.Length : Math.Min(m_caret, newText.Length));

    private void SetText(string text, int caret)
    {
        InitializeOnDemand();
        (m_editingTextString, m_caret, m_isSelected) = (text, caret, false);
        ShowValue();
    }

    public string GetTextString() => m_editingTextString;

    public void AddOnInputCompleteListener(Action listener) => m_onInputCompleteEvents.Add(listener);

    protected virtual void InvokeInputComplete()
    {
        TidyText();
        m_onInputCompleteEvents.Run("exception thrown by keyboard InputCompleteEvents");
    }

    /// <summary>Tidies what was typed: no spaces around words, and no sign alone for a number.</summary>
    protected virtual void TidyText()
    {
        if (m_contentType is CONTENT_TYPE.INTEGER or CONTENT_TYPE.DECIMAL)
            TidyNumber();
        else if (!m_allowMultiline && !m_isMasked && m_editingTextString.Trim() is var words && words != m_editingTextString)
            SetTextString(words);
    }

    protected virtual void InitializeOnDemand()
    {
        if (m_initialized)
            return;
        m_initialized = true;
        if (!Enum.IsDefined(m_contentType))
        {
            Log.Error($"unhandled content type {m_contentType}");
            m_contentType = CONTENT_TYPE.DEFAULT;
        }
        m_editingTextString = m_text.GetTextString();
        m_caret = m_editingTextString.Length;
        BuildContainer();
        ShowValue();
    }

    public enum CONTENT_TYPE
    {
        DEFAULT = 0,
        INTEGER = 1,
        DECIMAL = 2,
        ALPHANUMERIC = 3,
        NAME = 4,
        EMAIL = 5,
    }
}
