/*
 * Shows the brush size on a worn disc, with two petal toggles for dynamic size and stamp mode. The
 * toggles exist only while the page is worn: EquipToBodypart makes them and UnequipFromBodypart
 * removes them. Presses go to the edit window, which holds the settings, and
 * BrushModeOptionsChanged reads them back into the toggles.
 */
namespace Brelun.VoxelEditor;

/// <summary>Worn on a hand: the size of the brush, and how it follows the press.</summary>
public sealed class HandUIPageBrushSize : HandUIPageEquipment
{
    private static readonly Template s_dynSizeIcon = IconTemplate.Make("Dynamic size", Icons.DynamicSize, UiStyle.k_petalIcon);
    private static readonly Template s_stampModeIcon = IconTemplate.Make("Stamp mode", Icons.Stamp, UiStyle.k_petalIcon);

    internal static readonly Template Template = EditModeHandUIWindow.Page<HandUIPageBrushSize>("Brush", (page, ui) =>
    {
        // Before it stands what the brush does.
        page.SetTitle("");
        // The disc only shows the size, so pressing it does nothing.
        CHUIButtonMain disc = ui.Disc(page, "Brush", Icons.Point, () => { });
        page.m_sizeText = ui.DiscName(page, disc, "1");
    });

    [Authored] private UIText3D m_sizeText = null!;

    /// <summary>
    /// Must be set through SetWindow before the page is equipped, because equipping reads both
    /// settings from it.
    /// </summary>
    private VoxelEditWindow m_voxelEditWindow = null!;
    private UIToggle3D? m_dynSizeToggle, m_stampModeToggle;

    internal void SetWindow(VoxelEditWindow window) => m_voxelEditWindow = window;

    public override void EquipToBodypart(BPNode bodyPart, EditModeHandUIWindow windowToCallback)
    {
        base.EquipToBodypart(bodyPart, windowToCallback);
        m_dynSizeToggle = AddPetalToggle("Dynamic<br>size", s_dynSizeIcon, 0, 0);
        m_dynSizeToggle.AddOnClickListener(OnDynamicSizeChanged);
        m_stampModeToggle = AddPetalToggle("Stamp mode", s_stampModeIcon, 0, 1);
        m_stampModeToggle.AddOnClickListener(OnStampModeChanged);
        // New toggles know nothing of the editor's settings, so they are brought in line at once.
        BrushModeOptionsChanged();
    }

    public override void UnequipFromBodypart()
    {
        // A petal may already have been destroyed, or never made; only a live one is removed.
        if (m_dynSizeToggle.IsAlive())
            RemovePetal(m_dynSizeToggle);
        if (m_stampModeToggle.IsAlive())
            RemovePetal(m_stampModeToggle);
        // Cleared so that BrushModeOptionsChanged passes over the toggles until the page is worn
        // again.
        m_dynSizeToggle = m_stampModeToggle = null;
        base.UnequipFromBodypart();
    }

    /// <summary>Shows what the editor does at present.</summary>
    public void BrushModeOptionsChanged()
    {
        m_dynSizeToggle.OrNull()?.SetToggleVisual(m_voxelEditWindow.IsBrushDynamicSizeOn());
        m_stampModeToggle.OrNull()?.SetToggleVisual(m_voxelEditWindow.GetStampModeEnabled());
    }

    public void UpdateText(string text) => m_sizeText.SetText(text);

    /// <summary>
    /// Hands the toggle itself to the window, so it needs the page to be worn, as does
    /// OnStampModeChanged.
    /// </summary>
    public void OnDynamicSizeChanged() => m_voxelEditWindow.OnDynamicSizePressed(m_dynSizeToggle!);
    public void OnStampModeChanged() => m_voxelEditWindow.OnStampModePressed(m_stampModeToggle!);
}
