namespace Brelun.Manipulation;

/// <summary>A component that follows what is done by hand to the <see cref="Interactible"/> it registered with.</summary>
public interface I_InteractibleExtension
{
    void ScaleTo(float newScale, float deltaScale);
    void OnInteractionBegin();
    void OnInteractionEnd();

    /// <summary>On the interacting peer only, just before.</summary>
    void OnBeforeInteractionBeginLocal();

    /// <summary>On the interacting peer only, just before.</summary>
    void OnBeforeInteractionEndLocal();
}
