namespace Brelun.UI;

/// <summary>A rim that slowly widens and narrows behind a widget, a few times, and then stays wide.</summary>
public sealed class Glow : Component
{
    private const float k_period = 2.4f;
    private const float k_seconds = 2.5f * k_period;
    private const float k_smallestScale = 0.92f;

    private double m_start;

    protected override void OnEnabled() => m_start = World.Clock.Time;

    protected override void OnFrame()
    {
        float time = MathF.Min((float)(World.Clock.Time - m_start), k_seconds);
        float phase = (1 - MathF.Cos(time / k_period * MathF.Tau)) / 2;
        Transform.LocalScale = new Vector3(k_smallestScale + (1 - k_smallestScale) * phase) with { Z = 1 };
    }
}
