/*
 * Draws one segment of the palette ring and keeps its colour in three materials, for resting,
 * pointed at and chosen. SetColor paints all three, SetPlace gives the segment its share of the
 * circle, and SetToggleVisual widens it while chosen.
 */
namespace Brelun.VoxelEditor;

/// <summary>One colour of the palette. The chosen one reaches a little farther out.</summary>
public sealed class VoxelColorButton : UIToggle3D
{
    private const float k_inner = 0.0305f, k_outer = 0.0445f, k_chosen = 0.0022f;

    internal static readonly Template Template = Ui.RingButtonOf<VoxelColorButton>("Colour", (button, arc) =>
    {
        (arc.innerRadius, arc.outerRadius, arc.width) = (k_inner, k_outer, UiStyle.k_slabHeight);
        button.m_textContainer!.SetActive(false);
    });

    private readonly Material m_rest = UiStyle.MakeFlat(Colour.White), m_pointed = UiStyle.MakeSlab(Colour.White, UiStyle.s_periwinkle),
        m_on = UiStyle.MakeSlab(Colour.White, UiStyle.s_cream);

    private Material[] Materials => [m_rest, m_pointed, m_on];

    /// <summary>
    /// The materials are assigned before the base call, so that its setup already finds them on the
    /// model.
    /// </summary>
    protected override void OnCreated()
    {
        (m_myModel!.m_defaultMaterial, m_myModel.m_highlightedMaterial, m_myModel.m_clickedMaterial) = (m_rest, m_pointed, m_on);
        base.OnCreated();
    }

    public void SetColor(Colour colour)
    {
        m_rest.Accent = colour;
        m_explanation = ColourNames.Of(colour);
        foreach (Material material in Materials)
            material.Colour = colour;
    }

    public Colour GetColor() => m_rest.Colour;

    /// <summary>Sets its place among all of them.</summary>
    public void SetPlace(int index, int count)
    {
        // Places lie 360 / count degrees apart, counted downwards from 80. With 12 colours, index
        // 0 sits at 80 degrees, index 1 at 50 and index 3 at -10.
        var arc = (UIButton3DModelArc)m_myModel!;
        (arc.segments, arc.angle) = (count, -360f / count * index + 80);
        arc.UpdateData();
    }

    public override void SetToggleVisual(bool isOn)
    {
        base.SetToggleVisual(isOn);
        var arc = (UIButton3DModelArc)m_myModel!;
        // Computed from the constant each time, so repeated calls don't add up.
        arc.outerRadius = isOn ? k_outer + k_chosen : k_outer;
        arc.UpdateData();
    }
}
