namespace Brelun.UI;

/// <summary>Lets hands move a piece of interface by its <see cref="UIElementGrabHandle"/>.</summary>
public interface I_WindowMover
{
    void SetIsBeingFocused(bool isFocused);

    /// <returns>False for a hand that has no use for it now.</returns>
    bool TakeWith(BPNode bodyPart, float minimumDistance);

    void RegisterExtension(I_InteractibleExtension anExtension, bool first = false);
    void UnRegisterExtension(I_InteractibleExtension anExtension);
}

/// <summary>Where the code that knows hands says how they move what has a grab bar.</summary>
internal sealed class WindowMovers
{
    /// <summary>Adds a mover to what the bar belongs to. Told, too, whether something else tilts that.</summary>
    internal Action<SceneObject, UIElementGrabHandle, bool> AddMover { get; set; } = static (_, _, _) => { };
}
