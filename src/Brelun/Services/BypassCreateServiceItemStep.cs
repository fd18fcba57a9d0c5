namespace Brelun.Services;

/// <summary>For a service that makes its new item itself: it begins at once.</summary>
public sealed class BypassCreateServiceItemStep : Component, I_ServiceCreateNewItemApplication
{
    public void OnServiceBegin(object? serviceParameter) { }
    public IReadOnlyList<Interactible>? GetInteractiblesToTrack() => null;
    public SceneObject? GetControlPanel() => null;

    protected override void OnStart() => ServiceManager.Instance.CreateNewItemCompleted(null);
}
