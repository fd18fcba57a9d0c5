/*
 * Gives the keys to the toy that the local player is connected to, or to the general pad group if
 * it has none of its own, and ends or repairs that toy on demand.
 */
using Brelun.Physics;

namespace Brelun.Controls;

public sealed partial class DeskControls
{
    private KeyGroup? m_drivingKeys;
    private bool m_isDriving;

    /// <summary>Whoever begins to drive a toy gets the keys for it, and back when it ends.</summary>
    private void FollowToy()
    {
        SceneObject? toy = GameManager.Instance.m_localConnectedToy.OrNull();
        // Acts only when driving begins or ends, so the flag that StopDriving clears is not set
        // again while the toy is still connected.
        if (toy is not null != m_isDriving)
            m_isGamepad = m_isDriving = toy is not null;
        KeyGroup keys = toy?.Get<I_KeyDriven>()?.Keys ?? m_keys.Pad;
        if (keys == m_drivingKeys)
            return;
        // Removing also releases the old uses, so none stays held.
        if (m_drivingKeys is not null)
            m_allKeys.Remove(m_drivingKeys);
        m_allKeys.Add(m_drivingKeys = keys);
    }

    private void StopDriving()
    {
        if (m_isDriving)
            PlayerManager.Instance.GetLocalPlayer()?.DisconnectFromBeacon();
        m_isGamepad = false;
    }

    private void PutToyBack()
    {
        if (GameManager.Instance.m_localConnectedToy.OrNull() is not { } toy)
            return;
        if (!BackOnTable.Put(toy))
        {
            Log.Warning("There is no room on the table");
            return;
        }
        toy.Get<I_KeyDriven>()?.Repair();
        AutoFollowCamera.Instance.OrNull()?.GoToToy();
    }
}
