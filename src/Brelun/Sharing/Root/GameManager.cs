using Brelun.Content.Cloud;

namespace Brelun.Sharing;

/// <summary>
/// The application's root: what all of it shares. All other managers hang below it, and what leads from the first frame
/// to the main menu stands beside it.
/// </summary>
public sealed partial class GameManager : Singleton<GameManager>
{
    public const int m_stageItemId = (int)InternalItems.Stage;
    public const int m_textLabelItemId = (int)InternalItems.TextLabel;
    public const int m_sketchfabItemId = (int)InternalItems.SketchfabObject;
    public const int m_imageObjectItemId = (int)InternalItems.ImageObject;

    /// <summary>Degrees a second at full stick.</summary>
    public const float m_interactibleRotationSpeed = 110;

    /// <summary>By how much the room counts as larger than it is: distances and sizes are divided by it.</summary>
    public const float s_worldScale = 1;

    private const float k_secondsBetweenUnloads = 120;
    private const string k_analyticsKey = "LogEvents";

    private readonly Clipboard m_clipboard = new();
    private readonly Cooldown m_unloadAssetsCooldown = new();
    private RemoteConfigBrelun m_remoteConfig = null!;
    private I_FirstRun m_firstRun = null!;

    public readonly Speech m_speech = new();

    /// <summary>The root of the shared scene; it enters itself here.</summary>
    public Stage? m_stage;

    /// <summary>The toy that the local player drives, and its beacon.</summary>
    public SceneObject? m_localConnectedToy;

    public Beacon? m_localConnectedToyBeacon;

    protected override void OnCreated()
    {
        DeviceConfiguration device = DeviceManager.Instance.GetDeviceConfiguration();
        m_remoteConfig = new RemoteConfigBrelun(device.versionCheckKey, device.motdKey);
        m_firstRun = Get<I_FirstRun>()!;
    }

    protected override void OnStart() => m_remoteConfig.FetchData();

    /// <summary>Called each time the local player is ready on a stage.</summary>
    public void StageIsReady() => m_firstRun.StageIsReady();

    /// <summary>Called when the first window has nothing more to show.</summary>
    public void StartupWindowDone() => m_firstRun.StartupWindowDone();

    internal bool IsStartingUp => m_firstRun.IsStartingUp;

    public Stage? GetStage() => m_stage.OrNull();
    public Clipboard GetClipboard() => m_clipboard;
    public RemoteConfigBrelun GetRemoteConfig() => m_remoteConfig;

    public float GetDefaultImageSize() => 0.2f / s_worldScale;
    public float GetDefault3DModelSize() => (GameSettings.Instance.IsAtTable ? 0.2f : 0.39f) / s_worldScale;
    public float GetTractorBeamSpeed() => GameSettings.Instance.IsAtTable ? 0.5f : 1.5f;

    /// <summary>Notes what is used. It stays on this computer, in the log, and only if the user's preference asks for it.</summary>
    public void Analytics_SendCustomEvent(string name, IReadOnlyDictionary<string, object> eventData)
    {
        if (World.Data.Preferences.Get(k_analyticsKey, 0) != 0)
            Log.Info($"Event {name}: {string.Join(", ", eventData.Select(pair => $"{pair.Key}={pair.Value}"))}");
    }

    /// <summary>Ends the program after this frame.</summary>
    public void ExitApp() => World.End();

    /// <summary>Asks for the news of the services chosen now: each place has its own.</summary>
    [Notice]
    private void OnServicesChanged() => m_remoteConfig.FetchData();

    /// <summary>Called when the system runs short of memory.</summary>
    [Notice]
    private void OnLowMemory()
    {
        FloatingTextManager.Instance.OrNull()?.Display("***<br>LOW MEMORY<br>***");
        Log.Error("Low memory");
        if (m_unloadAssetsCooldown.IsOnCooldown())
            return;
        m_unloadAssetsCooldown.StartCooldown(k_secondsBetweenUnloads);
        UnloadUnusedAssets();
    }

    /// <summary>Gives back what nothing refers to any more.</summary>
    internal static void UnloadUnusedAssets() => GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
}
