using Platform.Physics;

namespace Desktop.Input;

/// <summary>What the controls must know of the scene they act on, and the few things they ask of it.</summary>
public interface I_ControlHost
{
    /// <summary>Layers that a pointer hits.</summary>
    int PointerMask { get; }

    /// <summary>False for what the user's own hands carry about: a hand that pointed there would chase itself.</summary>
    Predicate<Collider> CanPointAt { get; }

    /// <summary>Layers of buttons and windows.</summary>
    int InterfaceMask { get; }

    /// <summary>While a hand drags a slider it points at the slider's plane, whatever lies behind: where a ray meets that.</summary>
    (SceneObject Slider, Vector3 Point)? LeadSlider(bool isLeft, in Ray ray);

    /// <summary>Widgets feel a pointer for a moment after it left: not this one, which presses elsewhere.</summary>
    void LeaveWidget(bool isLeft);

    /// <summary>A press there puts something into the hand.</summary>
    bool CanTake(SceneObject sceneObject);

    /// <summary>The hand has noticed that it points there: from now on a press takes that thing.</summary>
    bool HasFound(bool isLeft, SceneObject part);

    /// <summary>The hand has something, with or without a button held.</summary>
    bool HoldsThing(bool isLeft);

    /// <summary>What this hand can set down somewhere: no window, and nothing that both hands hold.</summary>
    HeldThing? FindHeldThing(bool isLeft);

    /// <summary>Turns it in the hand, about the point where it is held.</summary>
    void TurnHeldThing(bool isLeft, Quaternion turn);

    /// <summary>The placed thing of which this is a part, if it is one.</summary>
    SceneObject? FindThing(SceneObject part);

    /// <summary>For the next moments the hand touches nothing: it is taken somewhere, and the user minds only where it points.</summary>
    void PassThings(bool isLeft);

    /// <summary>Something is being driven that listens to a game controller.</summary>
    bool WantsGamepad { get; }

    /// <summary>Changes between bare hands and controllers.</summary>
    void ToggleHandTracking();

    /// <summary>For bare hands, which have no menu button.</summary>
    void PressMenu(bool isLeft);
}
