namespace Brelun.UI;

/// <summary>A question with two answers. There is one, which everybody uses through the player.</summary>
public sealed partial class ModalDialog3D : UIWindow3D
{
    /// <summary>Seconds: the second half of a double click answers nothing that nobody has read.</summary>
    private const float k_timeToSee = 0.4f;

    [Authored] public UIButton3D m_leftButton = null!, m_rightButton = null!;
    [Authored] public UIText3D m_title = null!, m_body = null!;

    private Action? m_leftAction, m_rightAction;
    private Player? m_myPlayer;
    private double m_askedAt;
    private Vector3 m_leftPlace;

    protected override void OnCreated()
    {
        base.OnCreated();
        m_leftPlace = m_leftButton.Transform.LocalPosition;
    }

    /// <summary>Told when the question is answered.</summary>
    public void SetOwnerPlayer(Player player) => m_myPlayer = player;

    public void Display(string titleText, string bodyText, string leftText, string rightText, Template? leftIcon, Template? rightIcon, Action? leftAction, Action? rightAction)
    {
        m_title.SetText(titleText);
        m_body.SetText(bodyText);
        m_leftAction = leftAction;
        m_rightAction = rightAction;
        m_askedAt = World.Clock.Time;
        SetActive(true);
        Label(m_leftButton, leftText, leftIcon);
        Label(m_rightButton, rightText, rightIcon);
        ShowAnswers(isNotice: leftText == rightText);
    }

    /// <summary>Who is only told something has one answer.</summary>
    private void ShowAnswers(bool isNotice)
    {
        m_rightButton.SetActive(!isNotice);
        m_leftButton.Transform.LocalPosition = isNotice ? (m_leftPlace + m_rightButton.Transform.LocalPosition) / 2 : m_leftPlace;
    }

    public void Dismiss()
    {
        m_leftAction = m_rightAction = null;
        SetActive(false);
    }

    public void LeftButtonPressed() => Answer(m_leftAction);
    public void RightButtonPressed() => Answer(m_rightAction);

    /// <summary>A notice has only the left one.</summary>
    private void Decline() => Answer(m_rightButton.GetActive() ? m_rightAction : m_leftAction);

    private void Answer(Action? action)
    {
        if (World.Clock.Time < m_askedAt + k_timeToSee)
            return;
        m_myPlayer.OrNull()?.ModalDialogComplete();
        Dismiss();
        // The answer may lead to the next question.
        action?.Invoke();
    }
}
