namespace Brelun.UI;

public sealed partial class UIManager
{
    [Authored] public Template m_keyboardPrefab = UIKeyboard.Template;

    /// <summary>The one keyboard, which serves one receiver at a time.</summary>
    public UIKeyboard? m_keyboardInstance;

    /// <summary>Gets the next letters, wherever the pointer is, unless somebody presses elsewhere first. Until then it shows what it is for.</summary>
    internal UIInputTextField? AwaitedField { get; set; }

    public void ConnectKeyboardTo(I_KeyboardInputReceiver? aReceiver)
    {
        if (aReceiver is null)
        {
            Log.Error("attempt to connect to a null keyboard receiver");
            return;
        }
        AwaitedField = null;
        if (m_keyboardInstance.OrNull() is not { } keyboard)
            return;
        keyboard.ConnectToReceiver(aReceiver);
        keyboard.SceneObject.SetActive(true);
    }

    public void DisconnectKeyboardFrom(I_KeyboardInputReceiver aReceiver)
    {
        if (m_keyboardInstance.OrNull() is not { } keyboard || !keyboard.Serves(aReceiver))
        {
            Log.Info($"keyboard wasn't connected to {aReceiver}");
            return;
        }
        keyboard.DisconnectReceiver();
        keyboard.SceneObject.SetActive(false);
    }

    private void MakeKeyboard()
    {
        m_keyboardInstance = Make<UIKeyboard>(m_keyboardPrefab);
        m_keyboardInstance.OrNull()?.SceneObject.SetActive(false);
    }
}
