namespace Brelun.UI;

/// <summary>Stands above a round menu, on a ground that fits its letters.</summary>
public sealed class UIHeadline : UIExplanation
{
    private const float k_height = 0.034f, k_radius = 0.011f, k_aboveRing = 0.006f;

    /// <summary>Height of its lines from its middle.</summary>
    private const float k_nameHeight = 0.0065f, k_wordsHeight = -0.007f;

    /// <summary>
    /// Least width of the ground, and the steps in which it grows: it changes as little as possible while one goes from
    /// entry to entry.
    /// </summary>
    private const float k_leastWidth = 0.09f, k_widthStep = 0.01f;

    [Authored] public MeshRenderer m_ground = null!;

    /// <summary>What a menu takes with it, around the menu's middle.</summary>
    internal static Rect RoomWith(float radius) => new(-radius, -radius, 2 * radius, 2 * radius + k_aboveRing + k_height);

    /// <param name="radius">Of the menu below it, whose middle is that of the common parent.</param>
    internal void StandAbove(float radius)
    {
        Transform.LocalPosition = new Vector3(0, radius + k_aboveRing + k_height / 2, 0);
        m_name.Transform.LocalPosition = new Vector3(0, k_nameHeight, 0);
        m_words.Transform.LocalPosition = new Vector3(0, k_wordsHeight, 0);
    }

    protected override void OnStart() => Fit();

    protected override void Fit()
    {
        float letters = MathF.Max(m_name.GetTextBoundsUnscaled().Size.X, m_words.GetTextBoundsUnscaled().Size.X);
        float width = MathF.Max(MathF.Ceiling((letters + 2 * UiStyle.k_platePadding) / k_widthStep) * k_widthStep, k_leastWidth);
        m_ground.Mesh = World.Service<UiAssets>().MeshOf(UiStyle.Body(new Vector2(width, k_height)) with { Radius = k_radius });
    }
}
