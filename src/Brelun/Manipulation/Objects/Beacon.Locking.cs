namespace Brelun.Manipulation;

/// <summary>Who keeps the object from others, and which hand is busy with it.</summary>
public sealed partial class Beacon
{
    private string? m_lockKey;
    private int m_lockingPlayerId;
    private bool m_beingHandled;
    private BPNode m_handlerId;

    /// <summary>
    /// Hides the object from all hands. While a key is held it answers only whether this is the same one; a lock without
    /// key gives way to any other.
    /// </summary>
    public bool Lock(int playerId, string? key)
    {
        if (m_lockKey is not null)
            return key == m_lockKey;
        (m_lockingPlayerId, m_lockKey) = (playerId, key);
        SceneObject.Layer = Layers.DisabledBeacon;
        return true;
    }

    /// <summary>Gives the object back to all hands. False when another key holds it.</summary>
    public bool Unlock(string? key)
    {
        if (m_lockKey is not null && key != m_lockKey)
            return false;
        (m_lockingPlayerId, m_lockKey) = (0, null);
        SceneObject.Layer = m_myLayer;
        return true;
    }

    public bool IsLocked() => SceneObject.Layer == Layers.DisabledBeacon;

    /// <param name="handlerId">The hand, or <see cref="BPNode.None"/> for a menu.</param>
    public void SetHandledBy(BPNode handlerId) => (m_beingHandled, m_handlerId) = (true, handlerId);

    public bool IsBeingHandled() => m_beingHandled;
    public BPNode GetHandlerId() => m_handlerId;
    public void EndBeingHandled() => m_beingHandled = false;

    [Notice]
    private void OnRemotePlayerDespawned(Player player)
    {
        if (player.GetID() == m_lockingPlayerId)
            Unlock(m_lockKey);
    }
}
