/*
 * Keeps a UIToggle3D and two shared values, on and enabled, in step. A local click writes the
 * shared value and then runs Changed; properties that arrive go through OnPropertiesChanged to the
 * callbacks given in the constructor, where Show moves the switch and runs Changed. The values are
 * added on construction, joined in OnCreated, first shared in OnStart and left in OnDestroyed.
 * Members of the interface that the switch can't serve throw.
 */
namespace Brelun.Manipulation;

/// <summary>A switch that stands alike for everybody. The owner of its panel decides.</summary>
public class UIToggle : UICanvasElement, I_UIToggle, I_PropertyClassComponent
{
    private const int k_componentId = 0xDDF1BF;

    [Authored] public UIToggle3D m_myToggle = null!;

    private readonly SharedValues m_shared;
    private readonly SharedValue<bool> m_isOn, m_isEnabled;

    public UIToggle()
    {
        m_shared = new SharedValues(this, isForOwner: true);
        m_isOn = m_shared.Add("Tog", false, isOn => Show(isOn));
        m_isEnabled = m_shared.Add("Ena", true, isEnabled => m_myToggle.SetInteractionEnabled(isEnabled));
    }

    public bool IsToggled() => m_myToggle.IsToggled();

    public void SetToggleVisual(bool isOn)
    {
        // Despite the method's name, this runs Changed too if the switch stood otherwise. The
        // shared value is written only when it differs, so setting the same state again sends
        // nothing new.
        Show(isOn);
        if (m_isOn.Value != isOn)
            m_isOn.Set(isOn);
    }

    public override void SetInteractionEnabled(bool isEnabled)
    {
        m_myToggle.SetInteractionEnabled(isEnabled);
        if (m_isEnabled.Value != isEnabled)
            m_isEnabled.Set(isEnabled);
    }

    public int GetComponentId() => k_componentId;
    public int GetDataModelVersion() => 0;
    public PropertyTable? PerformDataModelConversion(int oldVersion, PropertyTable oldProperties) => throw Unsupported("other format");
    public void OnPropertiesChanged(PropertyTable changed) => m_shared.Take(changed);

    public override Rect GetRect() => throw Unsupported("rectangle");
    public void SetButtonText(string text) => throw Unsupported("text");
    public void SetTextColor(Colour colour) => throw Unsupported("text");
    public Colour GetTextColor() => throw Unsupported("text");
    public void SetTextLocalPosition(Vector3 position) => throw Unsupported("text");
    public void SetToggleState(bool isOn, bool performCallbacks) => throw Unsupported(nameof(SetToggleState));
    public void AddOnClickListener(Action listener) => throw Unsupported("listeners");
    public void AddOnPointerHoverListener(Action listener) => throw Unsupported("listeners");
    public void AddOnPointerEnterListener(Action listener) => throw Unsupported("listeners");
    public void AddOnPointerExitListener(Action listener) => throw Unsupported("listeners");

    protected override void OnCreated()
    {
        if (Get<PropertyClass>() is null)
            SceneObject.Add<PropertyClass>();
        // Before joining, the shared value takes over how the switch stands, in place of the false
        // from the constructor.
        m_isOn.Set(IsToggled());
        m_shared.Join();
        m_myToggle.AddOnClickListener(() =>
        {
            SetToggleVisual(IsToggled());
            // Needed here because the switch has already turned when clicked: Show finds nothing
            // to do and returns before its own call of Changed.
            Changed(IsToggled());
        });
    }

    protected override void OnStart() => m_shared.ShareFirst();
    protected override void OnDestroyed() => m_shared.Leave();

    /// <summary>Called when the switch stands otherwise than before, whoever did it.</summary>
    protected virtual void Changed(bool isOn) { }

    private void Show(bool isOn)
    {
        // Ends the round between switch and shared value, and keeps Changed from running twice for
        // one change.
        if (IsToggled() == isOn)
            return;
        // The switch turns first, so that an override of Changed that asks IsToggled gets the new
        // state.
        m_myToggle.SetToggleVisual(isOn);
        Changed(isOn);
    }
}
