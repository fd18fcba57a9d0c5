using static Brelun.Manipulation.OptionsMenuGenerator;

namespace Brelun.Menus;

/// <summary>The menu of a card that the user's account holds.</summary>
public partial class ImportPreviewCard : I_UIContextOptionLender
{
    private const int k_menuTheme = 2;

    private MainMenuImportPage? m_importPage;
    private I_UIContextOptionBorrower? m_currentContextBorrower;
    private UIWindow3D? m_currentContextMenu;
    private bool m_offeringContextMenu;

    protected override void OnDisabled()
    {
        StopOfferingContextMenu();
        base.OnDisabled();
    }

    protected override void OnDestroyed()
    {
        CloseContextMenu();
        base.OnDestroyed();
    }

    /// <summary>What has an id in the cloud can be deleted there.</summary>
    public void SetImportPage(MainMenuImportPage page)
    {
        m_importPage = page;
        if (Import is not { importId.Length: > 0 } || m_offeringContextMenu)
            return;
        m_offeringContextMenu = true;
        UIContextOptionContainer container = SceneObject.Add<UIContextOptionContainer>();
        container.SetContextResponder(this);
        container.SetContextID(0);
    }

    public bool IsContextAvailable(object? contextId) => m_offeringContextMenu;

    public SceneObject? GetContextWithID(object? contextId, I_UIContextOptionBorrower borrower, BPNode bodyPartNode, out Transform? targetTransform)
    {
        targetTransform = Transform;
        if (!m_offeringContextMenu)
        {
            Log.Error("Why did i get a get context request when we were not offering one?");
            return null;
        }
        CloseContextMenu();
        m_currentContextBorrower = borrower;
        var menu = new MenuPage { title = "Options", centerButtonTitle = "Close", onClickAction = CloseContextMenu };
        menu.childPages.Add(new MenuPage { title = "Delete", iconPrefab = UIManager.Instance.m_deleteIconPrefab, onClickAction = OnDeleteImport });
        m_currentContextMenu = OptionsMenuGenerator.Instance.GenerateOptionsMenuFromData(menu, "Options", WindowThemeManager.Instance.GetWindowTheme(k_menuTheme));
        return m_currentContextMenu.SceneObject;
    }

    public void TakeContextMenuBack(SceneObject aContext, object? contextId)
    {
        m_currentContextBorrower = null;
        m_currentContextMenu.OrNull()?.SceneObject.Destroy();
        m_currentContextMenu = null;
    }

    private void CloseContextMenu()
    {
        I_UIContextOptionBorrower? borrower = m_currentContextBorrower;
        m_currentContextBorrower = null;
        borrower.OrNull()?.ReturnContextMenuBack(this);
    }

    private void OnDeleteImport()
    {
        m_importPage.OrNull()?.OnDeleteImportCallback(Import!.importId);
        StopOfferingContextMenu();
    }

    private void StopOfferingContextMenu()
    {
        if (!m_offeringContextMenu)
            return;
        m_offeringContextMenu = false;
        CloseContextMenu();
        Get<UIContextOptionContainer>()?.Destroy();
    }
}
