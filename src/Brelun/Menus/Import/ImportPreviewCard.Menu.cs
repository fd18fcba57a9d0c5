using static Brelun.Manipulation.OptionsMenuGenerator;

namespace Brelun.Menus;

/// <summary>The menu of a card that the user's account holds.</summary>
public partial class ImportPreviewCard
{
    private MainMenuImportPage? m_importPage;

    /// <summary>Gives the card a menu, in which what has an id in the cloud can be deleted there.</summary>
    public void SetImportPage(MainMenuImportPage page)
    {
        m_importPage = page;
        if (Import is { importId.Length: > 0 })
            OptionsLender.OfferAt(this, AddOptions);
    }

    private void AddOptions(MenuPage menu) =>
        menu.childPages.Add(new MenuPage { title = "Delete", iconPrefab = UIManager.Instance.m_deleteIconPrefab, onClickAction = OnDeleteImport });

    private void OnDeleteImport()
    {
        m_importPage.OrNull()?.OnDeleteImportCallback(Import!.importId);
        Get<OptionsLender>()?.Withdraw();
    }
}
