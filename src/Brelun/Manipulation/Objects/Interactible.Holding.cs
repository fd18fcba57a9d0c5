using Brelun.Physics;

namespace Brelun.Manipulation;

/// <summary>How an object comes into the hand of a player, and out of it again.</summary>
public partial class Interactible : I_Keeper
{
    private TempRigidbody? m_tempRigidbody;

    /// <summary>That of a group takes a while.</summary>
    private readonly OnceAFrame m_lending = new();

    /// <summary>How many hands of the local player are on it.</summary>
    private int m_handsOn;

    /// <summary>Number of the player who holds it; 0 for nobody.</summary>
    private int m_holderId;

    /// <summary>By whom and with what it was taken last, as long as it is held.</summary>
    internal Grips.Grip HeldWith { get; private set; }

    /// <summary>When it is let go in any case, in the world's time, whatever its holder says.</summary>
    private double m_endOfHold = double.PositiveInfinity;

    private bool m_isToBeShared;

    internal bool IsInHand => m_holderId != 0;

    /// <summary>Whether somebody else has it in hand or drives it.</summary>
    public bool IsKeptFrom(int player) =>
        (m_holderId != player && World.Clock.Time < m_endOfHold && PlayerManager.Instance.OrNull()?.GetPlayerById(m_holderId) is not null)
        || Get<InputSocket>()?.IsKeptFrom(player) == true;

    internal bool IsInOwnHand => m_handsOn > 0 && m_holderId == PlayerManager.Instance.GetLocalPlayer()?.GetID();

    internal bool IsHeldBySomebodyElse => m_holderId != 0 && PlayerManager.Instance.GetPlayerById(m_holderId) is { } player && !player.IsLocal();

    /// <summary>Whoever holds it only points, or places it by numbers, and sweeps nothing away with it.</summary>
    internal bool IsLedPastOthers => m_holderId != 0 && (HeldWith is { HasMenu: true } or { Hand: BPNode.CenterEye } || PlayerManager.Instance.PassesThings(m_holderId));

    /// <param name="lockBeaconLocallyToo">Hides it from this player's own hands as well.</param>
    public virtual void LocalInteractionBegin(BPNode bodyPart, bool lockBeaconLocallyToo)
    {
        m_handsOn++;
        Get<PosePlayback>()?.Stop();
        m_myBeacon.OrNull()?.BeginDrawSelectionBox();
        m_extensions.Tell(extension => extension.OnBeforeInteractionBeginLocal());
        if (PlayerManager.Instance.OrNull()?.GetLocalPlayer() is not { } player)
            return;
        if (m_networkView.IsAlive())
            m_networkView.Call(nameof(InteractionBegin), To.AllThroughServer, player.GetID(), (int)bodyPart, lockBeaconLocallyToo);
        else
            InteractionBegin(player.GetID(), (int)bodyPart, lockBeaconLocallyToo);
        player.LocalInteractionBegin(bodyPart, this);
    }

    /// <summary>Lets a hand go of it. Also called when the object vanishes in the hand: then only the hand is told.</summary>
    public virtual void LocalInteractionEnd(BPNode bodyPart)
    {
        m_handsOn = Math.Max(0, m_handsOn - 1);
        Player? player = PlayerManager.Instance.OrNull()?.GetLocalPlayer();
        if (this.IsAlive())
        {
            m_myBeacon.OrNull()?.StopDrawSelectionBox();
            m_extensions.Tell(extension => extension.OnBeforeInteractionEndLocal());
            if (player is not null && IsHeldBySomebodyElse)
                m_extensions.Tell(extension => extension.OnInteractionBegin());
            if (m_networkView.IsAlive() && player is not null)
                m_networkView.Call(nameof(InteractionEnd), To.AllThroughServer, player.GetID(), (int)bodyPart);
            else if (player is not null)
                InteractionEnd(player.GetID(), (int)bodyPart);
        }
        player?.LocalInteractionEnd(bodyPart, this);
    }

    public virtual void InteractionBegin(int playerId, int bodyPart, bool lockBeaconLocallyToo)
    {
        if (PlayerManager.Instance.GetPlayerById(playerId) is not { } player)
            return;
        if (m_handsOn > 0 && !player.IsLocal())
            LeaveToHolder();
        m_holderId = playerId;
        m_endOfHold = double.PositiveInfinity;
        if (Get<NetworkObject>() is { HasChildren: true })
            ShareHoldAfter((float)World.Service<Grips>().TimeForGroup(playerId, World));
        HeldWith = Grips.Grip.Of(playerId, bodyPart, lockBeaconLocallyToo);
        if (!player.IsLocal() && World.Service<Grips>().Take(this, HeldWith) is var (former, left))
            former.EndHoldAfter((float)left);
        if (player.IsLocal() ? lockBeaconLocallyToo : World.Clock.Time < m_endOfHold)
            m_myBeacon.OrNull()?.Lock(playerId, null);
        if (player.IsLocal() && m_networkView.OrNull() is { IsMine: false } view)
            view.TransferOwnershipRequest(playerId, transferAllChildren: true);
        m_lending.Do(LendRigidbody, After);
        m_extensions.Tell(extension => extension.OnInteractionBegin());
    }

    public virtual void InteractionEnd(int playerId, int bodyPart)
    {
        if (PlayerManager.Instance.GetPlayerById(playerId) is not null && (m_holderId == 0 || m_holderId == playerId))
            EndHold();
    }

    /// <summary>Leaves it to who took it a moment before: all hear of it in the same order, and the first one keeps it.</summary>
    private void LeaveToHolder()
    {
        BeaconTrackerManager.Instance.StopTargettingBeaconForAll(m_myBeacon!);
        FloatingTextManager.Instance.DisplayAnswer("Somebody else holds it");
    }

    /// <summary>
    /// Whether a held object without physics of its own pushes what is in its way. Off, for example, while the model is
    /// edited: the object is then moved as it is.
    /// </summary>
    public void SetTransformStaticWithTempRigidbody(bool useRigidbody)
    {
        m_transformWithRigidbody = useRigidbody;
        if (!useRigidbody)
            TakeRigidbodyBack();
    }

    [RemoteCall(OfCaller = true)]
    private void InteractionBegin(int playerId, int bodyPart, bool lockBeaconLocallyToo, Sender sender)
    {
        if (sender.PlayerNumber != playerId)
            return;
        if (!IsKeptFrom(playerId))
            InteractionBegin(playerId, bodyPart, lockBeaconLocallyToo);
        else if (m_handsOn > 0 && IsHeldBySomebodyElse)
            LeaveToHolder();
        else if (m_handsOn > 0)
            SettleLater();
    }

    [RemoteCall]
    private void InteractionEnd(int playerId, int bodyPart, Sender sender)
    {
        if (sender.PlayerNumber == playerId)
            InteractionEnd(playerId, bodyPart);
    }

    /// <summary>Tells a newcomer who holds it. Only the holder can say so.</summary>
    private void TellHolder(Player newcomer)
    {
        if (m_handsOn > 0 && m_holderId != 0 && PlayerManager.Instance.GetLocalPlayer()?.GetID() == m_holderId)
            m_networkView!.RPC_Player(nameof(InteractionBegin), newcomer, m_holderId, (int)HeldWith.Hand, HeldWith.HasMenu);
    }

    /// <summary>Lets go of it for a player who has left: nobody else would.</summary>
    [Notice]
    private void OnRemotePlayerDespawned(Player player)
    {
        if (m_holderId == 0 || player.GetID() != m_holderId)
            return;
        double letGo = m_letGo;
        EndHold();
        // When he let go of it only he knows, if his line is dead.
        m_letGo = letGo;
    }

    /// <summary>From then on others may take it out of the hand: in a group one could hold all that stands here.</summary>
    private void ShareHoldAfter(float seconds)
    {
        m_endOfHold = World.Clock.Time + seconds;
        // However often it is taken, one timer runs.
        if (!m_isToBeShared)
            After(seconds, ShareHold);
        m_isToBeShared = true;
    }

    private void ShareHold()
    {
        m_isToBeShared = false;
        if (!IsHeldBySomebodyElse || double.IsInfinity(m_endOfHold))
            return;
        if (m_endOfHold - World.Clock.Time is var left and > k_hair)
            ShareHoldAfter((float)left);
        else
            m_myBeacon.OrNull()?.Unlock(null);
    }

    private void EndHoldAfter(float seconds)
    {
        m_endOfHold = World.Clock.Time + seconds;
        Cancel(EndHoldInTime);
        if (seconds > 0)
            After(seconds, EndHoldInTime);
        else
            EndHold();
    }

    /// <summary>Ends the hold when its time is over, unless it was taken anew meanwhile.</summary>
    private void EndHoldInTime()
    {
        if (World.Clock.Time > m_endOfHold - k_hair)
            EndHold();
    }

    private void EndHold()
    {
        m_holderId = 0;
        m_endOfHold = double.PositiveInfinity;
        NoteLetGo();
        HeldWith = default;
        m_myBeacon.OrNull()?.Unlock(null);
        m_extensions.Tell(extension => extension.OnInteractionEnd());
        TakeRigidbodyBack();
    }

    private void LendRigidbody()
    {
        if (m_holderId == 0 || !m_transformWithRigidbody || m_tempRigidbody.IsAlive() || Get<PhysicsComponent>() is not null)
            return;
        if (Get<RigidBody>() is not null)
            Log.Error("Found an interactible that needs a temp rigidbody but it already had a rigidbody!");
        else
            m_tempRigidbody = SceneObject.Add<TempRigidbody>();
    }

    private void TakeRigidbodyBack()
    {
        m_tempRigidbody.OrNull()?.DestroyYourself();
        m_tempRigidbody = null;
    }
}
