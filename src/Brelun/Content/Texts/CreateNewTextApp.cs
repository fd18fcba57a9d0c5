namespace Brelun.Content;

/// <summary>Goes on to the editor at once, which makes the text beside its window.</summary>
public sealed class CreateNewTextApp : Component, I_ServiceCreateNewItemApplication
{
    public void OnServiceBegin(object? serviceParameter) { }
    public IReadOnlyList<Interactible>? GetInteractiblesToTrack() => null;
    public SceneObject? GetControlPanel() => null;

    protected override void OnStart() => ServiceManager.Instance.CreateNewItemCompleted(null);
}
