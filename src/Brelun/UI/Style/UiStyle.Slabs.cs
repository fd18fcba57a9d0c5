/*
 * Describes the shapes of the interface's parts as Slab values, worked out from a size and the
 * measures of UiStyle. No mesh is built here: UiAssets.MeshOf does that and caches it by the slab,
 * so equal slabs share one. Popup, Hollow and Field start from another shape and change only what
 * they name, so an edit to Plate or Groove reaches them too.
 */
namespace Brelun.UI;

public static partial class UiStyle
{
    public static Slab Body(Vector2 size) => new(size.X, size.Y, k_windowRadius)
    {
        Thickness = k_windowThickness,
        Bevel = k_windowBevel,
        Shadow = 0.34f,
        ShadowReach = 0.016f,
        ShadowDrop = 0.005f,
        Fade = 0.05f,
        HasBack = true,
    };

    /// <summary>The back of a body of this size.</summary>
    public static Slab Back(Vector2 size) => new(size.X, size.Y, k_windowRadius) { Shadow = 0 };

    /// <summary>
    /// The rim comes off both sides, so 0.2 by 0.1 leaves 0.176 by 0.076; both lengths must exceed
    /// 0.024.
    /// </summary>
    public static Slab BackField(Vector2 size) => new(size.X - 2 * k_backRim, size.Y - 2 * k_backRim, k_plateRadius) { Shadow = 0 };

    public static Slab Plate(Vector2 size) => new(size.X, size.Y, k_plateRadius)
    {
        Thickness = k_plateHeight,
        Bevel = 0.0004f,
        Shadow = 0.3f,
        Fade = 0.05f,
    };

    public static Slab Popup(Vector2 size) => Plate(size) with { Thickness = 0.002f, Bevel = k_fieldEdge, Shadow = 0.6f };

    public static Slab Widget(Vector2 size) => new(size.X, size.Y, k_widgetRadius);

    /// <summary>A hollow to slide or type in.</summary>
    public static Slab Groove(Vector2 size) => new(size.X, size.Y, MathF.Min(k_widgetRadius, size.Y / 2))
    {
        Thickness = k_grooveHeight,
        Bevel = k_grooveEdge,
        Shadow = 0,
        Fade = 0,
        IsHollow = true,
    };

    /// <summary>A groove that shows something.</summary>
    public static Slab Hollow(Vector2 size) => Groove(size) with { Radius = k_plateRadius };

    /// <summary>A groove that is a widget itself.</summary>
    public static Slab Field(Vector2 size) => Groove(size) with { Bevel = k_fieldEdge, IsOutlined = true };

    public static Slab Tag(Vector2 size) => new(size.X, size.Y, k_cellRadius) { Thickness = k_plateHeight };

    /// <summary>
    /// Half the side as radius rounds the square to a circle.
    /// </summary>
    public static Slab Knob(float diameter) => new(diameter, diameter, diameter / 2) { Thickness = k_knobHeight, Shadow = 0.4f };
}
