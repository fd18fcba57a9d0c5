/*
 * Builds the text editor's window from top to bottom and stores its widgets in the panel's fields,
 * which the panel's other methods read and fill. Each widget calls a method of the panel, which
 * passes the value on to m_owner. That is null until SetOwner has run, so the owner must be set
 * before anybody uses the window.
 */
namespace Brelun.Content;

public sealed partial class TextEditorControlPanel
{
    private const float k_width = 0.236f;
    private const float k_fontNameWidth = 0.05f;
    private const float k_fontSampleSize = 0.0072f;

    /// <summary>Texts of other sizes keep them until somebody moves the slider. In millimetres.</summary>
    private const float k_smallestLetters = 5, k_largestLetters = 150, k_thinnestLetters = 1, k_thickestLetters = 100;

    /// <summary>Right of the window, over what stands before the user.</summary>
    private static readonly Vector3 s_newTextPlace = new(0.42f, 0.03f, 0.05f);

    [Authored] private LaserPointerArrow m_laserPointer = null!;
    [Authored] private UIInputTextField m_textInputField = null!;
    [Authored] private UISlider3D m_sizeSlider = null!, m_depthSlider = null!;
    [Authored] private UIToggleGroup m_fontToggleGroup = null!;
    [Authored] private UIText3D m_fontText = null!;
    [Authored] private UIColorPickerPopup m_frontColorPicker = null!, m_sideColorPicker = null!;
    [Authored] private MaterialSelectWidget m_materialWidget = null!;
    [Authored] private ColliderModeSelect m_colliderWidget = null!;
    [Authored] private SceneObject m_newItemSpawnTransform = null!;

    internal static readonly Template Template = Ui.Window<TextEditorControlPanel>("Text", theme: 1, (panel, ui) =>
    {
        // The owner is looked up at the click and not while the window is built, when there is
        // none yet.
        ui.Frame("Edit Text", k_width, () => panel.m_owner!.QuitServiceRequest());
        panel.m_textInputField = ui.TextField("Write something", panel.OnTextChanged, lines: 3);
        panel.m_textInputField.m_allowMultiline = panel.m_textInputField.m_holdsMarkup = true;
        panel.m_textInputField.m_characterLimit = TextNetworkObject.k_longestText;
        // The same method as for the field's own changes, so it may run twice for one text. The
        // second call ends early in TextEditorService.SetText, which ignores equal text.
        panel.m_textInputField.m_onKeyPressedEvents.Add(panel.OnTextChanged);
        ui.Row(() =>
        {
            // Stands there only until RefreshFontName writes the chosen font's name in its place.
            panel.m_fontText = ui.Label("Plain<br>font", k_fontNameWidth);
            panel.m_fontToggleGroup = AddFonts(ui, panel);
        });
        ui.Row(() =>
        {
            // Both sliders count in millimetres while the text counts in metres. The service
            // converts between them: 25 here is 0.025 there.
            panel.m_sizeSlider = ui.Slider("Size", k_smallestLetters, k_largestLetters, 1, panel.OnSizeChanged, "mm");
            panel.m_depthSlider = ui.Slider("Depth", k_thinnestLetters, k_thickestLetters, 1, panel.OnDepthChanged, "mm");
            // A number that rises would stand before the colours that open there.
            panel.m_sizeSlider.m_emitFloatingText = panel.m_depthSlider.m_emitFloatingText = false;
        });
        ui.Row(() =>
        {
            panel.m_frontColorPicker = ui.ColourPopup("Front colour", panel.OnFrontColorPicked);
            panel.m_sideColorPicker = ui.ColourPopup("Side colour", panel.OnSideColorPicked);
        });
        ui.Row(() =>
        {
            panel.m_materialWidget = MaterialSelectWidget.Add(ui, panel.OnMaterialPicked);
            panel.m_colliderWidget = ColliderModeSelect.AddList(ui, panel.OnColliderPicked);
        });
        panel.m_laserPointer = ui.PointerArrow();
        // A child of the window, so the place for a new text moves along with it. Its rotation is
        // set anew in GetNewItemSpawnTransform.
        panel.m_newItemSpawnTransform = panel.World.CreateObject("New text", panel.SceneObject);
        panel.m_newItemSpawnTransform.Transform.LocalPosition = s_newTextPlace;
    });

    /// <summary>Adds the choice of fonts, each of which shows two letters of itself.</summary>
    private static UIToggleGroup AddFonts(Ui ui, TextEditorControlPanel panel)
    {
        // Only the number of names matters here: one "Ag" for each font.
        string[] samples = [.. TextService.Instance.m_fontDisplayNames.Select(_ => "Ag")];
        UIToggleGroup fonts = ui.Choice(panel.OnFontPicked, samples);
        // The toggle's index serves as the font's id, here for the sample and later in
        // OnFontPicked. The toggles must therefore keep the order of the font ids.
        foreach ((int font, UIToggle3D toggle) in fonts.m_togglesToPreregister.Index())
            (toggle.m_myText!.m_font, toggle.m_myText.m_size) = (font, k_fontSampleSize);
        return fonts;
    }
}
