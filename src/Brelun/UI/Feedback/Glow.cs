namespace Brelun.UI;

/// <summary>A rim that slowly widens and narrows behind a widget.</summary>
public sealed class Glow : Component
{
    private const float k_period = 2.4f;
    private const float k_smallest = 0.92f;

    protected override void OnFrame()
    {
        float phase = (1 - MathF.Cos((float)(World.Clock.Time % k_period) / k_period * MathF.Tau)) / 2;
        Transform.LocalScale = new Vector3(k_smallest + (1 - k_smallest) * phase) with { Z = 1 };
    }
}
