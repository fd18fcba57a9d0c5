/*
 * Converts between the centre of gravity that the service keeps, from -1 to 1 on each axis, and
 * three sliders from 0 to 1, and shows and sends the pin settings. Changes go from the controls to
 * m_owner, and the marker in the preview is moved along with them.
 */
namespace Brelun.PhysicsEditor;

/// <summary>Where the weight lies, and what a pinned thing may still do.</summary>
public sealed partial class PhysicsEditorServiceEditPanel
{
    private const float k_refreshAfter = 0.1f;

    private Vector3 CenterOfGravity => new(Array.ConvertAll(m_centerOfGravitySliders, slider => slider.GetValue()));

    public void ScanModel(SceneObject model) => m_balance.Scan(model, UpdatePreviewModelCGMarker);

    public void UpdatePreviewModelCGMarker() => m_balance.Mark(CenterOfGravity);

    public void RefreshPinConstraints()
    {
        bool isPinned = m_owner.GetPinConstraints(out bool blockX, out bool blockY, out bool blockZ);
        m_pinContraintToggle.SetToggleVisual(isPinned);
        m_pinEnabledContent.SetActive(isPinned);
        // The service stores blocked axes while the toggles show allowed ones, so the value is
        // turned round here and again in PinConstraintsChanged.
        foreach ((UIToggle3D toggle, bool isBlocked) in m_pinRotationAllowToggles.Zip([blockX, blockY, blockZ]))
            toggle.SetToggleVisual(!isBlocked);
    }

    private void ShowCenterOfGravity()
    {
        // Shifts and halves: -1 becomes 0, 0 becomes 0.5 and 0.5 becomes 0.75.
        // CenterOfGravityChanged does the reverse, 0.75 * 2 - 1 = 0.5, and the two must stay
        // inverse.
        Vector3 center = (m_owner.GetCenterOfGravityNormalized() + Vector3.One) / 2;
        foreach ((int axis, UISlider3D slider) in m_centerOfGravitySliders.Index())
            slider.SetValueVisual(center[axis]);
        UpdatePreviewModelCGMarker();
    }

    private void CenterOfGravityChanged()
    {
        m_owner.SetCenterOfGravityNormalized(CenterOfGravity * 2 - Vector3.One);
        UpdatePreviewModelCGMarker();
    }

    private void ResetCenterOfGravityPressed()
    {
        m_owner.ResetCenterOfGravity();
        After(k_refreshAfter, RefreshUI);
    }

    private void PinConstraintsChanged()
    {
        bool[] isBlocked = Array.ConvertAll(m_pinRotationAllowToggles, toggle => !toggle.IsToggled());
        m_owner.SetPinConstraints(m_pinContraintToggle.IsToggled(), isBlocked[0], isBlocked[1], isBlocked[2]);
    }
}
