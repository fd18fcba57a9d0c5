/*
 * Makes the toggles of a slider that lie in a straight line, the first at the slider's own origin
 * and each next one m_distanceBetweenToggles further on. The place in the returned array is also
 * the number of spacings from the origin.
 */
namespace Brelun.UI;

/// <summary>Values in a row.</summary>
[Agreed]
public sealed class UILineSlider : UISteppedSlider
{
    [Authored] public Template m_togglePrefab = null!;
    [Authored(optional: true)] public Vector3 m_distanceBetweenToggles = new(0, 0.02f, 0);

    /// <summary>Degrees by which its elements are turned.</summary>
    [Authored(optional: true)] public Vector3 m_elementRotation;

    /// <summary>Number of its steps, at least 2.</summary>
    [Authored(optional: true)] public int m_elementCount = 10;

    [Authored(optional: true)] public float m_minValue;

    protected override float MinValue => m_minValue;

    /// <summary>
    /// Relies on the spacing used in MakeToggles, so the two must change together: by default index
    /// 3 lies at (0, 0.06, 0).
    /// </summary>
    [Agreed]
    public Vector3 GetSelectionLocalPos() => m_distanceBetweenToggles * SelectedIndex;

    protected override UIToggle3D[] MakeToggles()
    {
        var toggles = new UIToggle3D[m_elementCount];
        for (int i = 0; i < toggles.Length; i++)
        {
            SceneObject toggle = World.Instantiate(m_togglePrefab, SceneObject);
            toggle.Transform.SetLocalPose(m_distanceBetweenToggles * i, Rotation.FromEuler(m_elementRotation));
            toggles[i] = toggle.Get<UIToggle3D>()!;
        }
        return toggles;
    }
}
