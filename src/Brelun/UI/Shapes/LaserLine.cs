namespace Brelun.UI;

/// <summary>A line between two world points on an object with a <see cref="LineRenderer"/>.</summary>
public sealed class LaserLine : Component
{
    private const float k_haloWidth = 3;

    /// <summary>Metres from the hand to where it is bright.</summary>
    private const float k_fadeIn = 0.08f;

    /// <summary>Share of its length before the end, where it leaves free what one points at.</summary>
    private const float k_fadeOut = 1 / 3f;

    /// <summary>Points of one part of the line, which leads to a gap or goes on beyond it.</summary>
    private const int k_pointsOfPart = 4;

    private static readonly float[] s_softEnds = [0, 1, 1, 0.1f, 0.1f, 1, 1, 0.1f];

    private readonly Vector3[] m_points = new Vector3[2 * k_pointsOfPart];
    [Authored(optional: true)] private LineRenderer? m_halo;

    private readonly Colour m_startColor = Colour.FromBytes(126, 132, 255);
    private readonly Colour m_endColor = Colour.FromBytes(126, 132, 255);

    private LineRenderer m_lineRenderer = null!;
    private float m_defaultStartWidth;
    private float m_defaultEndWidth;
    private float m_widthScale = 1;

    protected override void OnCreated()
    {
        m_lineRenderer = Get<LineRenderer>()!;
        (m_lineRenderer.Points, m_lineRenderer.Gap, m_lineRenderer.IsInWorldSpace) = (m_points, k_pointsOfPart, true);
        if (m_halo.IsAlive())
            (m_halo.Points, m_halo.Gap, m_halo.IsInWorldSpace) = (m_points, k_pointsOfPart, true);
        m_defaultStartWidth = m_lineRenderer.StartWidth;
        m_defaultEndWidth = m_lineRenderer.EndWidth;
        SetDefaultColors();
    }

    /// <summary>Hides the line until somebody aims it: it must not seem to reach to the middle of the world.</summary>
    protected override void OnStart()
    {
        if (m_points[0] == m_points[^1])
            SetPositions(Transform.Position, Transform.Position);
    }

    /// <summary>A wider and fainter light around it, for its template to add.</summary>
    internal void SetTemplateHalo(LineRenderer halo) => m_halo = halo;

    public void SetActive(bool isActive) => SceneObject.SetActive(isActive);

    public void SetPositions(Vector3 start, Vector3 end)
    {
        SetPart(0, start, end);
        m_points.AsSpan(k_pointsOfPart).Fill(end);
        Show(k_pointsOfPart);
    }

    /// <summary>Draws the line with a gap, where something hides it.</summary>
    internal void SetPositions(Vector3 start, Vector3 before, Vector3 beyond, Vector3 end)
    {
        SetPart(0, start, before);
        SetPart(k_pointsOfPart, beyond, end);
        Show(m_points.Length);
    }

    private void SetPart(int first, Vector3 start, Vector3 end)
    {
        float length = Vector3.Distance(start, end);
        m_points[first] = start;
        m_points[first + 1] = Vector3.Lerp(start, end, length > 2 * k_fadeIn ? k_fadeIn / length : 0.5f);
        m_points[first + 2] = Vector3.Lerp(start, end, 1 - k_fadeOut);
        m_points[first + 3] = end;
    }

    private void Show(int points)
    {
        m_lineRenderer.Count = points;
        if (m_halo.IsAlive())
            m_halo.Count = points;
    }

    public void SetColors(Colour start, Colour end)
    {
        m_lineRenderer.StartColour = start;
        m_lineRenderer.EndColour = end;
        m_lineRenderer.Strengths = null;
    }

    /// <summary>Sets the colour of the light around the line. Null for none.</summary>
    internal void SetHalo(Colour? colour)
    {
        if (!m_halo.IsAlive())
            return;
        m_halo.IsEnabled = colour is not null;
        m_halo.StartColour = m_halo.EndColour = colour ?? default;
        ApplyWidth();
    }

    public void SetDefaultColors()
    {
        SetColors(m_startColor, m_endColor);
        m_lineRenderer.Strengths = s_softEnds;
    }

    [Agreed]
    public Colour GetDefaultStartColor() => m_startColor;
    [Agreed]
    public Colour GetDefaultEndColor() => m_endColor;

    public void SetWidth(float width)
    {
        m_defaultStartWidth = m_defaultEndWidth = width;
        ApplyWidth();
    }

    /// <summary>Multiplies the width, as the interface grows and shrinks.</summary>
    public void SetScale(float scale)
    {
        m_widthScale = scale;
        ApplyWidth();
    }

    private void ApplyWidth()
    {
        m_lineRenderer.StartWidth = m_defaultStartWidth * m_widthScale;
        m_lineRenderer.EndWidth = m_defaultEndWidth * m_widthScale;
        if (m_halo.IsAlive())
            m_halo.StartWidth = m_halo.EndWidth = m_defaultEndWidth * m_widthScale * k_haloWidth;
    }
}
