/*
 * Takes content out of a box and lends out the menu of a slot. LoadRequest starts a read from disk
 * and sends the drop place along, with which PersistenceLoadOperationComplete spawns the item.
 * GetContextWithID lends one menu, kept for all slots, and remembers its borrower in
 * m_contextMenuBorrower. AskForMenuBack asks that borrower to return it, and TakeContextMenuBack
 * hangs it below the page again, ready for the next loan.
 */
using Brelun.Physics;

namespace Brelun.Menus;

public sealed partial class InventoryBoxContentsPage : I_PersistenceAsyncCallback, I_UIContextOptionLender
{
    private const float k_timeToClose = 0.001f;

    private SaveLoadContextMenu? m_loadContextMenu;
    private I_UIContextOptionBorrower? m_contextMenuBorrower;
    private SceneObject? m_contextMenuTarget;

    /// <summary>Where an item was dropped, in stage space.</summary>
    private sealed record SpawnParameters(Vector3 spawnPos, Quaternion spawnRot);

    internal void LoadRequest(string slotId, Vector3 positionInStage, Quaternion rotationInStage)
    {
        string name = m_storage.GetContentFilename(m_selectedBag, slotId)!;
        if (PersistenceManager.Instance.DataFileExists(name))
            PersistenceManager.Instance.LoadDataFromDiskAsync(name, this, new SpawnParameters(positionInStage, rotationInStage));
        else
            Log.Error($"file did not exist: {name}");
    }

    void I_PersistenceAsyncCallback.PersistenceLoadOperationComplete(object? result, string filename, object? yourParameters)
    {
        // The stage is asked for only now, as it may have changed or gone during the read. A wrong
        // result, a lost place and a missing stage all end in the same message.
        if (result is not DataSave save || yourParameters is not SpawnParameters place || GameManager.Instance.GetStage() is not { } stage)
        {
            Log.Error($"could not spawn from disk: {filename}");
            FloatingTextManager.Instance.Display("Failed to spawn item");
            return;
        }
        SceneObject? item = ItemManager.Instance.Spawn(save.persistentData, save.binaryDataRepository, place.spawnPos, place.spawnRot, stage.GetNetworkViewId());
        GameUtils.HandleNewItemSpawnLogic(item);
    }

    public SceneObject? GetContextWithID(object? contextId, I_UIContextOptionBorrower borrower, BPNode bodyPartNode, out Transform? targetTransform)
    {
        targetTransform = null;
        if (m_isSaveMode || contextId is not string slotId)
            return null;
        // One menu serves all slots, so an earlier borrower has to return it before it is
        // configured anew. It must also precede the assignment of the new borrower, because
        // TakeContextMenuBack clears that field.
        AskForMenuBack();
        string name = m_storage.GetContentFilename(m_selectedBag, slotId)!;
        if (!PersistenceManager.Instance.DataFileExists(name))
        {
            Log.Error($"How on earth content doesn't exist? {name}");
            return null;
        }
        if (!m_loadContextMenu.IsAlive())
            m_loadContextMenu = World.Instantiate(SaveLoadContextMenu.Template, SceneObject).Get<SaveLoadContextMenu>()!;
        m_loadContextMenu.Configure(this, m_selectedBag, slotId, name);
        m_contextMenuBorrower = borrower;
        // They would stand before the menu.
        Slots.ForEach(slot => slot.HidePreview());
        if (FindSlot(slotId) is { } button)
        {
            // The menu needs a target of its own, since the centre of a button is not the origin
            // of its transform. The object is made once and moved for later slots.
            m_contextMenuTarget = m_contextMenuTarget.OrNull() ?? World.CreateObject("Menu target", SceneObject);
            m_contextMenuTarget.Transform.Position = button.Transform.ToWorldPoint(button.GetCenterLocalPosition());
            targetTransform = m_contextMenuTarget.Transform;
        }
        else
        {
            Log.Error($"Couldn't find the button for slot: {slotId}");
        }
        // Without a button the menu is lent all the same, with a null target.
        return m_loadContextMenu.SceneObject;
    }

    /// <summary>
    /// Looks only at the mode. Whether the slot has a file is found out in GetContextWithID, which
    /// returns null if not.
    /// </summary>
    public bool IsContextAvailable(object? contextId) => !m_isSaveMode;

    public void TakeContextMenuBack(SceneObject aContext, object? contextId)
    {
        // Cleared first, so that a later AskForMenuBack has nobody to ask.
        m_contextMenuBorrower = null;
        Slots.ForEach(slot => slot.ShowPreview());
        if (m_loadContextMenu.OrNull() is not { } menu)
            return;
        // Undoes the loan: the slot is forgotten, and parent and scale, which a borrower may have
        // changed, are set again before the menu is hidden.
        menu.Configure(null, "", "", "");
        menu.SceneObject.SetParent(SceneObject);
        menu.Transform.LocalScale = Vector3.One;
        menu.SetActive(false);
    }

    /// <summary>Takes the slot's menu back: its middle was pressed.</summary>
    public void ContextMenuCancelled() => AskForMenuBack();

    public void DeleteContextButtonPressed(string boxId, string slotId)
    {
        if (boxId != m_selectedBag)
        {
            Log.Error("asked to delete item from different bag");
            return;
        }
        AskForMenuBack();
        // Hidden and not destroyed, so that InventoryBox.HideContents still finds the slot and
        // returns its preview.
        FindSlot(slotId)?.SceneObject.SetActive(false);
        // Has to precede the question whether the box still has contents: only the loss of its
        // last one is announced.
        m_storage.DestroyContent(boxId, slotId);
        // A little later: the pressed button may go with the page.
        if (!m_storage.BoxHasContents(boxId))
            After(k_timeToClose, () => World.NotifyAll("OnInventoryChanged"));
    }

    public void ShareContextButtonPressed(string boxId, string slotId) => UIManager.Instance.DisplayQRCodeExportWindow(m_storage, boxId, slotId);

    /// <summary>
    /// Finds hidden slots too. Null when no button carries the id.
    /// </summary>
    private InventoryButtonSaveLoad? FindSlot(string slotId) => Slots.Find(slot => slot.GetMetadata2() is string id && id == slotId);

    /// <summary>
    /// Makes the slot ask this page for its menu. The id given here comes back as contextId in
    /// GetContextWithID.
    /// </summary>
    private void OfferMenuOf(InventoryButtonSaveLoad slot, string slotId)
    {
        var option = slot.SceneObject.Add<UIContextOptionContainer>();
        option.SetContextResponder(this);
        option.SetContextID(slotId);
    }

    private void AskForMenuBack() => m_contextMenuBorrower.OrNull()?.ReturnContextMenuBack(this);
}
