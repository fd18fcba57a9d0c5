namespace Brelun.UI;

/// <summary>
/// Behaviour of an in-world widget. Its shape is a <see cref="UI3DModel"/> on another object, usually a child, that
/// passes pointer events on to it.
/// </summary>
public partial class UIElement3D : Component, I_UIElementFocuseable, I_UI3DModelOwner
{
    /// <summary>Widgets that are off for a moment only don't flicker.</summary>
    private const float k_timeToLookOff = 0.15f;

    [Authored(optional: true)] public UI3DModel? m_myModel;

    protected override void OnCreated() => m_myModel.OrNull()?.SetOwner(this);

    /// <summary>Takes over another shape and hangs it below the element.</summary>
    public virtual void Set3DModel(UI3DModel model)
    {
        m_myModel = model;
        model.SceneObject.SetParent(SceneObject);
        model.Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        model.Transform.LocalScale = Vector3.One;
        model.SetOwner(this);
    }

    /// <summary>Releases the shape, which stays where it is.</summary>
    public void Clear3DModel()
    {
        m_myModel.OrNull()?.SetHasNoOwner();
        m_myModel = null;
    }

    public virtual void ApplyTheme(WindowTheme theme)
    {
        if (m_myModel.OrNull() is { } model)
            model.ApplyTheme(theme);
        else
            Log.Error("Can't apply theme with no model!");
    }

    public virtual void On3DModelChanged() { }

    public virtual Vector3 GetCenterLocalPosition() =>
        m_myModel.OrNull() is { } model ? Transform.ToLocalPoint(model.GetCenterWorldPosition()) : Vector3.Zero;

    public virtual void SetInteractionEnabled(bool isEnabled)
    {
        m_myModel.OrNull()?.SetInteractionEnabled(isEnabled);
        Cancel(LookOff);
        if (isEnabled)
            SetLooksOff(false);
        else
            After(k_timeToLookOff, LookOff);
    }

    internal bool LooksOff { get; private set; }

    [Agreed]
    public virtual bool GetInteractionEnabled() => m_myModel.OrNull()?.GetInteractionEnabled() ?? false;
    public void SetModelHighligtedState(bool isHighlighted) => m_myModel.OrNull()?.SetHighlightedState(isHighlighted);
    public void SetModelClickedState(bool isClicked) => m_myModel.OrNull()?.SetClickedState(isClicked);

    /// <summary>Whether it is highlighted or pressed.</summary>
    public bool IsBeingFocused() => m_myModel.OrNull() is { } model && (model.GetHighlightedState() || model.GetClickedState());

    public void SetActive(bool value) => SceneObject.SetActive(value);
    public bool GetActive() => SceneObject.IsActive;
    public SceneObject GetSceneObject() => SceneObject;
    public Rect GetRect() => throw new NotSupportedException("A 3D widget has no rectangle: ask its page or window");

    /// <summary>An element wants pointer positions when its own object carries a receiver, which may be itself.</summary>
    public virtual I_OnPointerUpdate? RequiresContinuousCursorPositionUpdates() => Get<I_OnPointerUpdate>();

    public virtual I_UIContextOptionContainer? GetContextOptionContainer() => Get<I_UIContextOptionContainer>();

    /// <summary>Draws the widget as switched off, or as usual; what it does stays the same.</summary>
    protected virtual void SetLooksOff(bool looksOff)
    {
        LooksOff = looksOff;
        m_myModel.OrNull()?.SetLooksOff(looksOff);
    }

    private void LookOff() => SetLooksOff(true);
}
