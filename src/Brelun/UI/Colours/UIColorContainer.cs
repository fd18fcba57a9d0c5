/*
 * Keeps its colour in the icon's material, which the first set or get replaces with a copy of its
 * own.
 */
namespace Brelun.UI;

/// <summary>A swatch: a spot that shows one colour.</summary>
public sealed class UIColorContainer : Component
{
    [Authored] public Renderer m_colorIconRenderer = null!;

    private Material? m_iconMaterial;

    private Material IconMaterial => m_iconMaterial ??= TakeOwnMaterial();

    public void SetColor(Colour colour) => IconMaterial.Colour = colour;
    public Colour GetColor() => IconMaterial.Colour;

    /// <summary>
    /// Without the copy, other renderers that share the material would change colour too.
    /// </summary>
    private Material TakeOwnMaterial()
    {
        Material own = m_colorIconRenderer.Material?.Clone() ?? new Material(Shading.Unlit, Colour.White);
        m_colorIconRenderer.Material = own;
        return own;
    }
}
