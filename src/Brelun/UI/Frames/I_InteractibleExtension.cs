namespace Brelun.UI;

/// <summary>Follows what hands do with a thing.</summary>
public interface I_InteractibleExtension
{
    /// <param name="deltaScale">New scale divided by the old one.</param>
    void ScaleTo(float newScale, float deltaScale) { }

    /// <summary>On every peer, as <see cref="OnInteractionEnd"/>.</summary>
    void OnInteractionBegin() { }

    void OnInteractionEnd() { }

    /// <summary>On the peer that takes hold of it, before anybody else hears of it.</summary>
    void OnBeforeInteractionBeginLocal() { }

    void OnBeforeInteractionEndLocal() { }
}
