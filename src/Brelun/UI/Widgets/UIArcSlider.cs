/*
 * Builds the ten toggles of a slider laid out on half a ring. MakeToggles instantiates each one,
 * works out its angle, has Shape write the measures into its two arc models, and returns the array
 * in the order of the values. The orientation decides both where the half ring begins and whether
 * the order of making is kept or reversed.
 */
namespace Brelun.UI;

/// <summary>Ten values on half a ring, from left to right or from the bottom up.</summary>
[Agreed]
public sealed class UIArcSlider : UISteppedSlider
{
    /// <summary>
    /// Twice this number must divide 360 evenly: ten toggles give 20 segments of 18 degrees, but
    /// seven would give 14 of 25 and end the half ring at 175.
    /// </summary>
    private const int k_toggleCount = 10;

    /// <summary>Pieces of a whole ring, and the degrees that one spans.</summary>
    private const int k_segments = 2 * k_toggleCount, k_span = 360 / k_segments;

    /// <summary>A toggle whose models are arcs.</summary>
    [Authored] public Template m_arcTogglePrefab = null!;

    [Authored(optional: true)] public ArcSliderOrientation m_orientation;
    [Authored(optional: true)] public float m_innerRadius = 0.03f, m_outerRadius = 0.07f, m_selectedOuterRadius = 0.075f, m_width = 0.02f;

    protected override UIToggle3D[] MakeToggles()
    {
        int turn = m_orientation switch
        {
            ArcSliderOrientation.UP => 180,
            ArcSliderOrientation.LEFT => 270,
            ArcSliderOrientation.RIGHT => 90,
            _ => 0,
        };
        var toggles = new UIToggle3D[k_toggleCount];
        for (int i = 0; i < k_toggleCount; i++)
        {
            UIToggle3D toggle = World.Instantiate(m_arcTogglePrefab, SceneObject).Get<UIToggle3D>()!;
            // Angles fall as i rises: RIGHT runs from 72 down to -90, UP from 162 down to 0.
            float angle = turn - k_span * (i + 1);
            Shape(toggle.m_myModel, m_outerRadius, angle);
            Shape(toggle.m_mySelectedModel, m_selectedOuterRadius, angle);
            // DOWN and RIGHT are filled from the far end, so the toggle made first gets index 9.
            toggles[m_orientation is ArcSliderOrientation.UP or ArcSliderOrientation.LEFT ? i : k_toggleCount - 1 - i] = toggle;
        }
        return toggles;
    }

    private void Shape(UI3DModel? model, float outerRadius, float angle)
    {
        // A missing model, or one that is no arc, keeps its shape.
        if (model is not UIButton3DModelArc arc)
            return;
        (arc.segments, arc.innerRadius, arc.outerRadius, arc.width) = (k_segments, m_innerRadius, outerRadius, m_width);
        arc.setAngle(angle);
        arc.UpdateData();
    }

    public enum ArcSliderOrientation
    {
        UP = 0,
        DOWN = 1,
        LEFT = 2,
        RIGHT = 3,
    }
}
