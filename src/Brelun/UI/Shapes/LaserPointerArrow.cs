/*
 * Draws a line from a start object to a point and sends a bead along it. PointAt sets the line,
 * turns this object so that its z axis runs to the point, and stores the length, on which OnFrame
 * relies to move the bead. Neither end is followed afterwards, so moving ends need PointAt again.
 */
namespace Brelun.UI;

/// <summary>A cord from a window to the object it works on, with a bead that runs along it. It is as dark as windows are: light is what hands point with.</summary>
public sealed class LaserPointerArrow : Component
{
    /// <summary>Where the cord begins.</summary>
    [Authored] public SceneObject m_lineStartPos = null!;

    [Authored(optional: true)] public Template? m_breadCrumbPrefab;

    /// <summary>Lengths of the cord a second.</summary>
    [Authored(optional: true)] public float m_breadcrumbSpeed = 0.5f;

    private LaserLine? m_myLine;
    private SceneObject? m_breadCrumb;
    /// <summary>
    /// Stays 0 until PointAt is called, and OnFrame leaves the bead at rest until then.
    /// </summary>
    private float m_lineLen;
    private float m_lastUIScale = 1;

    protected override void OnCreated()
    {
        if (UIManager.Instance.OrNull()?.m_laserLinePrefab is { } line)
            m_myLine = World.Instantiate(line, SceneObject).Get<LaserLine>();
        // Must come after the line is made, or it only logs the warning. SetColors also drops the
        // line's soft ends, so the cord is equally strong throughout.
        SetLaserColor(UiStyle.s_body);
        if (m_breadCrumbPrefab is null)
            return;
        m_breadCrumb = World.Instantiate(m_breadCrumbPrefab, SceneObject);
        m_breadCrumb.Transform.SetLocalPose(m_lineStartPos.Transform.LocalPosition, Quaternion.Identity);
    }

    public void PointAt(Vector3 worldPosition)
    {
        if (m_myLine.OrNull() is not { } line)
            return;
        Vector3 start = m_lineStartPos.Transform.Position;
        line.SetPositions(start, worldPosition);
        Transform.Rotation = Rotation.LookRotation(worldPosition - start);
        m_lineLen = Vector3.Distance(start, worldPosition);
    }

    public void SetLaserColor(Colour colour)
    {
        if (m_myLine.OrNull() is { } line)
            line.SetColors(colour, colour);
        else
            Log.Warning("laser pointer not initialized yet");
    }

    protected override void OnFrame()
    {
        if (!m_breadCrumb.IsAlive() || m_lineLen <= 0)
            return;
        FollowScale();
        Transform crumb = m_breadCrumb.Transform;
        // At the far end the bead jumps back to the start and takes its next step in the same
        // frame.
        if (Vector3.Distance(crumb.Position, m_lineStartPos.Transform.Position) >= m_lineLen)
            crumb.LocalPosition = m_lineStartPos.Transform.LocalPosition;
        // The step grows with the length, so at speed 0.5 a run takes 2 seconds however long the
        // cord is: for length 3 and a frame of 0.02 s the step is 0.03.
        crumb.LocalPosition += new Vector3(0, 0, World.Clock.FrameDelta * m_breadcrumbSpeed * m_lineLen);
    }

    /// <summary>
    /// Call it only with a living bead, as OnFrame ensures. It passes the interface's scale to the
    /// cord's width and the bead's size, and does nothing while the scale stays the same.
    /// </summary>
    private void FollowScale()
    {
        float scale = UIManager.Instance.OrNull()?.GetParentUITransformScale() ?? 1;
        if (Scalar.Approximately(scale, m_lastUIScale))
            return;
        m_lastUIScale = scale;
        m_myLine.OrNull()?.SetScale(scale);
        m_breadCrumb!.Transform.LocalScale = new Vector3(scale);
    }
}
