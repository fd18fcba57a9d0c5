namespace Brelun.UI;

/// <summary>
/// The visible, pointable shape of a widget. Pointer events reach this object, which carries renderer and collider;
/// it passes them on to its owner while interaction is on.
/// </summary>
public partial class UI3DModel : Component, I_UIElement3DHandlers
{
    [Authored(optional: true)] public Material? m_defaultMaterial;
    [Authored(optional: true)] public Material? m_highlightedMaterial;

    /// <summary>Material while it is pressed, or on.</summary>
    [Authored(optional: true)] public Material? m_clickedMaterial;

    /// <summary>Material while it is switched off; by default that of slabs.</summary>
    [Authored(optional: true)] public Material? m_offMaterial;

    private I_UI3DModelOwner? m_myOwner;
    private I_OnPointerUpdate? m_myOwnerCursorUpdateFlag;
    private Renderer? m_myRenderer;
    private bool m_allowHighlightWhenPressed;
    private bool m_isHighlighted;
    private bool m_isBeingPressed;
    private bool m_isInitialized;

    public I_UI3DModelOwner? GetOwner() => m_myOwner;

    protected override void OnCreated() => InitializeOnDemand();

    protected override void OnStart()
    {
        SetStateMaterial();
        m_myOwner.OrNull()?.On3DModelChanged();
    }

    protected override void OnDisabled()
    {
        if (m_highlightedMaterial is not null)
            SetHighlightedState(false);
    }

    protected virtual void Initialize() => m_myRenderer = Get<Renderer>();

    private void InitializeOnDemand()
    {
        if (m_isInitialized)
            return;
        m_isInitialized = true;
        Initialize();
    }

    public virtual void SetOwner(I_UI3DModelOwner owner)
    {
        m_myOwner = owner;
        m_myOwnerCursorUpdateFlag = owner.RequiresContinuousCursorPositionUpdates();
        var receiver = Get<UI3DModelReceiveCursorUpdatesReceiver>();
        if (!m_myOwnerCursorUpdateFlag.IsAlive())
        {
            receiver?.Destroy();
            return;
        }
        if (receiver is null)
            receiver = SceneObject.Add<UI3DModelReceiveCursorUpdatesReceiver>();
        else
            Log.Warning("I was already configured as a UI3DModelReceiveCursorUpdatesReceiver");
        receiver.SetReceiver(this);
    }

    /// <summary>Called when its element has released it: it passes nothing on any more.</summary>
    public void SetHasNoOwner() => m_myOwner = null;

    /// <summary>The middle of the shape, where captions and icons go.</summary>
    public virtual Vector3 GetCenterWorldPosition() => Transform.Position;

    public I_UIContextOptionContainer? GetContextOptionContainer() => m_myOwner.OrNull()?.GetContextOptionContainer();
}
