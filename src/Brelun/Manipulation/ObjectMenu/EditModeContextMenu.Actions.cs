/*
 * Carries out what is chosen in the ring. A handler typically takes the beacon or interactible
 * from the fields, gives up with an error if it is gone, asks IsLocked where the lock matters,
 * then acts and closes through CleanUpAndBeDone. That call clears the beacon, the interactible and
 * the hand, so whatever is needed afterwards must be copied to locals first. Saving and locking
 * keep the menu open: the first until OnSaveComplete, the second by way of ReloadMenu.
 */
using Brelun.Menus;

namespace Brelun.Manipulation;

/// <summary>What the entries do. Nothing but saving and unlocking works on a locked object.</summary>
public sealed partial class EditModeContextMenu
{
    /// <summary>
    /// Also limits the search for a window's place, as a ratio: with a reading distance of 0.4,
    /// farthest is 0.5 / 0.4 = 1.25.
    /// </summary>
    private const float k_windowDistance = 0.5f;

    public void ConnectToInteractible()
    {
        if (m_beaconBeingEdited.OrNull() is not { } beacon)
        {
            Log.Error("Received connect request but i have no interactible focused!");
            return;
        }
        if (IsLocked())
            return;
        BPNode node = m_bodyPartNode;
        CleanUpAndBeDone(andStopEditingInteractible: true);
        PlayerManager.Instance.GetLocalPlayer()?.ConnectToBeacon(beacon, node);
    }

    public void CenterButtonClicked() => CleanUpAndBeDone(andStopEditingInteractible: true);

    public void ShowItemsSavePage()
    {
        // No lock is asked, so a locked object can be saved. Going back reads m_firstPage when it
        // is pressed, and thus finds the page of the latest ReloadMenu.
        if (m_interactibleBeingEdited.OrNull() is not { } interactible)
            Log.Error("How can we not be editing an interactible and get a Save request?");
        else if (interactible.GetPersistence() is not { } persistence)
            Log.Error("Can't save an interactible that doesn't have a persistence component");
        else if (InventoryManager.Instance.GetInventoryController(InventoryManager.m_itemsIdKey) is { } items)
            ShowPage(items.GetSavePage(this, () => ShowPage(m_firstPage), OnSaveComplete, new InventorySaveDataSource(persistence), m_bodyPartNode));
    }

    public void OnSaveComplete() => CleanUpAndBeDone(andStopEditingInteractible: true);

    public void ShowSharePage()
    {
        if (m_interactibleBeingEdited.OrNull() is not { } interactible)
        {
            Log.Error("How can we not be editing an interactible and get a Save request?");
            return;
        }
        if (IsLocked())
            return;
        UIManager.Instance.DisplayExportWindow(interactible.SceneObject);
        CleanUpAndBeDone(andStopEditingInteractible: true);
    }

    public void DespawnCurrentInteractible()
    {
        if (m_interactibleBeingEdited.OrNull() is not { } interactible)
        {
            Log.Error("Received despawn request but i have no interactible focused!");
            return;
        }
        if (IsLocked())
            return;
        BPNode node = m_bodyPartNode;
        StopEditingInteractible();
        // The others must hear that nobody holds it before it goes.
        NetManager.Instance.SendRPCsNow();
        // Described while the object is still there, as a granted DespawnRequest takes it away.
        // Without a description no card is shown.
        RemovedThings.Removed? removed = RemovedThings.Describe(interactible.SceneObject);
        Vector3 middle = m_beaconBeingEdited.OrNull()?.WorldBounds.Center ?? interactible.Transform.Position;
        // Blames another player only if a NetView says that the object isn't ours; without one, or
        // with our own, the general text appears. The menu closes either way.
        if (!interactible.DespawnRequest())
            DisplayTextAtCursorLocation(interactible.Get<NetView>() is { IsMine: false } ? "Somebody else has it" : "It can't be removed", node);
        else if (removed is not null)
            BringBackCard.Show(removed, middle);
        CleanUpAndBeDone(andStopEditingInteractible: true);
    }

    public void HandleToggleLockRequest()
    {
        if (m_interactibleBeingEdited.OrNull() is { } interactible)
        {
            // Read before the change, so the text names the new state: true here means that it
            // becomes unlocked. IsLocked isn't asked, as it would bar the way to unlocking.
            bool isLocked = interactible.IsLockedForTransform();
            interactible.SetIsLockedLocal(!isLocked);
            DisplayTextAtCursorLocation(isLocked ? "Unlocked" : "Locked");
        }
        ReloadMenu();
    }

    /// <summary>Opens the window of numbers for the object, which takes it over as it is held.</summary>
    public void HandleShowTransformWindow()
    {
        if (m_interactibleBeingEdited.OrNull() is not { } interactible || IsLocked())
            return;
        SceneObject window = World.Instantiate(m_transformPrefab);
        window.Name = "transformWindow";
        UIManager.Instance.ParentUIElementToUIContainer(window.Transform);
        (BoxCollider thing, BoxCollider[] others) = (m_beaconBeingEdited!.GetCollider(), [.. Others]);
        // Must come before the cleanup, as must the colliders above: once m_beaconBeingEdited is
        // null, Others would count the object itself among its surroundings.
        window.Get<TransformWindow>()!.ConfigureWith(m_beaconBeingEdited, interactible, m_bodyPartNode);
        CleanUpAndBeDone(andStopEditingInteractible: false);
        window.Transform.SetPose(FindPlaceFor(window, thing, others), GameCamera.main.Transform.Rotation);
    }

    /// <summary>A place for a window from which the object is still seen while it is changed, and what stands around it.</summary>
    private static Vector3 FindPlaceFor(SceneObject window, BoxCollider thing, BoxCollider[] others)
    {
        Rect room = UIWindowBody.RoomWithHandle(window);
        float distance = GameUtils.FindReadingDistance(k_windowDistance, UiStyle.k_smallText);
        if (UIManager.Instance.GetFixedUIPlacementReferenceTransform() is not { } menu)
            return GameUtils.FindPlaceBeside(thing.WorldBounds, room, distance, UiStyle.k_betweenGroups);
        Transform eye = GameCamera.main.Transform;
        // Keeps the direction in which the menu is seen and changes only the depth. From (0.1,
        // -0.2, 1) and a distance of 0.4 comes (0.04, -0.08, 0.4). This holds for a menu before
        // the eye, with Z above 0.
        Vector3 seen = eye.ToLocalPoint(menu.Position);
        return WindowsInView.FindPlaceFor(window, eye.ToWorldPoint(seen * (distance / seen.Z)), room,
            [WindowsInView.AreaSeenFrom(GameUtils.EyePose, thing)], others, out _, farthest: k_windowDistance / distance);
    }

    public void EditCurrentBeacon(int serviceId)
    {
        if (m_beaconBeingEdited.OrNull() is not { } beacon)
        {
            Log.Error("Received connect request but i have no interactible focused!");
            return;
        }
        if (IsLocked())
            return;
        // Ends the menu's hold before the service begins its own work on the object. The menu is
        // therefore closed even if the service declines below.
        CleanUpAndBeDone(andStopEditingInteractible: true);
        if (ServiceManager.Instance.CanServiceEditBeacon(beacon.GetSupportedOperationsMask(), serviceId))
            ServiceManager.Instance.StartEditingItem(beacon.GetOwner(), isNewItem: false, serviceId);
        else
            Log.Error("how can we not edit it now?");
    }

    /// <summary>
    /// Works only while the hand is known; after a cleanup, pass the copied node instead.
    /// </summary>
    public void DisplayTextAtCursorLocation(string text) => DisplayTextAtCursorLocation(text, m_bodyPartNode);

    private static void DisplayTextAtCursorLocation(string text, BPNode node)
    {
        if (PlayerManager.Instance.GetLocalPlayer()?.GetBodyPartCursor(node) is { } cursor)
            FloatingTextManager.Instance.Display(text, cursor.GetCursorPosition());
    }

    /// <summary>Whether the object is locked. Tells the user so.</summary>
    private bool IsLocked()
    {
        // Without an interactible this compares null with true, which counts as not locked.
        if (m_interactibleBeingEdited.OrNull()?.IsLockedForTransform() != true)
            return false;
        DisplayTextAtCursorLocation(m_isLockedText);
        return true;
    }
}
