/*
 * Passes what is set on the window's controls on to the voxel service. Most handlers are one step:
 * read the control, call the service with its value. The panel buttons, copying and colour
 * adjustment also change which plate is shown, through ShowPlate and SetToSpecialModeState in the
 * window's main part. Handlers rely on m_service, so SetBuilder must have run first.
 */
namespace Brelun.VoxelEditor;

/// <summary>What the buttons do that choose no tool, brush or colour.</summary>
public sealed partial class VoxelEditWindow
{
    private void OnPanelPicked()
    {
        // Ending a special mode shows the brushes, and chooses their button.
        SceneObject picked = m_panels.GetActiveToggleIndex() == 1 ? m_settingsPlate : m_homePlate;
        CancelSpecialMode();
        ResetWindowTitleText();
        ShowPlate(picked);
    }

    private void ScanPressed()
    {
        if (m_service.IsScanning())
            m_service.StopScanning();
        else
            m_service.StartScanning();
    }

    private void OnColliderChanged()
    {
        m_service.SetCollisionMode(m_collider.GetCollisionMode());
        m_collider.WarnOfExactCollider();
    }

    private void OnAproxColliderLODChanged() => m_service.SetApproximateColliderLOD(m_collider.GetAproxColliderLOD());

    private void OnMeshingChanged()
    {
        m_service.SetVoxelMeshingMode(m_meshing.GetMeshingMode());
        // Reads everything back from the service, so the controls show what it holds after the
        // change of meshing.
        RefreshUI();
    }

    private void OnSelfShadingChanged() => m_service.SetSelfShading(m_meshing.GetSelfShadingIntensity());
    private void OnMaterialChanged() => m_service.SetMaterial(m_material.GetSelectedMaterialIndex());
    private void GridPressed() => m_service.SetGridEnabled(m_grid.IsToggled());

    private void BrushSnapTogglePressed()
    {
        m_service.SetBrushSnapEnabled(m_snap.IsToggled());
        // Kept in the settings as well, where SetBuilder reads it to restore the toggle and the
        // service.
        GameSettings.Instance.SetVoxelBrushSnapMode(m_snap.IsToggled());
    }

    private void ResizeToOnePressed() => m_service.ResizeVolumeTo(1);
    private void ModelScaleOnePressed() => m_service.ResetModelScale(1);

    private void CopyPressed() => SetToSpecialModeState(SpecialMode.COPY);

    private void OnAdjustColorsPressed()
    {
        // Comes before the mode begins, so that adjusting starts from 1, 1 and 0 and not from
        // values left by an earlier round.
        ShowNeutralAdjustment();
        SetToSpecialModeState(SpecialMode.ADJUST_COLORS);
    }

    private void OnApplyAdjustColorsPressed()
    {
        m_service.AdjustColorsToWholeVolume();
        // The sliders go back to neutral only after the service has applied them; the other way
        // round it would apply 1, 1 and 0.
        ShowNeutralAdjustment();
    }

    private void OnAdjustmentChanged() => m_service.SetAdjustment(m_brightness.GetValue(), m_saturation.GetValue(), m_hue.GetValue());

    private void ShowNeutralAdjustment()
    {
        m_brightness.SetValueVisual(1);
        m_saturation.SetValueVisual(1);
        m_hue.SetValueVisual(0);
        OnAdjustmentChanged();
    }

    private void ClosePressed() => m_service.QuitServiceRequest();
}
