/*
 * Connects the slot buttons of one box with its storage, to save if a request is given and to load
 * if not. ConfigureWith needs the buttons to exist, as Slots looks for them below the page. Hiding
 * or disabling the page drops the request and asks for the slot menu back.
 */
namespace Brelun.Menus;

/// <summary>The slots of a box: to save into one, or to take out what is in it.</summary>
public sealed partial class InventoryBoxContentsPage : OptionsMenuPage
{
    private InventoryStorage m_storage = null!;
    private string m_selectedBag = "";
    private bool m_isSaveMode;

    private List<InventoryButtonSaveLoad> Slots => SceneObject.GetAllBelow<InventoryButtonSaveLoad>(inactiveToo: true);

    internal void ConfigureWith(InventoryStorage storage, string boxId, InventorySaveRequest? save)
    {
        (m_storage, m_selectedBag, m_isSaveMode) = (storage, boxId, save is not null);
        if (save is not null)
            PrepareSaving(save);
        foreach (InventoryButtonSaveLoad slot in Slots)
        {
            // Put there by InventoryBox.ShowContents; the cast relies on it being a string.
            var slotId = (string)slot.GetMetadata2()!;
            if (m_isSaveMode)
                m_confirmTrigger!.RegisterPopupMenuDismisingElement(slot);
            else
                OfferMenuOf(slot, slotId);
            slot.SetParameters(storage, boxId, slotId, m_isSaveMode, this);
        }
    }

    public override void SetActive(bool value)
    {
        base.SetActive(value);
        if (value)
            return;
        ForgetSave();
        // Asked for before the page is destroyed, since a lent menu may hang elsewhere.
        AskForMenuBack();
        SceneObject.Destroy();
    }

    public override void OnParentWindowHiding()
    {
        ForgetSave();
        AskForMenuBack();
    }

    protected override void OnDisabled()
    {
        ForgetSave();
        AskForMenuBack();
    }

    protected override void OnDestroyed()
    {
        ReturnThumbnail();
        base.OnDestroyed();
    }
}
