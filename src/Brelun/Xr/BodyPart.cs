namespace Brelun.Xr;

/// <summary>
/// One slot of a player's body. It asks the device of its slot every frame and answers for it: where it is, whether
/// it points, which actions began, last or ended.
/// </summary>
[FrameOrder(FrameOrder.BodyParts)]
public partial class BodyPart : Component, I_BodyPartConfigChangedObserver
{
    private readonly Cooldown m_cursorTempDisableTimer = new();
    private readonly Cooldown m_tempSuspendSelectAction = new();

    [Authored] internal BodyPartCursor m_cursor = null!;
    [Authored(optional: true)] private PlayerAvatarHandUI? m_handUI;
    [Authored(optional: true)] private BodyPartUIContextMenuProjectionSource? m_contextMenuProjectionSource;

    private PlayerBodyPartModel? m_model;
    private Player? m_owningPlayer;
    private bool m_isLocal;

    /// <summary>Its slot; <see cref="BPNode.TrackingReference"/> until it belongs to a player.</summary>
    public BPNode m_bodyPartNode { get; private set; } = BPNode.TrackingReference;

    public BodyPartCursor GetCursor() => m_cursor;

    public PlayerAvatarHandUI? GetHandUI() => m_handUI;

    protected override void OnStart()
    {
        if (m_contextMenuProjectionSource.OrNull() is not { } source)
            return;
        source.SetCursor(m_cursor);
        source.SceneObject.SetActive(false);
    }

    protected override void OnFrame() => UpdatePart();

    /// <summary>Puts the part into a slot of the player; without one, takes it out again.</summary>
    public void SetOwningPlayer(Player? aPlayer, BPNode bodypartNode, bool isLocalPlayer)
    {
        m_owningPlayer = aPlayer;
        m_bodyPartNode = bodypartNode;
        m_isLocal = isLocalPlayer;
        if (!isLocalPlayer)
            return;
        if (aPlayer is null)
            Unbind();
        else
            Bind();
    }

    private void Bind()
    {
        UIInputManager.Instance.OrNull()?.RegisterBodyPartForUIInput(this);
        // Others see where one looks.
        if (m_bodyPartNode is BPNode.LeftHand or BPNode.RightHand or BPNode.CenterEye)
            m_model = SpawnModel();
        LoadBodyPartDeviceSpecificParameters();
        BodyPartManager.Instance.AddBodyPartConfigChangeObserver(this);
    }

    private void Unbind()
    {
        UIInputManager.Instance.OrNull()?.UnRegisterBodyPartForUIInput(this);
        BodyPartManager.Instance.OrNull()?.RemoveBodyPartConfigChangeObserver(this);
        TakeBackHandUI();
    }

    public void LoadBodyPartDeviceSpecificParameters()
    {
        BodyPartManager.Instance.GetCursorConfig(m_bodyPartNode, out BodyPartCursorConfig config);
        m_cursor.Transform.SetLocalPose(config.localPositionOffset, config.localRotationOffset);
        m_cursor.ConfigureWith(config);
        PlaceHandUI();
        m_contextMenuProjectionSource.OrNull()?.Transform.SetLocalPose(config.localPositionOffset, config.localRotationOffset);
        m_model.OrNull()?.ConfigureWith(m_bodyPartNode);
    }

    public void BodyPartConfigChanged(BPNode node)
    {
        if (node == m_bodyPartNode)
            LoadBodyPartDeviceSpecificParameters();
    }

    public void BodyPartInputTypeChanged(BPNode node)
    {
        if (node == m_bodyPartNode)
            m_model.OrNull()?.BodyPartInputTypeChangedLocal();
    }

    public bool GetActiveState() => SceneObject.IsActive;

    public void SetActiveState(bool isActive)
    {
        IsEnabled = true;
        if (m_isLocal)
            m_model.OrNull()?.SetActiveState(isActive);
        if (SceneObject.IsActive == isActive)
            return;
        if (!isActive)
            ClearSimulatedPresses();
        if (m_isLocal)
            m_cursor.BodyPartActiveStateChanging(isActive);
        SceneObject.SetActive(isActive);
        m_handUI.OrNull()?.SceneObject.SetActive(isActive);
    }

    /// <summary>Brings pose, ray and pointer focus to this very moment, for whoever just moved the part.</summary>
    public void ForceUpdate()
    {
        UpdatePart();
        m_cursor.UpdateCursor();
        UIInputManager.Instance.OrNull()?.UpdateInput(m_bodyPartNode);
    }

    /// <summary>Keeps the gaze ray current while hands have taken over from it.</summary>
    public void DisabledUpdate()
    {
        if (SceneObject.IsActive)
        {
            Log.Error("why is DisabledUpdate called when we are active?");
            return;
        }
        if (m_bodyPartNode != BPNode.CenterEye)
        {
            Log.Error("why is DisabledUpdate called with a body part different than CenterEye?");
            return;
        }
        Transform.SetPose(GetPosition(), GetRotation());
        m_cursor.UpdateNoRaycast();
    }

    private void UpdatePart()
    {
        if (!m_isLocal)
            return;
        Transform.SetPose(GetPosition(), GetRotation());
        m_cursor.Pointer = Devices.GetPointer(m_bodyPartNode);
        AdvanceSimulatedPresses();
        if (GetActionStart(BPAction.Menu))
            m_owningPlayer.OrNull()?.MenuButtonPress(m_bodyPartNode);
    }
}
