namespace Brelun.Manipulation;

/// <summary>Lends the menu of an object to hand menus, under the object's beacon as id. There is one menu at a time.</summary>
public sealed class EditModeBeaconContextMenuLender : Singleton<EditModeBeaconContextMenuLender>, I_UIContextOptionLender
{
    [Authored] public Template m_contextMenuPrefab = EditModeContextMenu.Template;

    private EditModeContextMenu? m_currentContextMenu;

    public SceneObject? GetContextWithID(object? contextId, I_UIContextOptionBorrower borrower, BPNode bodyPartNode, out Transform? targetTransform)
    {
        targetTransform = null;
        m_currentContextMenu.OrNull()?.CleanUpAndBeDone(andStopEditingInteractible: true);
        if (!IsContextAvailable(contextId))
            return null;
        SceneObject menu = UIManager.Instance.MakeElement(m_contextMenuPrefab);
        m_currentContextMenu = menu.Get<EditModeContextMenu>()!;
        m_currentContextMenu.ConfigureWith((Beacon)contextId!, borrower, bodyPartNode, out targetTransform);
        return menu;
    }

    public bool IsContextAvailable(object? contextId)
    {
        if (contextId is Beacon beacon)
            return beacon.IsAlive() && !beacon.SupportsOperation(Beacon.SUPPORTED_OPERATIONS.CONTEXT_DISABLED);
        Log.Error("context id was null!");
        return false;
    }

    public void TakeContextMenuBack(SceneObject aContext, object? contextId)
    {
        EditModeContextMenu? menu = m_currentContextMenu.OrNull();
        m_currentContextMenu = null;
        menu?.CleanupBeforeDestroy();
        menu?.SceneObject.Destroy();
    }

    /// <summary>Asks for the menu back: whoever shows it answers by returning it.</summary>
    public void EditContextMenuIsDone(I_UIContextOptionBorrower? borrower) => borrower.OrNull()?.ReturnContextMenuBack(this);
}
