namespace Brelun.Sharing;

/// <summary>Squares on the ground, as far as they are worth seeing from the height of the eyes. Finer for who sits at a table.</summary>
public sealed class GLGrid : Component
{
    private const float k_square = 0.25f;

    /// <summary>Squares to each side for a metre of height.</summary>
    private const float k_squaresPerMetre = 2.5f;

    private static readonly Material s_lines = new(Shading.Unlit, UiStyle.s_cream.WithAlpha(0.3f)) { IsTransparent = true };

    [Authored] public LineRenderer m_along = null!, m_across = null!;

    private float m_scaleMult = 1, m_heightMult = 1;
    private int m_squares;

    internal static SceneObject AddTo(BuildScope scope, SceneObject parent, Vector3 place)
    {
        SceneObject grid = scope.Child("Grid", place, parent: parent);
        LineRenderer along = AddLines(), across = AddLines();
        across.Transform.LocalEuler = new Vector3(0, 90, 0);
        grid.Add<GLGrid>(lines => (lines.m_along, lines.m_across) = (along, across));
        return grid;

        LineRenderer AddLines() => scope.Child("Lines", parent: grid).Add<LineRenderer>(line => line.Material = s_lines);
    }

    protected override void OnEnabled()
    {
        (m_scaleMult, m_heightMult) = GameSettings.Instance.IsAtTable ? (0.1f, 7) : (1, 1);
        Transform.LocalScale = new Vector3(m_scaleMult);
    }

    protected override void OnFrame()
    {
        int squares = Math.Max((int)MathF.Round(GameCamera.main.Transform.Position.Y * m_heightMult * k_squaresPerMetre), 1);
        if (squares != m_squares)
            m_along.Points = m_across.Points = Draw(m_squares = squares);
    }

    /// <summary>In one go, to and fro.</summary>
    private static Vector3[] Draw(int squares)
    {
        var points = new Vector3[2 * (2 * squares + 1)];
        for (int i = 0; i < points.Length; i++)
            points[i] = new Vector3(i / 2 - squares, 0, (i + 1) / 2 % 2 == 0 ? -squares : squares) * k_square;
        return points;
    }
}
