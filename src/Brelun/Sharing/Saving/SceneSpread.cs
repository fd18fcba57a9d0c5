namespace Brelun.Sharing;

/// <summary>
/// The steps in which the whole scene was scaled and turned. Each thing keeps where it stood before them, so whoever takes steps
/// back finds everything there again.
/// </summary>
internal sealed class SceneSpread
{
    internal const int k_mostSteps = 32;

    /// <summary>Scale and degrees that count as none: so much is left when somebody scales by 3 and then by 0.333.</summary>
    private const float k_nothing = 0.002f, k_noTurn = 0.02f;

    /// <summary>Units of the two numbers by which a step is shared and saved: the scale, and the step's own number with its turn.</summary>
    private const float k_scaleUnit = 1e-6f, k_turnUnit = 0.01f;
    private const int k_turns = 36000, k_firstNumber = 30_000, k_lastNumber = 59_000;

    private readonly List<Step> m_steps = [];

    private readonly record struct Step(float Scale, float Degrees, int Number);

    internal SceneSpread(int[]? steps)
    {
        for (int i = 0; i < steps?.Length; i += 2)
            m_steps.Add(new Step(steps[i] * k_scaleUnit, steps[i + 1] % k_turns * k_turnUnit, steps[i + 1] / k_turns));
    }

    internal int[] Steps => [.. m_steps.SelectMany(static step => new[]
    {
        (int)Math.Clamp(MathF.Round(step.Scale / k_scaleUnit), 1, int.MaxValue / 2),
        step.Number * k_turns + (int)MathF.Round(step.Degrees / k_turnUnit) % k_turns,
    })];

    internal static bool IsSound(int[]? steps) =>
        steps is null || steps.Length % 2 == 0 && steps.Length <= 2 * k_mostSteps && Array.TrueForAll(steps, static number => number > 0);

    /// <param name="number">Of the step that begins now, or of the first one that is taken back.</param>
    /// <returns>Whether all is again as it was before that step.</returns>
    internal bool TakesBack(float scale, float degrees, out int number)
    {
        float allScale = scale, allDegrees = degrees;
        for (int i = m_steps.Count - 1; i >= 0; i--)
        {
            allScale *= m_steps[i].Scale;
            allDegrees += m_steps[i].Degrees;
            if (MathF.Abs(allScale - 1) > k_nothing || MathF.Abs(MathF.IEEERemainder(allDegrees, 360)) > k_noTurn)
                continue;
            number = m_steps[i].Number;
            m_steps.RemoveRange(i, m_steps.Count - i);
            return true;
        }
        if (m_steps.Count == k_mostSteps)
            m_steps.RemoveAt(0);
        number = World.Current.Random.Next(k_firstNumber, k_lastNumber);
        m_steps.Add(new Step(scale, degrees - 360 * MathF.Floor(degrees / 360), number));
        return false;
    }
}
