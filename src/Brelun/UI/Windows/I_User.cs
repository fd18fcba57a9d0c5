namespace Brelun.UI;

/// <summary>The person at this interface, as far as windows and messages have to know them.</summary>
public interface I_User
{
    /// <summary>The view follows a toy.</summary>
    bool IsDriving { get; }

    /// <summary>Where they look, or nearer by <paramref name="distanceModifier"/>.</summary>
    Vector3 GetGazeFixationPoint(float maxDistance, float distanceModifier);

    SceneObject? GetCurrentlyShowingUI();

    /// <summary>Called when the question is answered: what it covered comes back.</summary>
    void ModalDialogComplete();
}
