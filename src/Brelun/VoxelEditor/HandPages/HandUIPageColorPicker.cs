/*
 * Lets the user choose the active colour from a worn disc, or take it from the model with a petal
 * button. Both ways store the colour in the swatch and then notify the edit window. The swatch is
 * the page's only record of the colour, read through GetActiveColor. The petal exists only while
 * the page is worn.
 */
namespace Brelun.VoxelEditor;

/// <summary>Worn on a hand: a disc of colours, and a petal that takes the colour below the brush.</summary>
public sealed class HandUIPageColorPicker : HandUIPageEquipment
{
    /// <summary>
    /// Also places the swatch: 0.018 * 0.85 = 0.0153 on both axes, about 0.0216 from the middle and
    /// so just beyond the rim.
    /// </summary>
    private const float k_discRadius = 0.018f;

    /// <summary>Place of the colour at the rim of the disc.</summary>
    private static readonly Vector2 s_swatch = new Vector2(1, 1) * k_discRadius * 0.85f;

    private static readonly Template s_pickIcon = IconTemplate.Make("Pick color", Icons.PickColour, UiStyle.k_petalIcon);

    internal static readonly Template Template = EditModeHandUIWindow.Page<HandUIPageColorPicker>("Colour", (page, ui) =>
    {
        // The picker is made inside the group's callback, so that it belongs to the face and is
        // turned with it below.
        SceneObject face = ui.Group("Face", () => page.m_colorPicker = ui.ColourDisc(page.OnPickerClick, k_discRadius));
        page.m_activeColorContainer = ui.Swatch(face, "Active colour", s_swatch);
        face.Transform.LocalEuler = new Vector3(90, 0, 0);
    });

    [Authored] private UIButton3DColorPicker m_colorPicker = null!;
    [Authored] private UIColorContainer m_activeColorContainer = null!;

    /// <summary>
    /// Both ways of choosing a colour report to it, so SetWindow has to come before any press.
    /// </summary>
    private VoxelEditWindow m_mainMenuWindow = null!;
    private UIButton3D? m_colorPickPetalButton;

    internal void SetWindow(VoxelEditWindow window) => m_mainMenuWindow = window;

    public override void EquipToBodypart(BPNode bodyPart, EditModeHandUIWindow windowToCallback)
    {
        base.EquipToBodypart(bodyPart, windowToCallback);
        m_colorPickPetalButton = AddPetalButton("Pick color", s_pickIcon, 0, 0);
        m_colorPickPetalButton.AddOnClickListener(ColorPickerButtonPressed);
    }

    public override void UnequipFromBodypart()
    {
        // Passes over a petal that was never made or is already destroyed.
        if (m_colorPickPetalButton.IsAlive())
            RemovePetal(m_colorPickPetalButton);
        m_colorPickPetalButton = null;
        base.UnequipFromBodypart();
    }

    public void SetUseColor(bool useColor) => m_colorPicker.SetUseColor(useColor);
    public Colour GetActiveColor() => m_activeColorContainer.GetColor();
    /// <summary>
    /// Changes the swatch without notifying the window, so a colour set from outside does not come
    /// back as a user's choice.
    /// </summary>
    public void SetActiveColor(Colour colour) => m_activeColorContainer.SetColor(colour);

    public void OnPickerClick()
    {
        // Stored before the window is told, so that GetActiveColor already returns the new colour
        // during that call.
        SetActiveColor(m_colorPicker.GetPickedColor());
        m_mainMenuWindow.OnHandColorPickerChanged();
    }

    public void ColorPickerButtonPressed()
    {
        // When the hand finds no colour, the swatch keeps its old one and the window is not
        // notified.
        if (!m_mainMenuWindow.GetColorSelectedByHand(m_equipedOnBodypart, out Colour colour))
            return;
        SetActiveColor(colour);
        m_mainMenuWindow.OnHandColorPickerChanged();
    }
}
