/*
 * Keeps the palette ring, the service, the brush preview and the hand's picker on the same colour.
 * The disc, the hand's picker and the pick from the model all lead to SetActiveColour, which
 * repaints the active button and then goes the same way as a click, through
 * OnPaletteColorSelected. BuildPalette has to run first.
 */
namespace Brelun.VoxelEditor;

/// <summary>The ring of colours, and the discs that change the chosen one.</summary>
public sealed partial class VoxelEditWindow
{
    /// <summary>
    /// Index of white in s_palette, counted from 0; it must move along when colours are added or
    /// reordered before it.
    /// </summary>
    private const int k_white = 5;

    /// <summary>The colours to begin with, clockwise from the top.</summary>
    private static readonly Colour[] s_palette =
    [
        Colour.Hex("#D9564A"), Colour.Hex("#E88B3A"), Colour.Hex("#EBC655"), Colour.Hex("#6BA84F"), Colour.Hex("#2F8F83"), Colour.Hex("#FFFFFF"),
        Colour.Hex("#6FAFDB"), Colour.Hex("#3F63BE"), Colour.Hex("#8259B8"), Colour.Hex("#E08CA2"), Colour.Hex("#835A3C"), Colour.Hex("#3A3542"),
    ];

    private VoxelColorButton[] m_colours = [];
    private int m_activeColour = k_white;

    /// <summary>Colours taken from the model, or from a hand's own picker.</summary>
    public void SetActiveColour(Colour colour)
    {
        if (m_colours.Length == 0)
        {
            Log.Error("color buttons not initialized yet!");
            return;
        }
        // The picked colour replaces the one in the active place, so the palette doesn't grow and
        // the former colour is lost.
        m_colours[m_activeColour].SetColor(colour);
        OnPaletteColorSelected(m_activeColour);
    }

    public void OnHandColorPickerChanged() => SetActiveColour(m_handColorPicker.GetActiveColor());

    public bool GetColorSelectedByHand(BPNode hand, out Colour colour) => m_service.GetColorSelectedByHand(hand, out colour);

    private void BuildPalette()
    {
        m_colours = new VoxelColorButton[s_palette.Length];
        for (int i = 0; i < s_palette.Length; i++)
        {
            // The listener needs its own copy: the loop variable is shared, and after the loop
            // each click would pass 12, one past the end.
            int index = i;
            VoxelColorButton button = m_colours[i] = World.Instantiate(VoxelColorButton.Template, m_palette.SceneObject).Get<VoxelColorButton>()!;
            button.SetGroup(m_palette);
            button.SetPlace(i, s_palette.Length);
            button.SetColor(s_palette[i]);
            button.AddOnClickListener(() => OnPaletteColorSelected(index));
        }
        // Selecting white also writes to the service and the hand's picker, so both must exist
        // before the palette is built.
        OnPaletteColorSelected(k_white);
    }

    private void OnPaletteColorSelected(int index)
    {
        m_activeColour = index;
        m_palette.SetToggleVisualByIndex(index);
        Colour colour = m_colours[index].GetColor();
        m_service.SetColor(colour);
        m_brushPreview.SetColour(colour);
        m_handColorPicker.SetActiveColor(colour);
        // Without mixing, the own brush keeps its colours, so a click on the palette would seem to
        // do nothing; the text explains it.
        if (IsOnCustomBrushMode() && m_specialMode == SpecialMode.NONE && !m_colorMix.IsToggled())
            FloatingTextManager.Instance.OrNull()?.Display("No Color Mixing<br>On your Brush", m_palette.Transform.Position + new Vector3(0, 0.07f, 0));
    }

    private void OnTabPicked()
    {
        int tab = m_tabs.GetActiveToggleIndex();
        m_brushPanel.SetActive(tab == 0);
        m_colourPanel.SetActive(tab > 0);
        if (tab == 0)
            return;
        // Tab 1 offers colours and tab 2 greys on the same disc. Tab 0 has returned above, so the
        // pickers keep their last setting.
        m_picker.SetUseColor(tab == 1);
        m_handColorPicker.SetUseColor(tab == 1);
    }

    private void OnColorPickerChanged() => SetActiveColour(m_picker.GetPickedColor());
    private void OnPickFromModelPressed() => m_service.PickColourOnNextPress(SetActiveColour);
}
