namespace Brelun.UI;

/// <summary>Follows what hands do with a thing.</summary>
public interface I_InteractibleExtension
{
    /// <param name="deltaScale">New scale divided by the old one.</param>
    void ScaleTo(float newScale, float deltaScale) { }

    /// <summary>Called on every peer when a hand takes the thing, as <see cref="OnInteractionEnd"/> when it lets go.</summary>
    void OnInteractionBegin() { }

    void OnInteractionEnd() { }

    /// <summary>Called on the peer that takes hold of it, before anybody else hears of it.</summary>
    void OnBeforeInteractionBeginLocal() { }

    void OnBeforeInteractionEndLocal() { }
}
