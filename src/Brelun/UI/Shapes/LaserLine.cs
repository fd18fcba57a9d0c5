namespace Brelun.UI;

/// <summary>A line between two world points on an object with a <see cref="LineRenderer"/>.</summary>
public sealed class LaserLine : Component
{
    private const float k_haloWidth = 3;

    /// <summary>Metres from the hand to where it is bright.</summary>
    private const float k_fadeIn = 0.08f;

    /// <summary>Share of its length before the end, where it leaves free what one points at.</summary>
    private const float k_fadeOut = 1 / 3f;

    private static readonly float[] s_softEnds = [0, 1, 1, 0.1f];

    private readonly Vector3[] m_points = new Vector3[4];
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
        m_lineRenderer.Points = m_points;
        m_lineRenderer.IsInWorldSpace = true;
        if (m_halo.IsAlive())
        {
            m_halo.Points = m_points;
            m_halo.IsInWorldSpace = true;
        }
        m_defaultStartWidth = m_lineRenderer.StartWidth;
        m_defaultEndWidth = m_lineRenderer.EndWidth;
        SetDefaultColors();
    }

    /// <summary>Until somebody aims it, it must not seem to reach to the middle of the world.</summary>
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
        float length = Vector3.Distance(start, end);
        m_points[0] = start;
        m_points[1] = Vector3.Lerp(start, end, length > 2 * k_fadeIn ? k_fadeIn / length : 0.5f);
        m_points[2] = Vector3.Lerp(start, end, 1 - k_fadeOut);
        m_points[3] = end;
    }

    public void SetColors(Colour start, Colour end)
    {
        m_lineRenderer.StartColour = start;
        m_lineRenderer.EndColour = end;
        m_lineRenderer.Strengths = null;
    }

    /// <summary>Null for none.</summary>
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
