namespace Brelun.UI;

[Pending]
public sealed class UIKeyboard : Component
{
    public void ConnectToReceiver(I_KeyboardInputReceiver aReceiver) { }
    public void DisconnectReceiver() { }
    public I_KeyboardInputReceiver? GetReceiverConnectedTo() => null;
    public void CloseRequest() { }
    public bool KeyPressed(UI_KEYBOARD_KEY theKey) => false;
}
