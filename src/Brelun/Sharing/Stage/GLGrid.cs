namespace Brelun.Sharing;

/// <summary>
/// Squares on the ground around the middle of the scene, as far as they are worth seeing from the height of the eyes. Finer for
/// who sits at a table; who drives sees the country without them.
/// </summary>
public sealed class GLGrid : Component
{
    private const float k_square = 0.25f;

    /// <summary>Squares to each side for a metre of height, and at most.</summary>
    private const float k_squaresPerMetre = 4;

    private const int k_mostSquares = 10;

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
        m_along.IsEnabled = m_across.IsEnabled = !GameCamera.IsAway;
        int squares = Math.Clamp((int)MathF.Round(GameCamera.main.Transform.Position.Y * m_heightMult * k_squaresPerMetre), 1, k_mostSquares);
        if (squares == m_squares)
            return;
        m_squares = squares;
        m_along.Points = m_across.Points = Draw(squares);
        m_along.Strengths = m_across.Strengths = [.. m_along.Points.Select(point => 1 - Scalar.Ease(Scalar.Clamp01(point.Length() / (squares * k_square))))];
    }

    /// <summary>Places the points of a line that draws the grid in one go, to and fro, with one at each crossing.</summary>
    private static Vector3[] Draw(int squares)
    {
        int side = 2 * squares + 1;
        var points = new Vector3[side * side];
        for (int i = 0; i < points.Length; i++)
        {
            (int line, int at) = Math.DivRem(i, side);
            points[i] = new Vector3(line - squares, 0, line % 2 == 0 ? at - squares : squares - at) * k_square;
        }
        return points;
    }
}
