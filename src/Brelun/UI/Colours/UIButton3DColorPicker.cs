/*
 * Turns the pointer's place on the disc into a colour, through ColorDisc, and keeps it in the
 * swatch m_colorContainer, which moves along. Pointer updates set the swatch on hover as well;
 * while m_isSelecting is set they also run OnColorPickedEvents, whose listeners can read the
 * colour with GetPickedColor. The places wait in m_lastPositions, which entering and pressing
 * empty, so that a new touch starts from its own first place.
 */
namespace Brelun.UI;

/// <summary>Picks a colour from a disc. While pressed it tells every colour the pointer passes.</summary>
public sealed class UIButton3DColorPicker : UIButton3D, I_OnPointerUpdate
{
    private const float k_defaultRadius = 0.02f;

    /// <summary>The colour follows a hand in the air this much later, so that letting go does not shake it off.</summary>
    private const int k_positionsKept = 15;

    public readonly ListenerList OnColorPickedEvents = new();

    [Authored] public UIColorContainer m_colorContainer = null!;
    [Authored] public Renderer m_insideModelRenderer = null!;
    [Authored] public Renderer m_outsideModelRenderer = null!;
    [Authored] public Material m_colorMaterialInside = null!, m_colorMaterialOutside = null!;
    [Authored] public Material m_grayscaleMaterialInside = null!, m_grayscaleMaterialOutside = null!;

    /// <summary>Radius of the disc in the picker's own space.</summary>
    [Authored(optional: true)] public float m_diskRadius = k_defaultRadius;

    /// <summary>It picks colours. Off, it picks greys.</summary>
    [Authored(optional: true)] public bool m_saturationOn = true;

    private readonly FixedSizeQueue<Vector3> m_lastPositions = new() { Limit = k_positionsKept };
    private bool m_isSelecting;

    protected override void OnCreated()
    {
        base.OnCreated();
        // ColorDisc divides by half the radius, so zero, negative and NaN values are replaced.
        if (m_diskRadius > 0)
            return;
        Log.Error("invalid m_diskRadius");
        m_diskRadius = k_defaultRadius;
    }

    /// <summary>
    /// A press cut short by disabling must not go on telling colours once the picker is enabled
    /// again.
    /// </summary>
    protected override void OnDisabled() => m_isSelecting = false;

    public void SetUseColor(bool useSaturation)
    {
        m_saturationOn = useSaturation;
        m_insideModelRenderer.Material = useSaturation ? m_colorMaterialInside : m_grayscaleMaterialInside;
        if (m_myModel.OrNull() is not { } model)
            return;
        Material outside = useSaturation ? m_colorMaterialOutside : m_grayscaleMaterialOutside;
        // All three states get the same material, so that pointing and pressing leave the look of
        // the disc alone.
        model.m_defaultMaterial = model.m_highlightedMaterial = model.m_clickedMaterial = outside;
        model.SetActiveMaterial(outside);
    }

    protected override void SetLooksOff(bool looksOff)
    {
        base.SetLooksOff(looksOff);
        m_insideModelRenderer.Material = looksOff ? m_myModel.OrNull()?.m_offMaterial : m_saturationOn ? m_colorMaterialInside : m_grayscaleMaterialInside;
    }

    /// <summary>
    /// Colours the swatch alone: it stays where it is and no listener runs.
    /// </summary>
    [Agreed]
    public void SetPickedColor(Colour colour) => m_colorContainer.SetColor(colour);
    public Colour GetPickedColor() => m_colorContainer.GetColor();

    public void OnPointerPositionUpdate(Vector3 worldPosition)
    {
        if (World.Xr.Rig.IsLedByMouse)
            m_lastPositions.Clear();
        m_lastPositions.Enqueue(Transform.ToLocalPoint(worldPosition));
        // This is the oldest place kept. For a hand, the first 15 updates after a clearing all
        // give the first place, and the 16th gives the second. For a mouse the queue was emptied
        // just before, so it is the current place.
        if (!m_lastPositions.TryPeek(out Vector3 place))
            return;
        m_colorContainer.Transform.LocalPosition = place;
        m_colorContainer.SetColor(ColorDisc.At(new Vector2(place.X, place.Y), m_diskRadius, !m_saturationOn));
        m_colorContainer.SceneObject.SetActive(true);
        // Comes after SetColor, as listeners get the colour from the swatch.
        if (m_isSelecting)
            OnColorPickedEvents.Run();
    }

    public override void OnPointerEnter(BodyPartPointerEventData eventData)
    {
        base.OnPointerEnter(eventData);
        m_lastPositions.Clear();
    }

    public override void OnPointerExit(BodyPartPointerEventData eventData)
    {
        base.OnPointerExit(eventData);
        m_colorContainer.SceneObject.SetActive(false);
    }

    public override void OnPointerDown(BodyPartPointerEventData eventData)
    {
        base.OnPointerDown(eventData);
        // What it passed on its way here isn't meant.
        m_lastPositions.Clear();
        m_isSelecting = true;
    }

    public override void OnPointerUp(BodyPartPointerEventData eventData)
    {
        base.OnPointerUp(eventData);
        m_isSelecting = false;
    }
}
