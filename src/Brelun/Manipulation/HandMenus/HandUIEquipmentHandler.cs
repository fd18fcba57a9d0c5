namespace Brelun.Manipulation;

/// <summary>Keeps the equipment pages of a lender while no hand wears them.</summary>
public sealed class HandUIEquipmentHandler
{
    private readonly Dictionary<string, HandUIPage> m_handUIEquipmentMap = [];
    private readonly Transform m_handUIParentTransform;

    public HandUIEquipmentHandler(HandUIMapEntry[] entries, Transform home)
    {
        m_handUIParentTransform = home;
        foreach (HandUIMapEntry entry in entries)
        {
            m_handUIEquipmentMap[entry.contextId] = entry.chuiEquipment;
            entry.chuiEquipment.SceneObject.SetActive(false);
        }
    }

    /// <summary>The page that was kept under a name; null while it is lent.</summary>
    public SceneObject? GetContextWithID(object? contextId)
    {
        if (Find(contextId) is { } page)
            return IsAtHome(page) ? page.SceneObject : null;
        Log.Error($"what's this context key? {contextId}");
        return null;
    }

    public bool IsContextAvailable(object? contextId)
    {
        if (contextId is null)
            Log.Error("context id was sent as null!");
        return Find(contextId) is { } page && IsAtHome(page);
    }

    public void TakeContextMenuBack(SceneObject aContext, object? contextId) => aContext.SetParent(m_handUIParentTransform.SceneObject);

    private HandUIPage? Find(object? contextId) => contextId is string id ? m_handUIEquipmentMap.GetValueOrDefault(id) : null;
    private bool IsAtHome(HandUIPage page) => page.SceneObject.Parent == m_handUIParentTransform.SceneObject;
}

/// <summary>A page that a window lends, and the name by which its widgets ask for it.</summary>
public readonly record struct HandUIMapEntry(string contextId, HandUIPageEquipment chuiEquipment);
