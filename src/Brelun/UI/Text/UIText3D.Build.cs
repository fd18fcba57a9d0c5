/*
 * Builds, renews and removes the child object that carries a text's letters. InitializeOnDemand
 * does the first build through TextService and sets m_initialized, which turns later calls back at
 * once. Rebuild renews the letters, and Uninitialize clears the state so that the next call builds
 * again. AdjustOffsetForAlignment follows each build, and subclasses override it to lay out what
 * depends on the size of the letters.
 */
using Platform.Text;

namespace Brelun.UI;

public partial class UIText3D
{
    /// <summary>Regenerates the text with all fields as they are now.</summary>
    public void Rebuild()
    {
        if (!m_initialized)
        {
            InitializeOnDemand();
            return;
        }
        if (!m_myTextData.IsAlive())
            return;
        TextService.Instance.RebuildTextObject(this);
        AdjustOffsetForAlignment();
    }

    /// <summary>Whether a ray meets the text's letters or the plates behind them.</summary>
    internal bool IsMetBy(Ray ray, float length) => m_textMeshFilter.OrNull() is { } text && text.SceneObject.GetAllBelow<MeshRenderer>()
        .Any(part => part.Mesh is { } mesh && World.Physics.Baked.IsMet(mesh, part.Transform, ray, length));

    /// <summary>How far the plates behind solid letters reach beyond those, on each side.</summary>
    internal Vector3 PlateRim =>
        m_textMeshFilter.OrNull() is { Mesh: { } letters } text && text.SceneObject.Children is [var plates, ..] && plates.Get<MeshRenderer>()?.Mesh is { } mesh
            ? Vector3.Max(mesh.Bounds.Extents - letters.Bounds.Extents, Vector3.Zero)
            : Vector3.Zero;

    /// <summary>Takes the text object away until the next build.</summary>
    public void Uninitialize()
    {
        if (!m_initialized)
            return;
        m_myTextData.OrNull()?.Destroy();
        // InitializeOnDemand would adopt a live object left here instead of building one.
        m_myTextData = null;
        m_textMeshFilter = null;
        m_initialized = false;
    }

    protected virtual void InitializeOnDemand()
    {
        if (m_initialized)
            return;
        // A cloned text has a copied object but not the flag: that object is adopted as it is.
        if (m_myTextData.IsAlive())
        {
            m_initialized = true;
            return;
        }
        // The flag stays false for an empty text, so that SetText builds the object once there are
        // letters.
        if (m_text.Length == 0)
            return;
        // Set before the layout below: overrides of AdjustOffsetForAlignment ask for the bounds,
        // which leads back into this method.
        m_initialized = true;
        TextService service = TextService.Instance;
        m_frontMaterial ??= service.GetDefaultFrontMaterial();
        m_sideMaterial ??= service.GetDefaultSideMaterial();
        Repair();
        m_myTextData = service.GetTextObject(this);
        m_textMeshFilter = m_myTextData.Get<MeshRenderer>();
        AdjustOffsetForAlignment();
        ShowIfOff();
    }

    /// <summary>Moves the letters to their side: left-aligned texts begin at the origin, right-aligned ones end there.</summary>
    protected virtual void AdjustOffsetForAlignment()
    {
        if (!m_myTextData.IsAlive())
            return;
        if (!m_textMeshFilter.IsAlive())
        {
            // An adopted copy has its object but not yet this reference.
            m_textMeshFilter = m_myTextData.Get<MeshRenderer>();
            Log.Warning("why was there no mesh filter on text?");
        }
        if (m_textMeshFilter.OrNull()?.Mesh is not { } mesh)
            return;
        // Letters centred on their origin and 0.2 wide have extents of 0.1: moved by 0.1 they span
        // 0 to 0.2, by -0.1 they span -0.2 to 0.
        float offset = m_alignment switch
        {
            TextJustify.Left => mesh.Bounds.Extents.X,
            TextJustify.Right => -mesh.Bounds.Extents.X,
            _ => 0,
        };
        m_myTextData.Transform.LocalPosition = new Vector3(offset, 0, 0);
    }

    internal virtual TextStyle GetStyle() => new()
    {
        Font = m_font,
        Size = m_size,
        Depth = m_depth,
        LineWidth = m_lineWidth,
        MostLines = m_mostLines,
        LineSpacing = m_lineSpacing,
        IsVertical = m_verticalLayout,
        Justify = m_alignment,
        Anchor = m_textAnchor,
        ZAnchor = m_anchorZ,
        FrontColour = m_frontColor,
        SideColour = m_sideColor,
        PlateColour = m_plateColor,
        IsSolid = m_isSolid,
    };

    /// <summary>
    /// Writes corrections into the fields before the first build. A line width of 0 is valid and
    /// leaves lines whole, whereas a size or depth of 0 gives way to the default.
    /// </summary>
    private void Repair()
    {
        if (m_lineWidth < 0)
        {
            Log.Warning("negative line width");
            m_lineWidth = 0;
        }
        if (m_size <= 0)
        {
            Log.Warning("Invalid size");
            m_size = k_defaultSize;
        }
        if (m_depth <= 0)
        {
            Log.Warning("Invalid depth");
            m_depth = k_defaultDepth;
        }
    }
}
