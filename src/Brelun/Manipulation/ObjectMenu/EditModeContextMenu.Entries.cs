/*
 * Turns a beacon into the data for its menu: a root page for the centre button and a child page
 * per entry, with the handlers to call. What is offered follows from the beacon's operations, the
 * mode and the interactible held, as they are at that moment. ReloadMenu therefore builds anew
 * after a change and passes the result to the generator.
 */
using Brelun.Menus;
using static Brelun.Manipulation.Beacon;
using static Brelun.Manipulation.OptionsMenuGenerator;

namespace Brelun.Manipulation;

public sealed partial class EditModeContextMenu
{
    /// <summary>The order of the entries is that of their places.</summary>
    public MenuPage BuildMenuDataStructureFromBeacon(Beacon beacon)
    {
        MenuPage root = MakeRoot(beacon);
        bool isCreating = !GameSettings.Instance.HasChosenPlayMode;
        if (beacon.GetOwner()?.Get<StageCenterMarker>() is not null)
            Log.Error("how are we showing a context menu for the stage?");
        else
            AddCommonEntries(root, beacon, isCreating);
        // In play mode the ring ends here, with Save and Remove at most.
        if (!isCreating)
            return root;
        ServiceManager services = ServiceManager.Instance;
        // The mask has a bit per operation: PERSIST_DATA and EDIT_LABEL make 1 << 7 | 1 << 11 =
        // 2176. Id 0 and services without metadata get no entry.
        foreach (int id in services.GetServicesThatEditBeacon(beacon.GetSupportedOperationsMask()))
            if (id != 0 && services.GetServiceMetaData(id) is { } service)
                Add(root, service.displayName, service.iconPrefab, service.description, () => EditCurrentBeacon(id));
        return root;
    }

    /// <summary>
    /// A pluggable object's centre connects instead of closing. Explain takes a centerButtonTitle
    /// that isn't empty as the sign of this, so the second page must leave it unset.
    /// </summary>
    private MenuPage MakeRoot(Beacon beacon) => beacon.SupportsOperation(SUPPORTED_OPERATIONS.EDIT_PLUGGABLE)
        ? new MenuPage
        {
            title = "Options",
            centerButtonTitle = "Connect",
            iconPrefab = UIManager.Instance.m_connectIconPrefab,
            onClickAction = ConnectToInteractible,
        }
        : new MenuPage
        {
            title = "Options",
            centerButtonPrefab = m_contextMenuCenterButtonPrefab,
            iconPrefab = m_closeIconPrefab,
            metadata1 = beacon.GetOwner(),
            onClickAction = CenterButtonClicked,
        };

    private void AddCommonEntries(MenuPage root, Beacon beacon, bool isCreating)
    {
        bool canBeSaved = beacon.SupportsOperation(SUPPORTED_OPERATIONS.PERSIST_DATA);
        if (canBeSaved)
            Add(root, "Save", m_saveIconPrefab, "Puts it into your inventory", ShowItemsSavePage);
        if (canBeSaved && isCreating && UIManager.Instance.HasExportWindow)
            Add(root, "Publish", m_publishIconPrefab, "Others get it by a code", ShowSharePage);
        // Offered for a locked object too; the handler then refuses and says why.
        Add(root, "Remove", m_deleteIconPrefab, "Takes it out of the room", DespawnCurrentInteractible);
        // Relies on StartEditingInteractible having run, since the lock is read from the
        // interactible held and not from the beacon passed in.
        if (!isCreating || m_interactibleBeingEdited.OrNull() is not { } interactible)
            return;
        bool isLocked = interactible.IsLockedForTransform();
        if (isLocked)
            Add(root, "Unlock", m_lockIconPrefab, "Everybody can move it again", HandleToggleLockRequest);
        else
            Add(root, "Lock", m_unlockIconPrefab, "Nobody can move it", HandleToggleLockRequest);
        Add(root, "Placement", m_placementIconPrefab, "Place and size in numbers", HandleShowTransformWindow);
    }

    private void Add(MenuPage root, string title, Template? icon, string description, Action action) =>
        root.childPages.Add(new MenuPage { title = title, iconPrefab = icon, description = description, buttonPrefab = m_contextButtonPrefab, onClickAction = action });
}
