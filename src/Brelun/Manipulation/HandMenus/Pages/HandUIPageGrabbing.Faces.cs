/*
 * Switches the disc between a face that moves and one that scales. Petals made in OnCreated call
 * Show, which swaps the views and the petals together. The rest of the class reads
 * m_moveView.IsActive to tell what a touch means, so the two views must not both be active.
 */
namespace Brelun.Manipulation;

/// <summary>One face of the disc moves, the other scales.</summary>
public sealed partial class HandUIPageGrabbing
{
    private const float k_loweredFrame = -0.005f;

    [Authored] public SceneObject m_moveView = null!, m_scaleView = null!;
    [Authored] public UIText3D m_scaleText = null!;
    [Authored(optional: true)] public HandUIPageGrabIconIndicator? m_moveCursorIconIndicator, m_scaleCursorIconIndicator;
    [Authored(optional: true)] public Template m_movePetalIconPrefab = HandUIPageGrabbingTouchpad.s_moveIcon;
    [Authored(optional: true)] public Template m_scalePetalIconPrefab = HandUIPageGrabbingTouchpad.s_scaleIcon;
    [Authored(optional: true)] public Template m_optionsPetalIconPrefab = HandUIPageGrabbingTouchpad.s_optionsIcon;

    private UIButton3D m_moveModeButton = null!, m_scaleModeButton = null!, m_optionsButton = null!;
    /// <summary>
    /// True until TakeTarget has asked a target beacon.
    /// </summary>
    private bool m_targetSupportsScale = true;

    protected override void OnCreated()
    {
        // Size and Move share petal place 0, since Show lets at most one of them be seen.
        m_scaleModeButton = AddPetalButton("Size", m_scalePetalIconPrefab, 0, 0);
        m_moveModeButton = AddPetalButton("Move", m_movePetalIconPrefab, 0, 0);
        m_optionsButton = AddPetalButton("Options", m_optionsPetalIconPrefab, 0, 1);
        m_scaleModeButton.AddOnClickListener(SwitchToScalePress);
        m_moveModeButton.AddOnClickListener(SwitchToMovePress);
        m_optionsButton.AddOnClickListener(OnOptionsPressed);
        m_moveModeButton.SetActive(false);
    }

    public void SwitchToMovePress() => Show(isMoving: true);
    public void SwitchToScalePress() => Show(isMoving: false);
    public void OnOptionsPressed() => GetEditModeWindow()?.ShowBeaconContextMenuPressed();

    private void Show(bool isMoving)
    {
        // Comes first, so that a way held on the old face, such as Forward, doesn't go on driving
        // the new one.
        ClearAllActiveButtonStates();
        m_motion = Vector3.Zero;
        m_moveView.SetActive(isMoving);
        m_scaleView.SetActive(!isMoving);
        // If the target can't be scaled, both petals stay hidden and none leads to the scaling
        // face.
        m_moveModeButton.SetActive(!isMoving && m_targetSupportsScale);
        m_scaleModeButton.SetActive(isMoving && m_targetSupportsScale);
    }
}
