namespace Brelun.UI;

/// <summary>Sits beside a model whose owner wants pointer positions, so that the router finds it on the object it hits.</summary>
public sealed class UI3DModelReceiveCursorUpdatesReceiver : Component, I_OnPointerUpdate
{
    private UI3DModel? m_myReceiver;

    public void SetReceiver(UI3DModel model) => m_myReceiver = model;

    public void OnPointerPositionUpdate(Vector3 worldPosition) =>
        m_myReceiver.OrNull()?.UI3DModelReceiveCursorUpdatesReceiverCall(worldPosition);
}
