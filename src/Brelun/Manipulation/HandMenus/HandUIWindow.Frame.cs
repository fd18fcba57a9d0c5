/*
 * Builds the ring lazily from two arc models tilted 90 and -90 degrees, and the title from a
 * prefab the first time a title change is reported. Showing a page shapes the ring to that page's
 * disc radius, places both halves, then positions the title. The title's distance comes from
 * m_currentDiskRadius, which ShowTouchpadCursor sets, so the cursor state has to be updated before
 * the title is placed. OffsetFrame stores one height that ring and title share.
 */
namespace Brelun.Manipulation;

/// <summary>The ring around the disc, in two halves, and the title before it.</summary>
public partial class HandUIWindow
{
    /// <summary>How much of the ring lies beyond the disc.</summary>
    private const float k_ringWidth = 0.001f;

    private const float k_titleGap = 0.003f;
    private const float k_leastTitleDistance = 0.02f;

    /// <summary>Distance between the middle and each half of the ring.</summary>
    private const float k_frameZOffset = 0.00025f;

    private ArcModelGenerator? m_topFrame;
    private ArcModelGenerator? m_bottomFrame;
    private UIText3D? m_titleText;
    /// <summary>
    /// Read by both PlaceFrames and PositionTitle, so a change needs both calls, as in OffsetFrame.
    /// </summary>
    private float m_frameYOffset;

    public override void WindowOrPageTitleChanged()
    {
        base.WindowOrPageTitleChanged();
        if (!m_titleText.IsAlive())
        {
            m_titleText = World.Instantiate(UIManager.Instance.m_chuiTitleTextPrefab, SceneObject).Get<UIText3D>()!;
            m_titleText.Transform.LocalEuler = new Vector3(90, 0, 0);
        }
        if (GetCHUITitleToSet() is { } title)
        {
            // The text goes in before PositionTitle, which gives up on a title without visible
            // text and is also what switches the title on.
            m_titleText.SetText(title);
            PositionTitle();
        }
        else
        {
            m_titleText.SetActive(false);
        }
    }

    /// <summary>The page's own title goes before the window's; null for none.</summary>
    protected virtual string? GetCHUITitleToSet() => TitleOf(this);

    /// <summary>
    /// An empty page title counts as none. Page "Options" in window "Hand menu" gives "Options";
    /// page "" gives "Hand menu"; two empty titles give null, which hides the text.
    /// </summary>
    protected static string? TitleOf(I_UIWindow window)
    {
        string? page = window.GetCurrentActivePage()?.GetTitle();
        return !string.IsNullOrEmpty(page) ? page : window.GetTitle() is { Length: > 0 } title ? title : null;
    }

    public void PositionTitle()
    {
        if (m_titleText.OrNull() is not { } title || !title.HasVisibleText())
            return;
        title.SetActive(true);
        // The larger of the two distances wins: a disc of 0.01 or 0.02 puts the title at z =
        // -0.023, one of 0.03 at -0.033.
        title.Transform.LocalPosition = new Vector3(0, m_frameYOffset + title.m_depth / 2, -k_titleGap - MathF.Max(k_leastTitleDistance, m_currentDiskRadius));
    }

    /// <summary>Raises ring and title above the middle of the disc.</summary>
    public void OffsetFrame(float yDist)
    {
        m_frameYOffset = yDist;
        PlaceFrames();
        PositionTitle();
    }

    /// <summary>
    /// Leaves the title alone; it follows title changes only.
    /// </summary>
    public void ClearPageDecorations()
    {
        HideTouchpadCursor();
        ResetToNoContextMenuAvailable();
        ShowFrames(false);
    }

    private void ShowFrames(I_UIPage page)
    {
        m_topFrame = m_topFrame.OrNull() ?? MakeFrame(90);
        m_bottomFrame = m_bottomFrame.OrNull() ?? MakeFrame(-90);
        if (page is HandUIPage { m_cursorDiskRadius: var radius })
        {
            // A page without a disc has radius 0: the halves keep their last shape and are merely
            // hidden.
            if (radius > 0)
            {
                Shape(m_topFrame, m_bottomFrame, radius);
                PlaceFrames();
            }
            ShowFrames(radius > 0);
        }
        else
        {
            Log.Error("how are we showing a page that's not a handuipage?");
        }
        PositionTitle();
    }

    private void ShowFrames(bool isShown)
    {
        m_topFrame.OrNull()?.SceneObject.SetActive(isShown);
        m_bottomFrame.OrNull()?.SceneObject.SetActive(isShown);
    }

    private void PlaceFrames()
    {
        if (!m_topFrame.IsAlive() || !m_bottomFrame.IsAlive())
            return;
        m_topFrame.Transform.LocalPosition = new Vector3(0, m_frameYOffset, k_frameZOffset);
        m_bottomFrame.Transform.LocalPosition = new Vector3(0, m_frameYOffset, -k_frameZOffset);
    }

    private ArcModelGenerator MakeFrame(float tilt)
    {
        SceneObject sceneObject = World.Instantiate(UIManager.Instance.m_chuiOuterFramePrefab, SceneObject);
        sceneObject.Transform.LocalEuler = new Vector3(tilt, 0, 0);
        // Stays hidden until ShowFrames has given it a shape and a place.
        sceneObject.SetActive(false);
        return sceneObject.Get<ArcModelGenerator>()!;
    }

    private static void Shape(ArcModelGenerator top, ArcModelGenerator bottom, float radius)
    {
        float inner = radius - k_frameZOffset;
        // Both halves get their radii together, so checking the top one is enough to skip
        // UpdateData. For a radius of 0.02 the ring runs from 0.01975 to 0.021.
        if (Scalar.Approximately(top.innerRadius, inner))
            return;
        foreach (ArcModelGenerator frame in (ReadOnlySpan<ArcModelGenerator>)[top, bottom])
        {
            frame.innerRadius = inner;
            frame.outerRadius = radius + k_ringWidth;
            frame.UpdateData();
        }
    }
}
