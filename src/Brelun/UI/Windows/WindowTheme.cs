namespace Brelun.UI;

[Pending]
public sealed class WindowTheme
{
    public Colour GetProjectionColor() => default;
    public Material? GetDefaultMaterial() => null;
    public Material? GetHighlightedMaterial() => null;
    public Material? GetSelectedMaterial() => null;
    public Material? GetFrameMaterial() => null;
}
