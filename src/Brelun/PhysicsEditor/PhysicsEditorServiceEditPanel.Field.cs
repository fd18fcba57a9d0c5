/*
 * Shows and changes the gravitational field of the thing being edited. RefreshGravitationTab reads
 * the settings from m_owner and decides which controls are seen and whether the field itself is
 * displayed. The popup handlers store their choice and then refresh, while the sliders and the
 * antigravity toggle only store their value, as no other control depends on it.
 */
using Brelun.Physics;

namespace Brelun.PhysicsEditor;

/// <summary>The thing's own gravity. Its reach is seen in the room while this tab is open.</summary>
public sealed partial class PhysicsEditorServiceEditPanel
{
    /// <summary>
    /// Also runs from OnTabPressed and ShowPhysics, so going to another tab switches the display in
    /// the room off again.
    /// </summary>
    public void RefreshGravitationTab()
    {
        ForceField_Type type = m_owner.GetGravitationalFieldType();
        m_gravitationType.SetIndexVisual((int)type);
        m_gravDirection.SetIndexVisual((int)m_owner.GetGravitationalOrientation());
        // A direction is only offered for a flat field.
        m_gravDirectionContent.SetActive(type == ForceField_Type.FLAT);
        m_gravForceType.SetIndexVisual((int)m_owner.GetGravitationalFieldForceType());
        bool isShown = OpenTab == Tab.Field && type != ForceField_Type.NONE;
        // With type NONE the display call is left out altogether; with another type it is made
        // either way, so it can also switch the display off.
        if (type != ForceField_Type.NONE)
            m_owner.SetShowGravitationalField(isShown);
        m_gravitationalContent.SetActive(isShown);
        // The remaining controls lie in the content just hidden, so their values are read only
        // when they can be seen.
        if (!isShown)
            return;
        m_gravReachSlider.SetValueVisual(m_owner.GetGravitationReach());
        m_gravStrengthSlider.SetValueVisual(m_owner.GetGravitationStrength());
        m_antigravityToggle.SetToggleVisual(m_owner.GetIsAntigravityField());
        m_gravDragSlider.SetValueVisual(m_owner.GetGravitationDrag());
        m_gravAngularDragSlider.SetValueVisual(m_owner.GetGravitationAngularDrag());
    }

    private void GravitationTypeChanged()
    {
        // The popup's index is cast straight to the enum, so the choices in AddField must stand in
        // the order of the enum's values.
        m_owner.SetGravitationalFieldType((ForceField_Type)m_gravitationType.GetActiveIndex());
        RefreshGravitationTab();
    }

    private void GravitationForceTypeChanged()
    {
        m_owner.SetGravitationalFieldForceType((ForceField_Force_Type)m_gravForceType.GetActiveIndex());
        RefreshGravitationTab();
    }

    private void GravitationDirectionChanged()
    {
        m_owner.SetGravitationalOrientation((ForceField_Orientation)m_gravDirection.GetActiveIndex());
        RefreshGravitationTab();
    }

    private void GravitationalReachChanged() => m_owner.SetGravitationReach(m_gravReachSlider.GetValue());
    private void GravitationalStrengthChanged() => m_owner.SetGravitationStrength(m_gravStrengthSlider.GetValue());
    private void GravitationalDragChanged() => m_owner.SetGravitationDrag(m_gravDragSlider.GetValue());
    private void GravitationalAngularDragChanged() => m_owner.SetGravitationAngularDrag(m_gravAngularDragSlider.GetValue());
    private void AntigravityPressed() => m_owner.SetIsAntigravityField(m_antigravityToggle.IsToggled());
}
