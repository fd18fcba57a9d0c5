namespace Brelun.UI;

[Pending]
public sealed class UIManager : Singleton<UIManager>
{
    [Authored] public float m_timeToLoseFocus = 0.4f;

    public float GetParentUITransformScale() => 1;
    public void ParentUIElementToUIContainer(Transform aUIElement) { }
    public bool IsChildOfUIParent(Transform transform) => false;
    public void PlayClick(Vector3 worldPosition) { }
    public void ConnectKeyboardTo(I_KeyboardInputReceiver aReceiver) { }
    public void DisconnectKeyboardFrom(I_KeyboardInputReceiver aReceiver) { }
}
