namespace Brelun.UI;

/// <summary>
/// An on/off button. While on it shows its model's pressed look, or a second model. It switches when the press ends.
/// </summary>
public partial class UIToggle3D : UICaptionedElement3D, I_UIToggle
{
    /// <summary>Whether it is on. Set by the template: the state to start in.</summary>
    [Authored(optional: true)] public bool IsOn;

    [Authored(optional: true)] public UIToggleGroup? m_toggleGroup;

    /// <summary>Model that is shown in place of the normal one while it is on.</summary>
    [Authored(optional: true)] public UI3DModel? m_mySelectedModel;

    /// <summary>A toggle that is on may show the highlight too.</summary>
    [Authored(optional: true)] public bool m_allowHighlightWhenOn;

    /// <summary>A caption that shows only on highlight stays while the toggle is on.</summary>
    [Authored(optional: true)] public bool m_textRemainsVisibleWhenOn = true;

    protected override void OnCreated()
    {
        base.OnCreated();
        SetUpModels();
    }

    protected override void OnStart()
    {
        if (IsOn)
            SetToggleVisual(true);
    }

    protected override void OnDestroyed() => m_toggleGroup.OrNull()?.UnregisterToggle(this);

    public override void Set3DModel(UI3DModel model)
    {
        base.Set3DModel(model);
        SetUpModels();
    }

    public override void ApplyTheme(WindowTheme theme)
    {
        base.ApplyTheme(theme);
        m_mySelectedModel.OrNull()?.ApplyTheme(theme);
    }

    public void SetGroup(UIToggleGroup group)
    {
        m_toggleGroup = group;
        group.RegisterToggle(this);
    }

    public bool IsToggled() => IsOn;

    public virtual void SetToggleVisual(bool isOn)
    {
        IsOn = isOn;
        SetModelClickedState(isOn);
        if (m_mySelectedModel.OrNull() is { } selected)
        {
            selected.SetClickedState(isOn);
            m_myModel.OrNull()?.SceneObject.SetActive(!isOn);
            selected.SceneObject.SetActive(isOn);
        }
        ShowHoverCaption(isOn && m_textRemainsVisibleWhenOn);
    }

    public virtual void SetToggleState(bool isOn, bool performCallbacks)
    {
        if (m_toggleGroup.OrNull() is { } group)
            group.OnToggleClicked(this);
        else
            SetToggleVisual(isOn);
        if (performCallbacks)
            OnClickEvents.Run();
        UIManager.Instance.OrNull()?.PlayClick(Transform.Position);
    }

    protected override void SetLooksOff(bool looksOff)
    {
        base.SetLooksOff(looksOff);
        m_mySelectedModel.OrNull()?.SetLooksOff(looksOff);
    }

    private void SetUpModels()
    {
        m_myModel.OrNull()?.SetAllowHighlightWhenPressed(m_allowHighlightWhenOn);
        m_mySelectedModel.OrNull()?.SetOwner(this);
        m_mySelectedModel.OrNull()?.SetAllowHighlightWhenPressed(m_allowHighlightWhenOn);
        if (m_toggleGroup.IsAlive() && !m_toggleGroup.ToggleIsRegistered(this))
            m_toggleGroup.RegisterToggle(this);
    }
}
