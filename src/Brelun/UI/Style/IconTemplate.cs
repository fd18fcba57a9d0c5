namespace Brelun.UI;

/// <summary>An icon as an object of its own, for places that take a template.</summary>
public static class IconTemplate
{
    /// <param name="size">Side of the icon's square.</param>
    public static Template Make(string name, string icon, float size = UiStyle.k_ringIcon) => new(name, scope => Ui.AddIcon(scope.Root, icon, size));
}
