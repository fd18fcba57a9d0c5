namespace Brelun.UI;

/// <summary>
/// Keeps one of its toggles on. A toggle's index is its place in the order of registration; a chosen index waits until
/// its toggle exists.
/// </summary>
public partial class UIToggleGroup : Component, I_UIToggleGroup, I_UIElement
{
    /// <summary>Mirrors this group's choice by index.</summary>
    [Authored(optional: true)] public UIToggleGroup? m_twinToggleGroup;

    /// <summary>Toggles that are registered first and in this order.</summary>
    [Authored(optional: true)] public List<UIToggle3D> m_togglesToPreregister = [];

    /// <summary>A member was picked.</summary>
    public readonly ListenerList OnTogglePressedEvents = new();

    private readonly List<I_UIToggle> m_toggles = [];
    private int m_pendingToggleIdx = -1;
    private bool m_initialized;

    protected override void OnCreated() => ForceInitialize();

    protected override void OnStart()
    {
        if (m_pendingToggleIdx >= 0)
            SetToggleVisualByIndex(m_pendingToggleIdx);
        m_pendingToggleIdx = -1;
    }

    public void ForceInitialize()
    {
        if (m_initialized)
            return;
        m_initialized = true;
        if (m_twinToggleGroup == this)
        {
            Log.Error("You set my twin toggle as myself!");
            m_twinToggleGroup = null;
        }
        foreach (UIToggle3D toggle in m_togglesToPreregister)
            RegisterToggle(toggle);
    }

    public virtual void RegisterToggle(I_UIToggle toggle)
    {
        // A toggle may be created before its group: the preset ones still come first.
        ForceInitialize();
        if (!ToggleIsRegistered(toggle))
            m_toggles.Add(toggle);
        else if (!m_togglesToPreregister.Contains(toggle))
            Log.Error("toggle registered twice!");
    }

    public virtual void UnregisterToggle(I_UIToggle toggle)
    {
        if (!m_toggles.Remove(toggle))
            Log.Error("Toggle not registered with group!");
        else if (toggle is UIToggle3D member)
            m_togglesToPreregister.Remove(member);
    }

    public bool ToggleIsRegistered(I_UIToggle toggle) => m_toggles.Contains(toggle);

    public virtual void SetActive(bool value) => SceneObject.SetActive(value);
    public virtual bool GetActive() => SceneObject.IsActive;
    public SceneObject GetSceneObject() => SceneObject;
    public void SetInteractionEnabled(bool isEnabled) => throw new NotSupportedException("Ask the toggles of the group");
    public Rect GetRect() => throw new NotSupportedException("A toggle group has no rectangle");
}
