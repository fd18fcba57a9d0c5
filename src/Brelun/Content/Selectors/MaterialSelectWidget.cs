/*
 * Keeps the button's caption and explanation in step with the active toggle of a group. A press
 * runs OnMaterialChanged, which renews both and closes the popup; SetSelectedMaterialIndex marks a
 * toggle and renews them without closing it. Callers know a material by its index, so s_names and
 * s_looks must keep the same order and length.
 */
namespace Brelun.Content;

/// <summary>Chooses one of the materials that voxel models and texts have in common.</summary>
public sealed class MaterialSelectWidget : UIButton3DPopupMenu
{
    private static readonly string[] s_names = ["Standard", "Metallic", "Unlit", "MatCap", "Hologram"];

    private static readonly string[] s_looks =
        ["In the light of the room", "Shines as metal does", "Equally bright all over", "Looks the same in any light", "Glows, and one sees through it"];

    [Authored] public UIToggleGroup m_materialToggles = null!;

    public static MaterialSelectWidget Add(Ui ui, Action onChanged)
    {
        UIToggleGroup materials = null!;
        var select = ui.Popup<MaterialSelectWidget>(CaptionOf(0), null, () => materials = ui.Options(onChanged, s_names));
        select.m_materialToggles = materials;
        for (int i = 0; i < s_looks.Length; i++)
            materials.m_togglesToPreregister[i].m_explanation = s_looks[i];
        return select;
    }

    /// <summary>
    /// The toggles have to be set by the time this runs, for they are used at once.
    /// </summary>
    protected override void OnCreated()
    {
        base.OnCreated();
        // The popup is not open yet: its toggles exist all the same.
        m_materialToggles.ForceInitialize();
        m_materialToggles.OnTogglePressedEvents.Add(OnMaterialChanged);
    }

    public int GetSelectedMaterialIndex() => m_materialToggles.GetActiveToggleIndex();

    public void SetSelectedMaterialIndex(int index)
    {
        m_materialToggles.SetToggleVisualByIndex(index);
        ShowLabel(index);
    }

    public void UpdateMaterialLabel() => ShowLabel(GetSelectedMaterialIndex());

    private void OnMaterialChanged()
    {
        UpdateMaterialLabel();
        DismissPopup();
    }

    private void ShowLabel(int index)
    {
        // Checked before both arrays are read: 3 gives MatCap and its look, while -1 or 5 is
        // logged and leaves the old caption and explanation.
        if (index < 0 || index >= s_names.Length)
        {
            Log.Error($"unhandled material type {index}");
            return;
        }
        SetButtonText(CaptionOf(index));
        m_explanation = s_looks[index];
    }

    private static string CaptionOf(int index) => s_names[index] + "<br>Material";
}
