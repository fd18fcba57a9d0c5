namespace Brelun.Manipulation;

public sealed partial class OptionsMenuGenerator
{
    /// <summary>
    /// Describes a page of a round menu and the button that leads there. Without children it is only the button.
    /// Templates that are left out are the generator's own.
    /// </summary>
    public sealed class MenuPage
    {
        /// <summary>Title of the page, also on its button.</summary>
        public string title = "";

        public readonly List<MenuPage> childPages = [];

        /// <summary>What the button does, or for a first page the one in its middle.</summary>
        public Action? onClickAction;

        public string centerButtonTitle = "";
        public Template? centerButtonPrefab;
        public Template? pagePrefab;
        public Template? buttonPrefab;
        public Template? iconPrefab;

        /// <summary>Data of whoever describes the menu, handed on to the page and its buttons.</summary>
        public object? metadata1, metadata2, metadata3;

        /// <summary>What the button does, in a few words.</summary>
        public string description = "";

        /// <summary>The page made from this.</summary>
        public SceneObject? uiContent;

        /// <summary>The button made from this: of a first page, the one in its middle.</summary>
        public UIButton3D? button;
    }

    /// <summary>Where a button lies on its ring.</summary>
    public readonly record struct ButtonLayerLayout(int buttonIdx, int totalButtonsThisLayer, float innerRadius, float outerRadius);

    /// <summary>A kind of item as menus show it.</summary>
    public sealed record ItemSubTypeMetaData(string itemSubType, string label, Template iconPrefab);

    /// <summary>Leads to all items of a type.</summary>
    public sealed record StoreEntry(string label, ItemType itemType, Template iconPrefab);
}
