namespace Brelun.Services;

/// <summary>Begins at once with a new item, for a service that makes it itself.</summary>
public sealed class BypassCreateServiceItemStep : Component, I_ServiceCreateNewItemApplication
{
    public void OnServiceBegin(object? serviceParameter) { }
    public IReadOnlyList<Interactible>? GetInteractiblesToTrack() => null;
    public SceneObject? GetControlPanel() => null;

    protected override void OnStart() => ServiceManager.Instance.CreateNewItemCompleted(null);
}
