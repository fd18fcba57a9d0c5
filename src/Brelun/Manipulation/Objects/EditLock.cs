namespace Brelun.Manipulation;

/// <summary>
/// While somebody edits a thing nobody else can take it, however often it is grabbed and let go meanwhile. One edits one thing at a
/// time: whoever begins with another is done with this one.
/// </summary>
public sealed class EditLock : Component, I_EditLock
{
    private const string k_key = "EDIT";

    private NetView m_view = null!;

    /// <summary>Number of the player who edits it; 0 for nobody.</summary>
    private int m_editorId;

    /// <summary>The local player edits it. That this is over takes its way through the room before <see cref="m_editorId"/> shows it.</summary>
    private bool m_isHeldHere;

    /// <summary>Another player edits it: of two who begin at the same moment, the first in the room.</summary>
    public bool IsTakenByAnother => IsEditedByAnotherThan(LocalPlayerId);

    public bool IsEditedHere => m_isHeldHere && m_editorId != 0 && m_editorId == LocalPlayerId;
    public bool IsEditedByAnotherThan(int player) => m_editorId != 0 && m_editorId != player;

    private static int LocalPlayerId => PlayerManager.Instance.OrNull()?.GetLocalPlayer()?.GetID() ?? 0;

    public void Take() => Tell(isEdited: true);
    public void Release() => Tell(isEdited: false);

    protected override void OnCreated() => m_view = Get<NetView>()!;

    /// <summary>Hides the thing from hands if somebody edits it: it has its beacon by now.</summary>
    protected override void OnStart() => HideFromHands();

    private void Tell(bool isEdited)
    {
        m_isHeldHere = isEdited;
        m_view.Call(nameof(SetEditor), To.AllThroughServer, isEdited);
    }

    [RemoteCall(OfCaller = true)]
    private void SetEditor(bool isEdited, Sender sender)
    {
        if (m_editorId != 0 && m_editorId != sender.PlayerNumber)
            return;
        ShowToHands();
        if (!isEdited)
            return;
        World.Service<Grips>().Edit(sender.PlayerNumber, this)?.EndFor(sender.PlayerNumber);
        m_editorId = sender.PlayerNumber;
        HideFromHands();
    }

    private void EndFor(int playerId)
    {
        if (m_editorId == playerId)
            ShowToHands();
    }

    private void HideFromHands()
    {
        if (IsTakenByAnother)
            Get<Interactible>()?.GetBeacon()?.Lock(m_editorId, k_key);
    }

    private void ShowToHands()
    {
        if (IsTakenByAnother)
            Get<Interactible>()?.GetBeacon()?.Unlock(k_key);
        m_editorId = 0;
    }

    [Notice]
    private void OnRemotePlayerSpawned(Player newPlayer)
    {
        if (IsEditedHere)
            m_view.RPC_Player(nameof(SetEditor), newPlayer, true);
    }

    [Notice]
    private void OnRemotePlayerDespawned(Player player)
    {
        if (player.GetID() == m_editorId)
            ShowToHands();
    }
}
