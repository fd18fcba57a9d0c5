/*
 * Ties the brush controls to the brush that the service holds. ShowBrush carries the brush's state
 * into the controls, while the slider and toggle handlers carry the user's changes back. Switching
 * between the round and the own brush runs through BrushOptionChanged, which leaves any special
 * mode, makes the shape fit and refreshes options and preview. The active toggle of m_brushOptions
 * decides which of the two brushes the controls speak of.
 */
using Brelun.VoxelEngine;

namespace Brelun.VoxelEditor;

/// <summary>Shapes, brushes and what belongs to each of them.</summary>
public sealed partial class VoxelEditWindow
{
    /// <summary>What one can choose between below the palette, in the order of the buttons.</summary>
    private enum BrushOption { Round, Own }

    public bool IsOnCustomBrushMode() => m_brushOptions.GetActiveToggleIndex() == (int)BrushOption.Own;
    private BrushChoice Brush => m_service.Brush;

    private void ShowBrush()
    {
        m_pointSize.SetValueVisual(Brush.Size);
        m_brushScale.SetValueVisual(Brush.OwnScale);
        m_colorMix.SetToggleVisual(Brush.BlendMode == ColorBlendMode.MULTIPLY);
        m_snap.SetToggleVisual(Brush.Snaps);
        // The own brush shows its scale with at most two decimals and a point in any culture, such
        // as 1.25 or 1; the round one shows its whole size.
        m_handBrushSize.UpdateText(IsOnCustomBrushMode() ? FormattableString.Invariant($"{Brush.OwnScale:0.##}") : $"{Brush.Size}");
        m_handBrushSize.BrushModeOptionsChanged();
        // Both option groups have their own pair of latches, so both are updated, even the hidden
        // ones.
        foreach (UIToggle3D toggle in m_stampMode)
            toggle.SetToggleVisual(GetStampModeEnabled());
        foreach (UIToggle3D toggle in m_dynamicSize)
            toggle.SetToggleVisual(IsBrushDynamicSizeOn());
        m_brushPreview.Show(Brush);
    }

    /// <summary>There is a new brush of the user's own, or it is being changed.</summary>
    private void TakeOwnBrush()
    {
        // A brush that is ready but has no active voxels can't be saved or switched to.
        bool isAvailable = Brush.Own.IsReady() && Brush.Own.GetActiveVoxelCount() > 0;
        m_saveBrush.SetInteractionEnabled(isAvailable);
        // A finished copy ends copy mode and turns straight to the brush it made.
        if (isAvailable && m_specialMode == SpecialMode.COPY)
        {
            CancelSpecialMode();
            SetToCustomBrushMode();
        }
        if (isAvailable)
            Brush.SetOwnScale(1);
    }

    public void SetToCustomBrushMode() => m_brushOptions.SetActiveToggleByIndex((int)BrushOption.Own);

    /// <summary>The brush's own way of lying in the hand.</summary>
    public void LoadCustomBrushGrabOrientation()
    {
        if (IsOnCustomBrushMode())
            m_service.SetCurrentBrushOrientation(Vector3.UnitZ, Vector3.UnitY, m_service.GetCustomBrush().GetBrushOrientation());
    }

    public void SetCustomBrushOrientation(Vector3 forward, Vector3 up, Quaternion referenceRotation)
    {
        // Stored relative to the frame of forward and up, so it holds however that frame is turned
        // later. If the reference equals the look rotation itself, the stored value is the
        // identity.
        m_service.GetCustomBrush().SetBrushOrientation(Rotation.LookRotation(forward, up).Inverse() * referenceRotation);
        m_service.SetCurrentBrushOrientation(forward, up, referenceRotation);
    }

    private void LoadCustomBrushComplete()
    {
        HandleBrushInventoryPanelDone();
        LoadCustomBrushGrabOrientation();
    }

    /// <summary>Comes back from the brushes that are kept.</summary>
    public void HandleBrushInventoryPanelDone()
    {
        // Loading a brush also ends here; without this check it would throw the user out of
        // whatever other plate is showing.
        if (!m_inventoryPage.SceneObject.IsActive)
            return;
        ResetWindowTitleText();
        ShowPlate(m_homePlate);
    }

    public void SetWindowTitleText(string text) => m_titleText.SetText(text);
    public void ResetWindowTitleText() => m_titleText.SetText(k_title);

    private void OnShapePicked()
    {
        ShowShapeOptions();
        SetShapeAndOperationModes();
    }

    private void BrushOptionChanged()
    {
        // Copying or adjusting would otherwise go on while the controls already show another
        // brush.
        CancelSpecialMode();
        bool isOwn = IsOnCustomBrushMode();
        // Boxes and spheres know no brush.
        if (isOwn && !Shape.UsesBrush)
            m_shapes.SetToggleVisualByIndex((int)ShapeMode.SHAPE_POINT);
        m_brushPreview.SetCanChangeOrientation(isOwn);
        ShowShapeOptions();
        if (!isOwn)
            m_service.SetBrushType(useCustom: false);
        LoadCustomBrushGrabOrientation();
        SetShapeAndOperationModes();
        ShowBrush();
    }

    private void ShowShapeOptions()
    {
        // At most one group is visible: round options, own options, or the help of a shape that
        // uses no brush.
        m_pointOptions.SetActive(Shape.UsesBrush && !IsOnCustomBrushMode());
        m_customOptions.SetActive(Shape.UsesBrush && IsOnCustomBrushMode());
        // Help is found by name, so the names of the groups must stay equal to those of the
        // shapes.
        foreach (SceneObject help in m_shapeHelp)
            help.SetActive(help.Name == Shape.Name);
    }

    /// <summary>
    /// Rounds to the nearest whole size, 3.6 to 4; an exact half goes to the even neighbour, 2.5 to
    /// 2.
    /// </summary>
    private void OnPointBrushSizeChanged() => Brush.SetSize((int)MathF.Round(m_pointSize.GetValue()));
    private void OnBrushScaleChanged() => Brush.SetOwnScale(m_brushScale.GetValue());

    private void BrushBlendModeChanged() => m_service.ChangeCustomBrushBlendMode(m_colorMix.IsToggled() ? ColorBlendMode.MULTIPLY : ColorBlendMode.NONE);

    private void SaveCustomBrushPressed()
    {
        ShowPlate(m_inventoryPage.SceneObject);
        // The page is already open at this point, so a brush that isn't ready leaves it showing
        // with nothing saved.
        if (m_service.GetCustomBrush().IsReady())
            m_inventoryPage.SavePressed(m_service.GetCustomBrush());
        else
            Log.Error("Got save brush but the clipboard wasn't ready");
    }

    private void LoadCustomBrushPressed()
    {
        ShowPlate(m_inventoryPage.SceneObject);
        m_inventoryPage.LoadPressed();
    }
}
