namespace Brelun.Manipulation;

/// <summary>
/// Focus, hold and membership are marks that share one box. A hold hides the focus, and gives way to it at its end; both
/// hide that the object is a member of the group being edited.
/// </summary>
public sealed partial class Beacon
{
    private static readonly Colour s_defaultHighlightColor = new(0, 0.7529412f, 1, 0.827451f);
    private static readonly Colour s_lockedColor = new(1, 0, 0);

    private SelectionBox? m_selectionBoxGizmo;
    private XRayView? m_xRayView;
    private Colour m_highlightColor = s_defaultHighlightColor;
    private bool m_lockedToUserTransform;
    private bool m_selecting;
    private bool m_highlighting;
    private bool m_isMember;

    public void Highlight()
    {
        if (m_highlighting)
            return;
        m_highlighting = true;
        GetSelectionGizmo().Colour = m_highlightColor;
    }

    public void StopHighlight()
    {
        if (!m_highlighting)
            return;
        RemoveSelectionGizmo();
        m_highlighting = false;
    }

    public void BeginDrawSelectionBox()
    {
        if (m_selecting)
            return;
        m_selecting = true;
        GetSelectionGizmo().Colour = UiStyle.s_held;
    }

    public void StopDrawSelectionBox()
    {
        if (!m_selecting)
            return;
        RemoveSelectionGizmo();
        m_selecting = false;
    }

    public void ChangeSelectionBoxColorTemporarily(Colour colour)
    {
        if (m_selecting)
            GetSelectionGizmo().Colour = colour;
    }

    /// <summary>Takes the box away, unless the other mark still needs it.</summary>
    public void RemoveSelectionGizmo()
    {
        if (m_selecting && m_highlighting)
            GetSelectionGizmo().Colour = m_highlightColor;
        else if (m_selecting || m_highlighting)
            ShowMembership();
    }

    public void MarkAsMember(bool isMember)
    {
        if (m_isMember == isMember)
            return;
        m_isMember = isMember;
        if (!m_selecting && !m_highlighting)
            ShowMembership();
    }

    private void ShowMembership()
    {
        GetSelectionGizmo().Colour = UiStyle.s_honey;
        GetSelectionGizmo().IsEnabled = m_isMember;
    }

    /// <summary>The box, switched on.</summary>
    public SelectionBox GetSelectionGizmo()
    {
        m_selectionBoxGizmo = m_selectionBoxGizmo.OrNull() ?? SceneObject.Add<SelectionBox>();
        m_selectionBoxGizmo.IsEnabled = true;
        return m_selectionBoxGizmo;
    }

    /// <summary>Makes the object's focus red, as users can't move it. A box drawn already keeps its colour.</summary>
    public void MarkAsLockedToUserTransform(bool isLocked)
    {
        m_lockedToUserTransform = isLocked;
        m_highlightColor = isLocked ? s_lockedColor : s_defaultHighlightColor;
    }

    public bool IsLockedToUserTransform() => m_lockedToUserTransform;

    [Agreed]
    public void OverrideHighlightColor(Colour colour) => m_highlightColor = colour;
    [Agreed]
    public void RestoreDefaultHighlightColor() => m_highlightColor = s_defaultHighlightColor;
    public Colour GetDefaultSelectionColor() => UiStyle.s_held;

    /// <summary>Shows the owner through whatever stands before it.</summary>
    /// <param name="duration">Seconds; 0 or less for good.</param>
    public void BeginXRayView(float duration)
    {
        m_xRayView = m_xRayView.OrNull() ?? SceneObject.Add<XRayView>();
        m_xRayView.TimeLeft = duration > 0 ? duration : null;
        m_xRayView.IsEnabled = true;
    }
}
