/*
 * Lends two pages, brush size and colour, to the menus that hands wear, and answers what is asked
 * about the brush. BuildEquipment makes both pages, and m_equipment gives them out and takes them
 * back by their ids. The window's stamp and pressure latches first pass a check of what the
 * brush's size allows, then reach the service through the OnBrushEquipment methods.
 */
namespace Brelun.VoxelEditor;

/// <summary>Two pages that hands can wear, and what they ask for.</summary>
public sealed partial class VoxelEditWindow : I_UIContextOptionLender
{
    /// <summary>
    /// These strings serve as context ids for equipping, for the handler and for lending, so all
    /// three must use the same ones.
    /// </summary>
    private const string k_sizePage = "Brush size", k_colourPage = "Colour";

    private HandUIPageBrushSize m_handBrushSize = null!;
    private HandUIPageColorPicker m_handColorPicker = null!;
    private HandUIEquipmentHandler m_equipment = null!;

    /// <summary>The first hand that draws gets the brush's size.</summary>
    public void EquipStartupCHUIs(EditModeHandUIWindow menu) => menu.Equip(this, k_sizePage, emitEquippedText: false);

    public SceneObject? GetContextWithID(object? contextId, I_UIContextOptionBorrower borrower, BPNode bodyPartNode, out Transform? targetTransform)
    {
        targetTransform = null;
        return m_equipment.GetContextWithID(contextId);
    }

    public bool IsContextAvailable(object? contextId) => m_equipment.IsContextAvailable(contextId);
    public void TakeContextMenuBack(SceneObject aContext, object? contextId) => m_equipment.TakeContextMenuBack(aContext, contextId);

    public bool IsBrushDynamicSizeOn() => m_service.GetBrushDynamicSizeEnabled();
    public bool IsBrushDynamicSizeAllowed() => m_service.IsBrushDynamicSizeAllowed();
    public bool GetStampModeEnabled() => m_service.GetStampModeEnabled();
    public bool IsStampModeForced() => m_service.IsStampModeForced();

    /// <summary>A brush that is too large for it says so.</summary>
    internal void OnDynamicSizePressed(UIToggle3D toggle)
    {
        // Only switching on can be refused. Refuse sets the latch back to off before its state is
        // read again below.
        if (toggle.IsToggled() && !IsBrushDynamicSizeAllowed())
            Refuse(toggle, stays: false);
        OnBrushEquipmentSetDynamicSize(toggle.IsToggled());
    }

    internal void OnStampModePressed(UIToggle3D toggle)
    {
        // The reverse case: a forced stamp mode can't be switched off, so the latch is put back to
        // on.
        if (!toggle.IsToggled() && IsStampModeForced())
            Refuse(toggle, stays: true);
        OnBrushEquipmentSetStampMode(toggle.IsToggled());
    }

    private static void Refuse(UIToggle3D toggle, bool stays)
    {
        FloatingTextManager.Instance.OrNull()?.Display("Brush too large", toggle.Transform.Position);
        toggle.SetToggleVisual(stays);
    }

    public void OnBrushEquipmentSetDynamicSize(bool isOn) => m_service.SetBrushDynamicSizeEnabled(isOn);
    public void OnBrushEquipmentSetStampMode(bool isOn) => m_service.SetStampModeEnabled(isOn);

    [Agreed] public void OnBrushEquipmentIncreaseSize() => Brush.Step(1);
    [Agreed] public void OnBrushEquipmentDecreaseSize() => Brush.Step(-1);

    private void BuildEquipment()
    {
        m_handBrushSize = World.Instantiate(HandUIPageBrushSize.Template, SceneObject).Get<HandUIPageBrushSize>()!;
        m_handColorPicker = World.Instantiate(HandUIPageColorPicker.Template, SceneObject).Get<HandUIPageColorPicker>()!;
        m_handBrushSize.SetWindow(this);
        m_handColorPicker.SetWindow(this);
        // The handler receives the pages themselves, so they are instantiated before it.
        m_equipment = new HandUIEquipmentHandler([new(k_sizePage, m_handBrushSize), new(k_colourPage, m_handColorPicker)], Transform);
        // Both sliders lend the size page, because only one of them is visible at a time,
        // depending on the brush.
        UIContextOptionContainer.Lend(m_pointSize, k_sizePage, this);
        UIContextOptionContainer.Lend(m_brushScale, k_sizePage, this);
        UIContextOptionContainer.Lend(m_picker, k_colourPage, this);
    }
}
