namespace Brelun.UI;

/// <summary>
/// The one keyboard. It stands at whatever it types into, and carries that text with it when the user moves it away.
/// </summary>
public sealed partial class UIKeyboard : UIAttachment
{
    private const float k_timeForCapsLock = 1.5f;

    /// <summary>The keys stand this far before the text field, clear of what surrounds it.</summary>
    private const float k_distanceFromField = 0.015f;

    [Authored] public SceneObject m_lettersLayout = null!, m_symbolsLayout = null!;
    [Authored] public UIToggle3D m_shiftButton = null!, m_layoutSwitchToggle = null!;
    [Authored] public SceneObject m_enterButton = null!, m_clearButton = null!;

    /// <summary>In the place of the Enter key where that has no use.</summary>
    [Authored] public SceneObject m_enterReplacements = null!;

    /// <summary>Holds the keys. The device sets its scale.</summary>
    [Authored] public SceneObject m_myPivot = null!;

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

    private I_KeyboardInputReceiver? Receiver => m_currentReceiver.OrNull();

    protected override void OnCreated()
    {
        base.OnCreated();
        m_buttons = SceneObject.GetAllBelow<UIKeyboardButton3D>(inactiveToo: true);
        foreach (UIKeyboardButton3D button in m_buttons)
            button.SetOwner(this);
        PlaceKeys(DeviceManager.Instance.OrNull()?.GetDeviceConfiguration().keyboardScale ?? 1);
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        if (Receiver is not { } receiver)
            return;
        if (m_laserPointer.SceneObject.IsActive)
            m_laserPointer.PointAt(receiver.GetDetachedModeCableLocationWorldPosition());
        if (m_currentDetachableContainer is { } container && container.SceneObject.IsAlive())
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

    public I_KeyboardInputReceiver? GetReceiverConnectedTo() => Receiver;

    /// <summary>Also one that is just being destroyed: it has to be let go, or all keys would go on typing.</summary>
    internal bool Serves(I_KeyboardInputReceiver receiver) => ReferenceEquals(m_currentReceiver, receiver);

    /// <summary>Called by the interface manager, which also shows the keyboard.</summary>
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
        aReceiver.OnKeyboardConnected(this);
        m_currentDetachableContainer = aReceiver.GetDetachableInputContainer();
    }

    /// <summary>Called by the interface manager, which also hides the keyboard.</summary>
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

    /// <summary>The text's place among them comes to lie right before the field.</summary>
    private void PlaceKeys(float scale)
    {
        Transform keys = m_myPivot.Transform;
        keys.LocalScale = new Vector3(scale);
        Vector3 input = Transform.ToLocalPoint(m_inputPlace.Transform.Position);
        keys.LocalPosition -= new Vector3(input.X, input.Y, k_distanceFromField);
    }

    /// <summary>Whoever presses elsewhere has done with typing.</summary>
    internal void NotePress(SceneObject? pressed)
    {
        if (pressed is null || !pressed.IsBelow(SceneObject) && !(Receiver is Component field && pressed.IsBelow(field.SceneObject)))
            CloseRequest();
    }

    public void CloseRequest() => Receiver?.OnKeyboardCloseRequest();
}
