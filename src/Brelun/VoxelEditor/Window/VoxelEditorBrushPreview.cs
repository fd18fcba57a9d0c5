/*
 * Shows the current brush as a small spinning cursor and lets a pointer set the direction of the
 * user's own brush. InitializeWith must run first, as it creates the cursor that Show, SetColour
 * and OnFrame use. Pointing stops the spin and, if turning is allowed, brings a hint and lets the
 * arrow follow the hand; a click sends the new orientation to the window or the service. Leaving
 * puts the arrow back to the stored orientation and restarts the spin after a pause.
 */
namespace Brelun.VoxelEditor;

/// <summary>
/// The present brush, turning slowly. The user's own can be turned in the hand: it takes the direction from which it is
/// pointed at and clicked.
/// </summary>
public sealed partial class VoxelEditorBrushPreview : UIElement3D, I_OnPointerUpdate
{
    /// <summary>Longest side of the preview.</summary>
    private const float k_previewSize = 0.034f;

    private const float k_degreesPerSecond = 30;
    private const float k_spinsAgainAfter = 3;

    [Authored] public SceneObject m_orientationIndicator = null!;
    [Authored] public SceneObject m_cursorParent = null!;

    private readonly Cooldown m_spinCooldown = new();
    private VoxelEditCursor m_myCursor = null!;
    private VoxelEditWindow m_editWindow = null!;
    private VoxelEditorService m_voxelEditorService = null!;
    /// <summary>
    /// The arrow's settled rotation. Following the hand doesn't change it, so OnPointerExit can
    /// return to it.
    /// </summary>
    private Quaternion m_currentCursorOrientation = Quaternion.Identity;
    private SceneObject? m_hint;
    private bool m_isSpinning;
    private bool m_canChangeOrientation;
    /// <summary>
    /// The part that entered last; position updates don't say which part they come from.
    /// </summary>
    private BPNode m_pointingPart;

    public void InitializeWith(VoxelEditWindow window, VoxelEditorService service)
    {
        (m_editWindow, m_voxelEditorService) = (window, service);
        m_myCursor = World.Instantiate(VoxelEditCursor.Template, m_cursorParent).Get<VoxelEditCursor>()!;
        m_myCursor.SceneObject.Name = "Brush Preview Cursor ";
        m_myCursor.SetRaycastStatus(false);
        m_myCursor.m_centerCircle.IsEnabled = false;
        m_myCursor.SetController(null);
        m_myCursor.SetCursorForScale(Vector3.One);
        // As a child of the cursor, the arrow spins with the brush and keeps its direction
        // relative to it.
        m_orientationIndicator.SetParent(m_myCursor.SceneObject, keepWorldPose: false);
        // Applies the stored flag to the arrow, which stays hidden until turning has been allowed.
        SetCanChangeOrientation(m_canChangeOrientation);
        m_isSpinning = true;
    }

    internal void SetColour(Colour colour) => m_myCursor.SetCursorColor(colour);

    /// <summary>Shows a brush at its size, whatever its voxels' number.</summary>
    internal void Show(BrushChoice brush)
    {
        m_myCursor.SetBrush(brush.Current, offsetEvenSizes: false);
        m_myCursor.SetBlendMode(brush.BlendMode);
        // Inverted, because the arrow shows the hand as seen from the brush, while a click by
        // mouse hands over the brush as seen from the hand.
        CursorOrientationChanged(brush.Orientation.Inverse());
        Transform cursor = m_myCursor.Transform;
        Vector3 size = m_myCursor.m_cursorModel.Mesh?.Bounds.Size ?? default;
        // Fits the longest side to 0.034: a mesh 0.17 long gets the scale 0.2. Without a mesh, or
        // with an empty one, 0.01 avoids a division by zero.
        float longest = MathF.Max(size.X, MathF.Max(size.Y, size.Z)), scale = longest > 0 ? k_previewSize / longest : 0.01f;
        cursor.LocalScale = new Vector3(scale);
        // Cancels the cursor's scale, 5 against 0.2, so the arrow is equally long for small and
        // large brushes.
        m_orientationIndicator.Transform.LocalScale = new Vector3(1 / scale);
    }

    public void CursorOrientationChanged(Quaternion orientation)
    {
        m_currentCursorOrientation = orientation;
        m_orientationIndicator.Transform.LocalRotation = orientation;
    }

    public void SetCanChangeOrientation(bool canChange)
    {
        m_canChangeOrientation = canChange;
        m_orientationIndicator.SetActive(canChange);
    }

    private void ShowHint()
    {
        m_hint = World.Instantiate(Ui.WholeCaptionTemplate, SceneObject);
        m_hint.Transform.LocalPosition = new Vector3(0, -k_hollow - UiStyle.k_tagHeight / 2 - UiStyle.k_belowWidget, -UiStyle.k_popupLift);
        // With a mouse the brush is turned on the preview itself, with a hand it is held from
        // where one points; the words differ accordingly.
        m_hint.Get<UITag>()!.SetText(m_voxelEditorService.IsDrawnByMouse ? "Press: turn your brush" : "Press: hold it from here");
    }

    private void HideHint()
    {
        m_hint.OrNull()?.Destroy();
        m_hint = null;
    }

    protected override void OnDisabled()
    {
        // Takes the hint away even if the preview is disabled while it is still pointed at.
        HideHint();
        base.OnDisabled();
    }

    protected override void OnFrame()
    {
        // Scaled by frame time, so a full turn takes 12 seconds at any frame rate. It turns about
        // the cursor's own Y axis.
        if (m_isSpinning && !m_spinCooldown.IsOnCooldown())
            m_myCursor.Transform.LocalRotation *= Rotation.FromEuler(0, k_degreesPerSecond * World.Clock.Delta, 0);
    }

    public override void OnPointerEnter(BodyPartPointerEventData eventData)
    {
        base.OnPointerEnter(eventData);
        m_isSpinning = false;
        m_pointingPart = eventData.m_bodyPart;
        if (m_canChangeOrientation)
            ShowHint();
    }

    public override void OnPointerExit(BodyPartPointerEventData eventData)
    {
        base.OnPointerExit(eventData);
        HideHint();
        m_isSpinning = true;
        // The flag alone would resume at once; the cooldown holds the brush still for three more
        // seconds.
        m_spinCooldown.StartCooldown(k_spinsAgainAfter);
        // Drops the direction the arrow took from the hand while it was pointed at.
        CursorOrientationChanged(m_currentCursorOrientation);
    }

    public void OnPointerPositionUpdate(Vector3 worldPosition)
    {
        // Only for hands, as the mouse doesn't turn the brush by its direction. If the service has
        // no rotation for the part, the arrow stays where it was.
        if (m_canChangeOrientation && !m_voxelEditorService.IsDrawnByMouse
            && m_voxelEditorService.GetDrawCursorOriginAndRotation(m_pointingPart, out Quaternion hand, out _))
            m_orientationIndicator.Transform.LocalRotation = m_myCursor.Transform.Rotation.Inverse() * hand;
    }

    public override void OnPointerClick(BodyPartPointerEventData eventData)
    {
        base.OnPointerClick(eventData);
        // Uses the part that clicked, which needn't be the one that entered last. Without a
        // rotation for it nothing is set, and no message appears.
        if (!m_canChangeOrientation || !m_voxelEditorService.GetDrawCursorOriginAndRotation(eventData.m_bodyPart, out Quaternion hand, out _))
            return;
        // A mouse doesn't turn the hand: whatever it pointed out would be askew.
        if (m_voxelEditorService.IsDrawnByMouse)
            m_voxelEditorService.Brush.Turn(hand.Inverse() * m_myCursor.Transform.Rotation);
        else
            m_editWindow.SetCustomBrushOrientation(hand.Rotate(Vector3.UnitZ), hand.Rotate(Vector3.UnitY), m_myCursor.Transform.Rotation);
        FloatingTextManager.Instance.OrNull()?.Display("Brush orientation<br>set", Transform.Position + new Vector3(0, 0.025f, 0));
    }
}
