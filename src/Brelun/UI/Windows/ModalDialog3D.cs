namespace Brelun.UI;

/// <summary>A question with two answers. There is one, which everybody uses through the player.</summary>
public sealed partial class ModalDialog3D : UIWindow3D
{
    [Authored] public UIButton3D m_leftButton = null!, m_rightButton = null!;
    [Authored] public UIText3D m_title = null!, m_body = null!;

    private Action? m_leftAction, m_rightAction;
    private Action? m_ask;
    private Action<UICase>? m_showThing;
    private I_User? m_myPlayer;
    private double m_askedAt;
    private bool m_needsAnswer;

    protected override void OnCreated()
    {
        base.OnCreated();
        RememberPlaces();
    }

    /// <summary>Sets who is told when the question is answered.</summary>
    public void SetOwnerPlayer(I_User player) => m_myPlayer = player;

    /// <param name="needsAnswer">It comes up while people write: Esc, which ends that, declines nothing.</param>
    public void Display(string titleText, string bodyText, string leftText, string rightText, Template? leftIcon, Template? rightIcon,
        Action? leftAction, Action? rightAction, bool needsAnswer = false)
    {
        m_ask = () => Display(titleText, bodyText, leftText, rightText, leftIcon, rightIcon, leftAction, rightAction, needsAnswer);
        m_needsAnswer = needsAnswer;
        m_title.SetText(titleText);
        m_body.SetText(bodyText);
        m_leftAction = leftAction;
        m_rightAction = rightAction;
        m_askedAt = World.Clock.Time;
        SetActive(true);
        // Who is only told something has one answer.
        bool isNotice = leftText == rightText;
        m_twoAnswers.SetActive(!isNotice);
        m_oneAnswer.SetActive(isNotice);
        Label(m_leftButton, leftText, leftIcon);
        Label(m_rightButton, rightText, rightIcon);
        Label(m_onlyButton, leftText, leftIcon);
        m_sign.SetText(isNotice ? Icons.Error : Icons.Help);
        m_sign.SetColour(isNotice ? UiStyle.s_honey : UiStyle.s_soft);
        ShowThing(null);
    }

    /// <summary>Remembers the present question when another comes over it. The result asks it once more.</summary>
    internal Action RememberQuestion()
    {
        (Action ask, Action<UICase>? showThing) = (m_ask!, m_showThing);
        return () =>
        {
            ask();
            ShowThing(showThing);
        };
    }

    /// <summary>What it is about.</summary>
    /// <param name="show">Puts it into the case.</param>
    public void ShowThing(Action<UICase>? show)
    {
        m_showThing = show;
        m_case.SceneObject.SetActive(show is not null);
        show?.Invoke(m_case);
        Fit(show is not null);
    }

    public void Dismiss()
    {
        m_leftAction = m_rightAction = null;
        SetActive(false);
    }

    public void LeftButtonPressed() => Answer(m_leftAction);
    public void RightButtonPressed() => Answer(m_rightAction);

    /// <summary>Gives the answer that declines. A notice has only the left one.</summary>
    private void Decline()
    {
        if (!m_needsAnswer)
            Answer(m_twoAnswers.IsActive ? m_rightAction : m_leftAction);
    }

    private void Answer(Action? action)
    {
        // The second half of a double click answers nothing that nobody has read.
        if (World.Clock.Time < m_askedAt + WaysOut.k_doubleClick)
            return;
        Dismiss();
        m_myPlayer.OrNull()?.ModalDialogComplete();
        // The answer may lead to the next question.
        action?.Invoke();
    }
}
