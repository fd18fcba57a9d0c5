namespace Brelun.UI;

/// <summary>
/// The one keyboard. Folded, it is a button at the end of the field that it types into. Its keys hang below the field's
/// window, and show the text as it is typed.
/// </summary>
public sealed partial class UIKeyboard : UIAttachment
{
    private const float k_timeForCapsLock = 1.5f;

    [Authored] public SceneObject m_lettersLayout = null!, m_symbolsLayout = null!;
    [Authored] public UIToggle3D m_shiftButton = null!, m_layoutSwitchToggle = null!;
    [Authored] public SceneObject m_enterButton = null!, m_clearButton = null!;

    /// <summary>What stands in the place of the Enter key where that has no use.</summary>
    [Authored] public SceneObject m_enterReplacements = null!;

    /// <summary>Holds the keys. The device sets its scale.</summary>
    [Authored] public SceneObject m_myPivot = null!;

    /// <summary>Size of the plate with the keys.</summary>
    [Authored] public Vector2 m_size;

    /// <summary>Among the keys: here lies the text while it is being typed.</summary>
    [Authored] public SceneObject m_inputPlace = null!;

    [Authored] public float m_inputWidth;

    /// <summary>Leads back to the text field from a keyboard that was moved away.</summary>
    [Authored] public LaserPointerArrow m_laserPointer = null!;

    private readonly Cooldown m_enterCapsLockModeTimer = new();
    private List<UIKeyboardButton3D> m_buttons = [];
    private I_KeyboardInputReceiver? m_currentReceiver;
    private Transform? m_currentDetachableContainer;
    private bool m_isOnCapsLockMode;

    /// <summary>Room for the text that is being typed.</summary>
    public float InputWidth => m_inputWidth;

    /// <summary>Nothing is typed yet, or all of it was deleted.</summary>
    internal bool IsFieldEmpty => Receiver?.CanBeCleared() == false;

    private I_KeyboardInputReceiver? Receiver => m_currentReceiver.OrNull();

    /// <summary>Whether the user types on real keys: who has bare hands or a game controller has laid them aside.</summary>
    internal bool HasRealKeys =>
        !World.Desk.HasGamepad && Device is not { hasRealKeyboard: false } && GameSettings.Instance.OrNull()?.GetHandTrackingEnabled() != true;

    private static DeviceConfiguration? Device => DeviceManager.Instance.OrNull()?.GetDeviceConfiguration();

    protected override void OnCreated()
    {
        base.OnCreated();
        m_buttons = SceneObject.GetAllBelow<UIKeyboardButton3D>(inactiveToo: true);
        foreach (UIKeyboardButton3D button in m_buttons)
            button.SetOwner(this);
        m_myPivot.Transform.LocalScale = new Vector3(Device?.keyboardScale ?? 1);
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        if (Receiver is not { } receiver)
            return;
        if (m_laserPointer.SceneObject.IsActive)
            m_laserPointer.PointAt(receiver.GetDetachedModeCableLocationWorldPosition());
        if (!IsFolded && m_currentDetachableContainer is { } container && container.SceneObject.IsAlive())
            container.SetPose(m_inputPlace.Transform.Position, m_inputPlace.Transform.Rotation);
    }

    public override void OnBeforeInteractionBeginLocal()
    {
        base.OnBeforeInteractionBeginLocal();
        if (Receiver is not { } receiver)
            return;
        m_laserPointer.SceneObject.SetActive(true);
        m_laserPointer.PointAt(receiver.GetDetachedModeCableLocationWorldPosition());
    }

    [Agreed]
    public I_KeyboardInputReceiver? GetReceiverConnectedTo() => Receiver;

    /// <summary>
    /// Whether it types into this receiver, which may be just being destroyed: it has to be let go, or all keys would go
    /// on typing.
    /// </summary>
    internal bool Serves(I_KeyboardInputReceiver receiver) => ReferenceEquals(m_currentReceiver, receiver);

    /// <summary>Lets the keys write for somebody. Called by the interface manager, which also shows the keyboard.</summary>
    public void ConnectToReceiver(I_KeyboardInputReceiver aReceiver)
    {
        if (!aReceiver.IsAlive())
        {
            Log.Error("keyboard receiver was null!");
            return;
        }
        DisconnectReceiver();
        m_currentReceiver = aReceiver;
        World.Text.Receiver = this;
        m_enterButton.SetActive(aReceiver.UsesEnterKey());
        m_enterReplacements.SetActive(!aReceiver.UsesEnterKey());
        m_shiftButton.SetToggleVisual(false);
        SetKeysShiftState(false);
        m_isOnCapsLockMode = false;
        SwitchToLayout(letters: aReceiver.GetDesiredKeyboardLayout() != UI_KEYBOARD_TYPE.NUMBERS);
        RefreshClearButton();
        SetAttachmentTransform(aReceiver.GetAttachmentTransform());
        Fold(!m_areKeysWanted && HasRealKeys);
        aReceiver.OnKeyboardConnected(this);
        m_currentDetachableContainer = aReceiver.GetDetachableInputContainer();
    }

    /// <summary>Ends writing. Called by the interface manager, which also hides the keyboard.</summary>
    public void DisconnectReceiver()
    {
        I_KeyboardInputReceiver? receiver = Receiver;
        Transform? container = m_currentDetachableContainer;
        m_currentReceiver = null;
        m_currentDetachableContainer = null;
        if (World.Text.Receiver == this)
            World.Text.Receiver = null;
        ResetAttachment();
        m_laserPointer.SceneObject.SetActive(false);
        if (receiver is null)
            return;
        if (container is not null && container.SceneObject.IsAlive())
            receiver.TakeBackDetachableInputContainer(container);
        receiver.OnKeyboardDisconnected();
    }

    /// <summary>Ends the typing when the user has pressed elsewhere.</summary>
    internal void NotePress(SceneObject? pressed)
    {
        if (pressed is null || !pressed.IsBelow(SceneObject) && !(Receiver is Component field && pressed.IsBelow(field.SceneObject)))
            CloseRequest();
    }

    public void CloseRequest() => Receiver?.OnKeyboardCloseRequest();
}
