namespace Brelun.Sharing;

/// <summary>The local player drives a toy by plugging its controls into it.</summary>
public sealed partial class Player
{
    private const int k_maxConnectRetries = 3;
    private const float k_connectRetryTime = 0.75f;

    private InputSocket? m_socketToConnectTo;
    private int m_socketConnectRetries;

    public void ConnectToBeacon(Beacon? beacon, BPNode node)
    {
        if (m_inputPlug!.IsConnected())
        {
            Log.Warning("Received connect request but we're already connected, performing disconnect and aborting!");
            DisconnectFromBeacon();
            return;
        }
        if (!beacon.IsAlive())
        {
            Log.Error("ConnectToBeacon received null beacon!");
            return;
        }
        if (beacon.m_owner.OrNull()?.Get<InputSocket>() is not { } socket)
        {
            Log.Error("pluggable doesn't have InputSocket!");
            return;
        }
        // An editor would go on without its window.
        EndEditing();
        MainMenuManager.Instance.OrNull()?.GiveWayTo(this);
        // A question still waits for its answer.
        if (!IsShowingModalDialog())
            StopShowingUI();
        m_socketToConnectTo = socket;
        m_socketConnectRetries = 0;
        PlugLocally();
    }

    private static void EndEditing() => ServiceManager.Instance.OrNull()?.DisconnectFromAllServices();

    /// <summary>Connects the local player to a toy. Only its owner may drive it: asks for it, and looks again a little later.</summary>
    private void PlugLocally()
    {
        if (m_socketToConnectTo.OrNull() is not { } socket || !socket.SceneObject.IsActiveInHierarchy)
        {
            GiveUpConnecting("no socket to connect to");
            return;
        }
        if (socket.IsConnected())
        {
            FloatingTextManager.Instance.Display("Somebody else drives it");
            GiveUpConnecting("Somebody else drives it");
            return;
        }
        if (++m_socketConnectRetries > k_maxConnectRetries)
        {
            GiveUpConnecting("Couldn't connect to socket after retrying.");
            return;
        }
        if (socket.Get<NetView>() is not { } view)
        {
            GiveUpConnecting("can't connect to an InputSocket without a netview");
            return;
        }
        if (!view.IsMine)
        {
            view.TransferOwnershipRequest(m_playerId, transferAllChildren: false);
            After(k_connectRetryTime, PlugLocally);
            return;
        }
        BeaconTrackerManager.Instance.SetToNull_Mode();
        if (socket.Connect(m_inputPlug!))
        {
            Connected(socket, view);
        }
        else
        {
            Log.Error("unsuccessful PlugLocallyTo ");
            BeaconTrackerManager.Instance.SetToEditMode();
        }
        m_socketToConnectTo = null;
    }

    private void GiveUpConnecting(string why)
    {
        Log.Warning(why);
        m_socketToConnectTo = null;
        MainMenuManager.Instance.OrNull()?.ComeBackAfter(this);
    }

    /// <summary>The view is back from a toy, which the menu would have stood before: the menu returns, and a question comes along.</summary>
    [Notice]
    private void OnViewReturned()
    {
        MainMenuManager.Instance.OrNull()?.ComeBackAfter(this);
        if (m_isLocal && IsShowingModalDialog())
            RecalculateUIPosition();
    }

    private static void Connected(InputSocket socket, NetView view)
    {
        GameManager game = GameManager.Instance;
        if (view.GetSpawnData() is { itemId: not 0 } toy && ItemSystemUtility.GetItemCopy(toy.itemId, (ItemType)toy.itemType) is { trackWhenConnected: true })
            MainToyFinder.Instance.OrNull()?.TrackBeacon(socket.m_myBeacon);
        game.m_localConnectedToy = socket.SceneObject;
        game.m_localConnectedToyBeacon = socket.m_myBeacon;
        game.m_speech.Speak("Connected");
    }

    /// <summary>Lets go of the toy that the player drives, also of one that is gone, with which its socket went.</summary>
    public void DisconnectFromBeacon()
    {
        GameManager game = GameManager.Instance;
        if (m_inputPlug!.IsConnected())
            m_inputPlug.Disconnect();
        else if (!game.m_localConnectedToy.IsHeld())
        {
            Log.Error("Received disconnect but we are not connected!");
            return;
        }
        Log.Info("Disconnecting from socket");
        game.m_speech.Speak("Disconnected");
        game.m_localConnectedToy = null;
        game.m_localConnectedToyBeacon = null;
        MainToyFinder.Instance.OrNull()?.TrackBeacon(null);
        BeaconTrackerManager.Instance.SetToEditMode();
        if (!GameCamera.IsAway)
            OnViewReturned();
    }

    /// <summary>Lets go of everything in the scene that is about to vanish.</summary>
    public void OnStageIsBeingClearedLocal()
    {
        if (m_inputPlug.OrNull() is { } plug && plug.IsConnected())
            DisconnectFromBeacon();
        EndEditing();
        MainMenuManager.Instance.OrNull()?.OnStageIsBeingCleared();
        QRCodeTrackingManager.Instance.OrNull()?.ForceStopOperations();
    }
}
