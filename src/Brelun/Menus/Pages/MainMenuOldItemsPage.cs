/*
 * Builds the catalogue once, in OnStart: first a tree of MenuPage data, then the real pages, which
 * OptionsMenuGenerator makes from it inside the round window. AddKinds decides for each store
 * entry whether the type or its subtypes become menu pages, and AddUnlessEmpty fills such a page
 * and hangs it under the root. The tree has to be complete before it is handed over.
 */
using Brelun.VoxelEditor;
using static Brelun.Manipulation.OptionsMenuGenerator;

namespace Brelun.Menus;

/// <summary>The whole catalogue as round menus: kinds of things, then the things themselves.</summary>
public sealed class MainMenuOldItemsPage : UIPage3D, I_UiLayout<MainMenuOldItemsPage>
{
    [Authored] public RoundWindow m_containingWindow = null!;

    public static void Layout(MainMenuOldItemsPage page, Ui ui) => page.m_containingWindow = ui.RoundWindow("Catalogue");

    protected override void OnStart()
    {
        base.OnStart();
        OptionsMenuGenerator generator = OptionsMenuGenerator.Instance;
        // The centre button of the first page leads out of the catalogue, by clearing what the
        // main menu shows. That needs a MainMenuWindow above this object.
        var root = new MenuPage
        {
            title = "Build",
            centerButtonTitle = "Back",
            iconPrefab = UIManager.Instance.m_backIconPrefab,
            onClickAction = SceneObject.GetAbove<MainMenuWindow>()!.ClearShownPage,
        };
        foreach (StoreEntry entry in generator.m_homeStoreEntries)
            AddKinds(root, entry, generator);
        SceneObject first = generator.GenerateUIPagesFromData(root, m_containingWindow.SceneObject, null, WindowThemeManager.Instance.GetWindowTheme(0));
        m_containingWindow.ShowPage(first.Get<UIPage3D>());
    }

    /// <summary>Adds a kind of things to the menu. Types with subtypes are offered by these: one press less.</summary>
    private static void AddKinds(MenuPage root, StoreEntry entry, OptionsMenuGenerator generator)
    {
        List<string> subtypes = ItemSystemUtility.GetAllSubtypes(entry.itemType);
        // Only a type without subtypes gets a page under its own label. One with three subtypes
        // adds up to three pages to the root instead, and the loop below does nothing for the
        // first kind.
        if (subtypes.Count == 0)
            AddUnlessEmpty(root, entry.label, entry.iconPrefab, ItemSystemUtility.GetAllTypeItems<ItemBase>(entry.itemType));
        foreach (string subtype in subtypes)
        {
            ItemSubTypeMetaData? metadata = generator.GetItemSubtypeMetaData(subtype);
            // A subtype without metadata is still offered, with its own key as title and without
            // an icon.
            AddUnlessEmpty(root, metadata?.label ?? subtype, metadata?.iconPrefab, ItemSystemUtility.GetAllSubtypeItems<ItemBase>(entry.itemType, [subtype]));
        }
    }

    /// <summary>Adds a page with those things that can be made, if there are any.</summary>
    private static void AddUnlessEmpty(MenuPage root, string title, Template? icon, List<ItemBase> items)
    {
        // Filled first and attached last, so a kind without anything to make leaves no empty page
        // in the menu.
        var page = new MenuPage { title = title, iconPrefab = icon };
        foreach (ItemBase item in items.Where(item => item.itemPrefab is not null))
            page.childPages.Add(new MenuPage
            {
                title = item.itemName,
                buttonPrefab = ButtonBuildPremade.Template,
                metadata1 = item.itemID,
                metadata2 = item.itemType,
            });
        if (page.childPages.Count > 0)
            root.childPages.Add(page);
    }
}
