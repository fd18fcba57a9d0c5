namespace Brelun.Sharing;

/// <summary>Clearing the scene and loading another. Only the master may; every peer follows.</summary>
public sealed partial class Stage : I_PersistenceAsyncCallback
{
    private const float k_delayAfterReading = 0.001f;
    private const float k_fastDelay = 0.2f;
    private const float k_calmDelay = 1.2f;
    private const float k_settlingTime = 1;

    /// <summary>Seconds from one clearing that somebody else says to the next, as long as nothing goes: each time the whole scene is kept.</summary>
    private const double k_timeBetweenClearings = 1;

    internal const string k_otherIsMaster = "Somebody else is the room's<br>master now and can load scenes";

    private DataSave? m_dataSaveToLoad;

    /// <summary>Number of the latest load: what an earlier one still brings comes too late.</summary>
    private int m_load;

    /// <summary>Everybody was told that a scene is being loaded, and not yet that it is there.</summary>
    private bool m_isLoading
    {
        get;
        set => field = World.Service<Handiwork>().IsSceneComing = value;
    }

    private bool m_isReading;

    /// <summary>What stood when somebody last said that he clears the scene.</summary>
    private NetworkObject[] m_saidToGo = [];

    private double m_lastClearing = double.NegativeInfinity;

    /// <summary>A scene is being loaded, from the request until everything saved stands.</summary>
    public bool IsLoading => m_isReading || m_isLoading;

    /// <summary>The scene for which the present one was cleared, until it stands.</summary>
    internal DataSave? SceneToCome => m_dataSaveToLoad;

    public void ClearStage()
    {
        if (!NetManager.Instance.IsMasterClient)
        {
            Log.Error("Only the master client can clear the room");
            return;
        }
        World.NotifyAll("OnSceneIsBeingCleared");
        // Before work is forgotten, or this would count as some.
        if (m_spread.Value is not null)
            m_spread.Set(null);
        // The others hear next that it is cleared: until then nobody has worked on untouched toys.
        m_knownWork = WORK.CHANGED;
        World.Service<Handiwork>().Note(Handiwork.DEED.REMOVED, m_networkView);
        m_networkView!.Call(nameof(OnClearStageRPC), To.All);
        NetManager.Instance.SendRPCsNow();
        List<NetworkObject> players = m_playersContainer.GetAllBelow<NetworkObject>(inactiveToo: true);
        m_thingsToGo = new Queue<NetworkObject>(GetChildren().Except(players));
        RemoveNextThings();
    }

    [RemoteCall(OnlyFromMaster = true)]
    private void OnClearStageRPC(Sender sender)
    {
        bool isByOther = sender.PlayerNumber != World.Room.LocalPlayer.Number, isSaidAgain = IsSaidAgain() && isByOther;
        if (isSaidAgain && World.Clock.Time < m_lastClearing + k_timeBetweenClearings)
            return;
        m_lastClearing = World.Clock.Time;
        m_recordsToCome.Clear();
        FormerViews = [];
        // What one has removed oneself nobody else has.
        if (!isByOther)
            World.Service<RemovedThings>().Forget();
        else if (GetItemCount() > 0)
            World.Service<RemovedThings>().ClearedScene = null;
        if (isByOther)
        {
            World.NotifyAll("OnSceneIsBeingEmptied", sender.PlayerNumber);
            // Who was master until now may have begun to load another scene.
            DropEarlierLoad();
            m_isLoading = false;
        }
        ForgetWork();
        if (isSaidAgain)
            return;
        if (PlayerManager.Instance.OrNull()?.GetLocalPlayer() is { } player)
            player.OnStageIsBeingClearedLocal();
        else
            Log.Warning("The scene is cleared before the player of this newcomer is there");
    }

    /// <summary>Whether most of what was to go still stands. Who says it again and again would take toys and editors away from everybody.</summary>
    private bool IsSaidAgain()
    {
        if (m_saidToGo.Length > 0 && m_saidToGo.Count(thing => thing.IsAlive()) * 2 > m_saidToGo.Length)
            return true;
        m_saidToGo = [.. GetChildren().Where(thing => !thing.IsPartOfPerson)];
        return false;
    }

    /// <summary>Loads a saved scene. The present one stays until the file was read and found sound.</summary>
    public void LoadStage(string filename)
    {
        if (!MayLoad() || !PersistenceManager.Instance.DataFileExists(filename))
            return;
        DropEarlierLoad();
        m_isReading = true;
        PersistenceManager.Instance.LoadDataFromDiskAsync(filename, this, m_load);
    }

    /// <summary>Loads a scene that is in memory. <paramref name="loadFast"/> leaves others less time to prepare.</summary>
    public void LoadStageFromDataSave(DataSave? datasave, bool loadFast)
    {
        if (!MayLoad())
            return;
        if (datasave is null)
        {
            Log.Error("null datasave!!");
            return;
        }
        DropEarlierLoad();
        Load(datasave, loadFast ? k_fastDelay : k_calmDelay);
    }

    void I_PersistenceAsyncCallback.PersistenceLoadOperationComplete(object? result, string filename, object? yourParameters)
    {
        if (yourParameters is not int load || load != m_load)
            return;
        m_isReading = false;
        if (!World.Room.IsInRoom)
        {
            Log.Info($"The line broke while {filename} was read");
            return;
        }
        if (result is not DataSave datasave)
        {
            Log.Warning($"stage datasave was null, invalid filename? {filename}");
            FloatingTextManager.Instance.OrNull()?.Display("Couldn't load<br>that scene");
        }
        else if (!NetManager.Instance.IsMasterClient)
        {
            Log.Warning($"Somebody else has become master while {filename} was read");
            FloatingTextManager.Instance.OrNull()?.Display(k_otherIsMaster);
        }
        else
        {
            Load(datasave, k_delayAfterReading);
            State = new SceneState(SavedName: filename);
            return;
        }
        LoadStageFinalStep();
    }

    private static bool MayLoad()
    {
        if (NetManager.Instance.IsMasterClient)
            return true;
        Log.Error("you are not master client");
        return false;
    }

    private void DropEarlierLoad()
    {
        m_load++;
        m_isReading = false;
        m_dataSaveToLoad = null;
        m_recordsToCome.Clear();
        World.Physics.IsHeld = false;
        Cancel(CompleteLoadStage);
        Cancel(MakeNextThings);
        Cancel(LoadStageFinalStep);
    }

    private void Load(DataSave datasave, float delay)
    {
        PrepareForStageLoad();
        m_dataSaveToLoad = datasave;
        After(delay, CompleteLoadStage);
    }

    private void PrepareForStageLoad()
    {
        ClearStage();
        if (m_isLoading)
            return;
        m_isLoading = true;
        // Also for windows in the room, which hang beside the managers.
        World.NotifyAll("OnStageIsLoading");
    }

    private void CompleteLoadStage()
    {
        if (!World.Room.IsInRoom)
            return;
        if (m_thingsToGo.Count > 0)
        {
            After(0, CompleteLoadStage);
            return;
        }
        GameManager.UnloadUnusedAssets();
        DataSave datasave = m_dataSaveToLoad!;
        Get<Persistence>()?.Load(datasave.persistentData, datasave.binaryDataRepository);
        datasave.persistentData.childPersistentData?.ForEach(m_recordsToCome.Enqueue);
        MakeNextThings();
    }

    private void LoadStageFinalStep()
    {
        World.Physics.IsHeld = false;
        if (!m_isLoading)
            return;
        m_isLoading = false;
        PlayerManager.TellScene("OnStageFinishedLoading");
    }
}
