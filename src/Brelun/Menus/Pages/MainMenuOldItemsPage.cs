using Brelun.VoxelEditor;
using static Brelun.Manipulation.OptionsMenuGenerator;

namespace Brelun.Menus;

/// <summary>The whole catalogue as round menus: kinds of things, then the things themselves.</summary>
public sealed class MainMenuOldItemsPage : UIPage3D, I_UiLayout<MainMenuOldItemsPage>
{
    [Authored] public RoundWindow m_containingWindow = null!;

    public static void Layout(MainMenuOldItemsPage page, Ui ui) => page.m_containingWindow = ui.RoundWindow("Catalogue", isBelowTitle: true);

    protected override void OnStart()
    {
        base.OnStart();
        OptionsMenuGenerator generator = OptionsMenuGenerator.Instance;
        var root = new MenuPage { title = "Build", iconPrefab = UIManager.Instance.m_toolsIconPrefab };
        foreach (StoreEntry entry in generator.m_homeStoreEntries)
            AddUnlessEmpty(root, MakePage(entry, generator));
        // One kind alone is no choice.
        if (root.childPages is [var only])
            root = only;
        SceneObject first = generator.GenerateUIPagesFromData(root, m_containingWindow.SceneObject, null, WindowThemeManager.Instance.GetWindowTheme(0));
        m_containingWindow.ShowPage(first.Get<UIPage3D>());
    }

    private static MenuPage MakePage(StoreEntry entry, OptionsMenuGenerator generator)
    {
        var page = new MenuPage { title = entry.label, iconPrefab = entry.iconPrefab };
        List<string> subtypes = ItemSystemUtility.GetAllSubtypes(entry.itemType);
        if (subtypes.Count == 0)
            AddItems(page, ItemSystemUtility.GetAllTypeItems<ItemBase>(entry.itemType));
        foreach (string subtype in subtypes)
        {
            ItemSubTypeMetaData? metadata = generator.GetItemSubtypeMetaData(subtype);
            var child = new MenuPage { title = metadata?.label ?? subtype, iconPrefab = metadata?.iconPrefab };
            AddItems(child, ItemSystemUtility.GetAllSubtypeItems<ItemBase>(entry.itemType, [subtype]));
            AddUnlessEmpty(page, child);
        }
        return page;
    }

    /// <summary>Only what can be made.</summary>
    private static void AddItems(MenuPage page, List<ItemBase> items)
    {
        foreach (ItemBase item in items.Where(item => item.itemPrefab is not null))
            page.childPages.Add(new MenuPage
            {
                title = item.itemName,
                buttonPrefab = ButtonBuildPremade.Template,
                metadata1 = item.itemID,
                metadata2 = item.itemType,
            });
    }

    private static void AddUnlessEmpty(MenuPage page, MenuPage child)
    {
        if (child.childPages.Count > 0)
            page.childPages.Add(child);
    }
}
