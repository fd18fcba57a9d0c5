namespace Brelun.UI;

/// <summary>
/// What the whole interface shares: the container of free-standing parts, the keyboard, the common windows, icons and
/// sounds.
/// </summary>
public sealed partial class UIManager : Singleton<UIManager>
{
    /// <summary>Seconds that a focus survives a miss or another target.</summary>
    [Authored] public float m_timeToLoseFocus = 0.4f;

    /// <summary>The hint for moving the hand menu with a motion controller. Device providers may set their own.</summary>
    [Authored] public string m_chuiMoveTooltipMC = "Slide or<br>2xPress";

    /// <summary>While it is set, windows open at a fixed place in front of it.</summary>
    public Transform? m_fixedUIReferenceTransform;

    /// <summary>The first menu, which the menu button shows as long as nothing is edited.</summary>
    internal SceneObject? MainMenu { get; set; }

    protected override void OnCreated()
    {
        MakeKeyboard();
        MakeSounds();
    }

    /// <summary>The template that carries shown windows near the player.</summary>
    public Template GetUIProjectionAssitantPrefab() =>
        m_fixedUIReferenceTransform is null ? m_UIProjectionAssistantPrefab : m_FixedUIProjectionAssistantPrefab;

    public void UseFixedUIPlacement(Transform? referenceTransform) => m_fixedUIReferenceTransform = referenceTransform;
    public Transform? GetFixedUIPlacementReferenceTransform() => m_fixedUIReferenceTransform;

    [Agreed]
    public void SetMoveCHUITooltipMotionController(string text) => m_chuiMoveTooltipMC = text;
    public string GetMoveCHUITooltipMotionController() => m_chuiMoveTooltipMC;
    public string GetMoveCHUITooltipHandTracking() => "Virtual<br>Joystick";
}
