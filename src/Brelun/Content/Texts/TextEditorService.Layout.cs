/*
 * Holds the templates that the service hands out and the look that a new text starts with.
 * SpawnText writes these defaults into the text, and the service's getters fall back on them while
 * no text is edited.
 */
namespace Brelun.Content;

public sealed partial class TextEditorService
{
    [Authored] private Template m_createNewTextPrefab = new("New text", scope => scope.Add<BypassCreateServiceItemStep>());
    [Authored] private Template m_serviceIcon = IconTemplate.Make("Edit Text", Icons.Label);
    [Authored] private Template m_editModeInterfacePrefab = new("Text editing", scope => scope.Add<BeaconTrackerEdit>());

    // Of a new text.
    [Authored] private float m_defaultSize = 0.025f;
    /// <summary>
    /// In metres, like the size: the panel shows 10 for it.
    /// </summary>
    [Authored] private float m_defaultDepth = 0.01f;
    [Authored] private int m_defaultFont = Platform.Text.Fonts.Round;
    [Authored] private Colour m_defaultFrontColor = new(1, 230 / 255f, 198 / 255f);
    [Authored] private Colour m_defaultSideColor = new(49 / 255f, 14 / 255f, 101 / 255f);
    [Authored] private int m_defaultMaterialIndex = 3;

    internal static readonly Template Template = new("Text service", scope => scope.Add<TextEditorService>());
}
