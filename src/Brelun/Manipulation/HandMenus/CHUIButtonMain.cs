namespace Brelun.Manipulation;

/// <summary>The button in the middle of a page, which the hand's second select key presses too.</summary>
public sealed class CHUIButtonMain : UIButton3D
{
    [Authored] public HandUIPage m_myHandUIPage = null!;
    [Authored(optional: true)] public bool m_displayGestureIcon = true;

    /// <summary>The body part whose menu this is, asked each time: the menu outlives players.</summary>
    private BodyPart? Part => m_myHandUIPage.GetBodyPart();

    protected override void OnStart()
    {
        if (!m_displayGestureIcon || Part?.GetActionIconPrefab(BPAction.SecondarySelect) is not { } icon)
            return;
        World.Instantiate(icon, SceneObject).Transform.LocalPosition =
            new Vector3(0, -0.75f * m_myHandUIPage.m_cursorDiskRadius, -0.5f * m_myHandUIPage.m_cursorDiskHeight - 0.001f);
    }

    protected override void OnFrame()
    {
        if (Part?.GetActionStart(BPAction.SecondarySelect) == true)
            Click();
    }
}
