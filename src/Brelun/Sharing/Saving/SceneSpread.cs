namespace Brelun.Sharing;

/// <summary>
/// How the scene was scaled, step by step. Its things often move apart less than they grow, so that all of them stay on the table:
/// on the way back they come together by as much.
/// </summary>
internal sealed class SceneSpread
{
    private const int k_mostSteps = 32;

    /// <summary>As it is shared and saved.</summary>
    private const float k_unit = 1e-6f;

    /// <summary>What is left when somebody scales by 3 and then by 0.333.</summary>
    private const float k_nothing = 0.002f;

    private readonly List<(float Scale, float Spread)> m_steps = [];

    internal SceneSpread(int[]? steps)
    {
        for (int i = 0; i < steps?.Length; i += 2)
            m_steps.Add((steps[i] * k_unit, steps[i + 1] * k_unit));
    }

    internal int[] Steps => [.. m_steps.TakeLast(k_mostSteps).SelectMany(static step => new[] { ToUnits(step.Scale), ToUnits(step.Spread) })];

    internal static bool IsSound(int[]? steps) =>
        steps is null || steps.Length % 2 == 0 && steps.Length <= 2 * k_mostSteps && Array.TrueForAll(steps, static number => number > 0);

    /// <param name="grow">Finds how far things may move apart that grow by the first number: at least by the second, at most by the third.</param>
    /// <returns>By how much the ways between them change.</returns>
    internal float Follow(float scale, Func<float, float, float, float> grow)
    {
        float left = scale, spread = 1;
        while (!IsNothing(left) && m_steps is [.., var (before, apart)] && before > 1 != left > 1)
        {
            m_steps.RemoveAt(m_steps.Count - 1);
            float part = MathF.Min(-MathF.Log(left) / MathF.Log(before), 1);
            Note(MathF.Pow(before, 1 - part), MathF.Pow(apart, 1 - part));
            left *= MathF.Pow(before, part);
            spread *= MathF.Pow(apart, -part);
        }
        if (IsNothing(left))
            return spread;
        float whole = left > 1 ? grow(scale, spread, spread * left) : spread * left;
        Note(left, whole / spread);
        return whole;
    }

    private void Note(float scale, float spread)
    {
        if (!IsNothing(scale))
            m_steps.Add((scale, spread));
    }

    private static bool IsNothing(float scale) => MathF.Abs(scale - 1) < k_nothing;

    private static int ToUnits(float number) => (int)Math.Clamp(MathF.Round(number / k_unit), 1, int.MaxValue / 2);
}
