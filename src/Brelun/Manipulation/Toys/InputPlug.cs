namespace Brelun.Manipulation;

[Pending]
public sealed class InputPlug : Component
{
    public AbstractInputController? m_localInput;
    public bool IsConnected() => false;
    public void Disconnect() { }
}
