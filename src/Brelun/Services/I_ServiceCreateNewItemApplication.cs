namespace Brelun.Services;

/// <summary>
/// Lets the user make a new item. It ends with <see cref="ServiceManager.CreateNewItemCompleted"/> or
/// <see cref="ServiceManager.CreateNewItemCancelled"/>.
/// </summary>
public interface I_ServiceCreateNewItemApplication
{
    /// <param name="serviceParameter">What the menu that started it gave along.</param>
    void OnServiceBegin(object? serviceParameter);

    /// <summary>The only things that can be grabbed as long as it runs; null leaves the choice free.</summary>
    IReadOnlyList<Interactible>? GetInteractiblesToTrack();

    /// <summary>Takes the place of the main menu, if there is one.</summary>
    SceneObject? GetControlPanel();
}
