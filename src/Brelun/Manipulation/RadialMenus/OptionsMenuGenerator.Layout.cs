/*
 * Holds the templates and tables from which the generator builds menus. The page and button
 * templates here step in where a MenuPage names none of its own.
 */
namespace Brelun.Manipulation;

public sealed partial class OptionsMenuGenerator
{
    [Authored] public Template m_menuPrefab = new("Options menu", scope => scope.Add<UIWindow3D>());
    [Authored] public Template m_pagePrefab = OptionsMenuPage.MakeTemplate<OptionsMenuPage>("Options page");
    [Authored] public Template m_buttonPrefab = Ui.RingButtonTemplate;
    [Authored(optional: true)] public MenuPage m_buildPageDataStructure = new();

    [Authored]
    public StoreEntry[] m_homeStoreEntries =
    [
        new("Toys", ItemType.Toys, IconTemplate.Make("Toys", Icons.Mode)),
        new("Props", ItemType.Props, IconTemplate.Make("Props", Icons.Cube)),
        new("Tools", ItemType.Tools, IconTemplate.Make("Tools", Icons.Tools)),
    ];

    /// <summary>
    /// GetItemSubtypeMetaData searches this by the first value, with exact case. Of two entries
    /// with the same one, the later wins.
    /// </summary>
    [Authored]
    public ItemSubTypeMetaData[] m_itemSubtypeMetadata =
    [
        new("Airplanes", "Airplanes", IconTemplate.Make("Airplanes", Icons.Airplane)),
        new("Cars", "Cars", IconTemplate.Make("Cars", Icons.Car)),
        new("Characters", "Characters", IconTemplate.Make("Characters", Icons.Horse)),
    ];
}
