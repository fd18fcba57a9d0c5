/*
 * Counts down by the time of each frame and, at zero, flips m_isOn, loads the length of the new
 * phase and switches the renderers. By default they are on for 1.25 seconds and off for 0.5.
 */
namespace Brelun.Manipulation;

/// <summary>Switches what is drawn on and off, as a lamp that wants to be seen.</summary>
public sealed class RendererBlinker : Component
{
    [Authored(optional: true)] public float m_timeOn = 1.25f;
    [Authored(optional: true)] public float m_timeOff = 0.5f;
    [Authored] public Renderer[] m_renderers = [];

    private bool m_isOn = true;
    private float m_timeToChange;

    /// <summary>
    /// Leaves m_isOn and the countdown alone, so a state set from outside lasts only until the next
    /// flip.
    /// </summary>
    public void SetRendererState(bool newState)
    {
        foreach (Renderer renderer in m_renderers)
            renderer.IsEnabled = newState;
    }

    protected override void OnStart() => m_timeToChange = m_timeOn;

    protected override void OnFrame()
    {
        m_timeToChange -= World.Clock.FrameDelta;
        if (m_timeToChange > 0)
            return;
        m_isOn = !m_isOn;
        m_timeToChange = MathF.Abs(m_isOn ? m_timeOn : m_timeOff);
        SetRendererState(m_isOn);
    }
}
