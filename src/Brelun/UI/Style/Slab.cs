namespace Brelun.UI;

/// <summary>
/// The shape that panels, buttons, fields and handles share: a flat face with rounded corners, a bevel and walls. The
/// middle of the face is the origin and the body lies behind it. Lengths are in metres.
/// </summary>
public readonly record struct Slab(float Width, float Height, float Radius)
{
    public float Thickness { get; init; } = UiStyle.k_slabHeight;
    public float Bevel { get; init; } = UiStyle.k_slabBevel;

    /// <summary>Strength of the soft shadow on the ground below; it is part 1 of the mesh.</summary>
    public float Shadow { get; init; } = UiStyle.k_slabShadow;

    /// <summary>How far the shadow reaches beyond the outline, and how far it lies below. By default as the thickness wants it.</summary>
    public float? ShadowReach { get; init; }
    public float? ShadowDrop { get; init; }

    /// <summary>How much the colour fades from the upper edge of the face to the lower one.</summary>
    public float Fade { get; init; } = UiStyle.k_slabFade;

    /// <summary>Dark below its upper edge, as if it were cut into the ground.</summary>
    public bool IsHollow { get; init; }

    /// <summary>Whether it has a back: it stands free in the room, so that people walk round it.</summary>
    public bool HasBack { get; init; }

    /// <summary>Whether its bevel takes the same light all round: a line that shows the state.</summary>
    public bool IsOutlined { get; init; }
}
