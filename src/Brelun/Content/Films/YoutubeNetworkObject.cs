/*
 * Holds what peers share about a film: its id, place, volume, quality, mode and the like. A change
 * goes through a SharedValue; news arrives in OnPropertiesChanged, which makes the model at the
 * first call and then lets m_shared hand the values to the methods given in the constructor, which
 * pass them to the model and often the bar. The place and the collision mode wait until m_isReady,
 * which ShowFilm sets when the player first reports that it is ready, and are applied there.
 * Playing, pausing and jumping are one number, made in ShareStatus and read in
 * ApplyPlaybackStatus.
 */
using Mode = Brelun.Content.BrelunModel.CollisionMode;
using static Brelun.Content.YoutubePlayerModel;

namespace Brelun.Content;

/// <summary>
/// A film on a screen with a bar to control it. Everybody plays it for themselves; whoever plays, pauses or jumps tells the
/// others where it is then.
/// </summary>
public sealed partial class YoutubeNetworkObject : ContentNetworkObject, I_PropertyClassComponent, I_InteractibleExtension
{
    /// <summary>Metres of a new screen's height.</summary>
    internal const float k_height = 0.32f;

    private const float k_sizeAtTable = 0.7f;
    private const int k_longestId = 200;
    private const int k_dataModelVersion = 1;

    /// <summary>Added to where it is while it plays.</summary>
    private const float k_playing = 100;

    private readonly SharedValues m_shared;
    private readonly SharedValue<string> m_videoId;
    private readonly SharedValue<YoutubeQuality> m_videoQuality;
    private readonly SharedValue<float> m_currentVolume;
    private readonly SharedValue<float> m_encodedPlaybackStatus;
    private readonly SharedValue<float> m_spatialBlend;
    private readonly SharedValue<bool> m_looping;
    private readonly SharedValue<VideoMode> m_videoMode;
    private readonly SharedValue<Mode> m_collisionMode;

    [Authored] private Template m_youtubeModelPrefab = YoutubePlayerModel.Template;
    [Authored] private FilmControls m_controlBar = null!;
    [Authored] private LoadingFrame m_loadingIcon = null!;

    private YoutubePlayerModel? m_youtubeModel;
    /// <summary>
    /// False until the player first reports a film; from then on it stays true, also when another
    /// film is opened.
    /// </summary>
    private bool m_isReady;
    private bool m_wasPlayingBeforeScan;

    [Template("Items/Youtubeobject")]
    private static void Build(BuildScope scope)
    {
        scope.Add<NetView>();
        scope.Add<PropertyClass>();
        scope.Add<Persistence>();
        scope.Add<Interactible>();
        SceneObject frame = scope.Child(LoadingFrame.Template), bar = scope.Child(FilmControls.MakeTemplate());
        scope.Add<YoutubeNetworkObject>(film =>
        {
            (film.m_loadingIcon, film.m_controlBar) = (frame.Get<LoadingFrame>()!, bar.Get<FilmControls>()!);
            film.m_controlBar.m_film = film;
        });
    }

    public YoutubeNetworkObject()
    {
        m_shared = new SharedValues(this);
        m_videoQuality = m_shared.Add("YT_Q", YoutubeQuality.p360, quality => m_youtubeModel!.SetVideoQuality(quality));
        m_currentVolume = m_shared.Add("YT_V", 1f, TakeVolume, allows: IsShare);
        m_videoId = m_shared.Add("YT_ID", "", OpenFilm, allows: id => id.Length <= k_longestId);
        // From 0 to 1 it is paused at that share of the film, from 100 to 101 it plays from the
        // share above 100.
        m_encodedPlaybackStatus = m_shared.Add("YT_P", k_playing, ApplyPlaybackStatus, allows: status => status is >= 0 and <= k_playing + 1);
        m_spatialBlend = m_shared.Add("YT_SB", 1f, TakeSpatialBlend, allows: IsShare);
        m_looping = m_shared.Add("YT_L", true, TakeLooping);
        m_videoMode = m_shared.Add("YT_M", VideoMode.STANDARD, TakeVideoMode);
        m_collisionMode = m_shared.Add("YT_CO", Mode.BasicBox, ApplyCollisionMode);

        static bool IsShare(float value) => value is >= 0 and <= 1;
    }

    public override bool ModelIsReady => m_isReady;
    public override int GetTriangleCount() => m_youtubeModel.OrNull()?.GetTriangleCount() ?? 0;
    public override long GetMemoryUse() => m_youtubeModel.OrNull()?.GetMemoryUse() ?? 0;
    public override string GetTitle() => m_youtubeModel.OrNull()?.GetTitle() ?? "";

    /// <summary>Metres of the width of a new film that is as wide as most.</summary>
    internal static float FirstWidth => k_height * 16 / 9 * FirstScale;

    /// <summary>
    /// At a table with a world scale of 2 it is 0.7 / 2 = 0.35.
    /// </summary>
    private static float FirstScale => (GameSettings.Instance.IsAtTable ? k_sizeAtTable : 1) / GameManager.s_worldScale;

    /// <summary>What plays the film. Null until the first news.</summary>
    internal YoutubePlayerModel? Model => m_youtubeModel.OrNull();

    private Interactible Interactible => Get<Interactible>()!;

    /// <summary>Says which film it shows. To be called before the object first runs.</summary>
    public void InitializeWith(string videoId, string? authorId)
    {
        m_videoId.Set(videoId);
        // Only the owner of a new film adds the author; one from a save or of somebody else is
        // left as it is.
        if (HasLoadedFromSave || !IsNetworkViewMine)
            return;
        if (authorId is null)
            Log.Error("youtube author was null");
        else
            AddAuthor(new ObjectAuthor(ObjectAuthor.Source_Type.YOUTUBE, authorId));
    }

    public void SetVolume(float volume) => m_currentVolume.Set(volume);
    public void SetSpatialBlend(float blend) => m_spatialBlend.Set(blend);
    public void SetLooping(bool isLooping) => m_looping.Set(isLooping);
    public void SetVideoMode(VideoMode mode) => m_videoMode.Set(mode);

    /// <summary>Tells everybody to go to where the film is here, and to play or pause; from its end it begins again.</summary>
    public void ShareStatus(bool isPlaying)
    {
        float place = m_youtubeModel!.GetCurrentPlaybackPercentage();
        // Played at a quarter it becomes 100.25, paused there 0.25. At the end, playing gives 100,
        // the start, while pausing gives 1.
        float status = isPlaying ? k_playing + (place < 1 ? place : 0) : place;
        // Also if it began there the last time.
        m_shared.SendNow(new PropertyTable { [m_encodedPlaybackStatus.Key] = status });
    }

    public void LocalSetQuality(YoutubeQuality quality) => m_videoQuality.Set(quality);
    [Agreed]
    public void LocalSetCollisionMode(Mode mode) => m_collisionMode.Set(mode);

    /// <summary>Notes where the film is. Who comes to one that has just begun wants to see its start.</summary>
    public override void OnBeforeSaveDataEvent()
    {
        const float justBegun = 15;
        base.OnBeforeSaveDataEvent();
        // Paused films, and those at 15 seconds or more, keep the status that was last shared. One
        // playing at 10 seconds is set to 100, so it is saved as playing from its start.
        if (!m_controlBar.IsPlayWanted || !HasStarted || m_youtubeModel.OrNull() is not { } model || model.GetCurrentTime() >= justBegun)
            return;
        m_encodedPlaybackStatus.Set(k_playing);
        m_shared.SendNow();
    }

    /// <summary>All peers stop at the same picture.</summary>
    public override void PrepareToBeScanned()
    {
        base.PrepareToBeScanned();
        m_controlBar.SceneObject.SetActive(false);
        // Noted before ShareStatus(false), since the status that comes back through
        // ApplyPlaybackStatus turns the toggle off. A film that isn't ready has applied no status
        // yet, so there is nothing to stop.
        m_wasPlayingBeforeScan = m_isReady && m_controlBar.IsPlayWanted;
        if (m_wasPlayingBeforeScan)
            ShareStatus(false);
    }

    public override void ScanComplete()
    {
        base.ScanComplete();
        m_controlBar.SceneObject.SetActive(m_isReady);
        if (m_wasPlayingBeforeScan)
            ShareStatus(true);
    }

    /// <summary>The frame is as high as the film that will come.</summary>
    void I_InteractibleExtension.ScaleTo(float newScale, float deltaScale)
    {
        // Interactible scales the model, which MakeModel gave to it; the bar and the frame stand
        // beside the model and have to follow here.
        m_controlBar.Transform.LocalScale = new Vector3(newScale);
        // Divided by its own side, the frame comes out 0.32 high at scale 1 and 0.16 at 0.5.
        m_loadingIcon.Transform.LocalScale = new Vector3(newScale * k_height / LoadingFrame.k_side);
    }

    public int GetComponentId() => (int)NETWORK_COMPONENT_ID.YOUTUBE_MODEL;
    public int GetDataModelVersion() => k_dataModelVersion;

    public void OnPropertiesChanged(PropertyTable propertiesThatChanged)
    {
        // Take runs the methods from the constructor, which use the model without a check, so it
        // must be made first. It isn't made again while it is alive.
        if (!m_youtubeModel.IsAlive())
            MakeModel();
        m_shared.Take(propertiesThatChanged);
    }

    /// <summary>Reads what older versions have saved: at first the place was kept in another way.</summary>
    public PropertyTable? PerformDataModelConversion(int oldVersion, PropertyTable oldProperties)
    {
        var converted = new PropertyTable(oldProperties);
        // A table of version 0 gets 100, playing from the start, in place of its old number. Where
        // the key is missing, none is added.
        if (oldVersion == 0 && converted.ContainsKey(m_encodedPlaybackStatus.Key))
            converted[m_encodedPlaybackStatus.Key] = k_playing;
        return converted;
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        if (!m_shared.Join())
            Log.Error("ERROR: YoutubeNetworkObject missing propertyclass");
        Interactible.RegisterExtension(this);
    }

    protected override void OnStart()
    {
        base.OnStart();
        // Only now: what was never active has no height yet, and the screen stands on it.
        m_controlBar.SceneObject.SetActive(m_isReady);
        Beacon beacon = Interactible.GetBeacon()!;
        beacon.AddOperationSupport(Beacon.SUPPORTED_OPERATIONS.EDIT_PHYSICS);
        beacon.AddOperationSupport(Beacon.SUPPORTED_OPERATIONS.SCANNABLE_OBJECT);
        m_shared.ShareFirst();
    }

    protected override void OnDestroyed()
    {
        m_shared.Leave();
        m_youtubeModel?.ReleaseResources();
        base.OnDestroyed();
    }

    private void MakeModel()
    {
        SceneObject model = World.Instantiate(m_youtubeModelPrefab, SceneObject);
        model.Name = "Model";
        // A saved or shared scale may have come first.
        model.Transform.LocalScale = new Vector3(Interactible.m_currentScale);
        Interactible.SetModelTransform(model.Transform);
        m_youtubeModel = model.Get<YoutubePlayerModel>()!;
        // Only the owner's new film is sized and lifted; others take what was shared or saved. The
        // size comes first, because StandOnBar measures the depth with it.
        if (!HasLoadedFromSave && IsNetworkViewMine)
        {
            Interactible.LocalScaleTo(Interactible.m_currentScale * FirstScale);
            StandOnBar();
        }
        ((I_InteractibleExtension)this).ScaleTo(Interactible.m_currentScale, 1);
        // The id reaches the model only after this method, in Take, so the listeners are there
        // before a request can succeed or fail.
        m_youtubeModel.AddOnVideoFailedListener(ShowFailure);
        m_youtubeModel.AddOnVideoReadyListener(ShowFilm);
        // A looping film may play on after its end, so the toggle takes what the player does.
        m_youtubeModel.AddOnVideoFinishedListener(() => m_controlBar.ShowWhetherItPlays(m_youtubeModel.IsPlaying()));
        m_youtubeModel.AddOnVideoInfoReadyListener(() => m_controlBar.ShowTitle(m_youtubeModel.GetTitle()));
        TakeModel(m_youtubeModel);
    }

    /// <summary>Raises a new film so that it stands on its bar: where it was put down there was only room for the picture.</summary>
    private void StandOnBar()
    {
        // With a depth of 0.24 and a surface 0.16 below the middle, the film is to rise by 0.08.
        // Where nothing lies within the depth it stays, as the bar has room.
        float depth = m_controlBar.Depth * Interactible.m_currentScale;
        if (!World.Physics.Raycast(new Ray(Transform.Position, -Vector3.UnitY), depth, out RayHit hit, Layers.k_surfaces, triggers: false))
            return;
        var half = new Vector3(FirstWidth / 2, depth, UiStyle.k_slabHeight);
        Interactible.LocalTranslateTo(GameUtils.WorldToStagePoint(SightLine.Raise(World, Transform.Position, depth - hit.Distance, half, Transform.Rotation)));
    }

    private void OpenFilm(string id)
    {
        if (id.Length == 0)
            return;
        m_youtubeModel!.InitializeWith(id);
        m_controlBar.ShowId(id);
    }

    private void TakeVolume(float volume)
    {
        m_youtubeModel!.SetVolume(volume);
        m_controlBar.ShowVolume(volume);
    }

    private void TakeSpatialBlend(float blend)
    {
        m_youtubeModel!.SetSpatialBlend(blend);
        m_controlBar.ShowSpatialBlend(blend);
    }

    private void TakeLooping(bool isLooping)
    {
        m_youtubeModel!.SetIsLooping(isLooping);
        m_controlBar.ShowLooping(isLooping);
    }

    private void TakeVideoMode(VideoMode mode)
    {
        m_youtubeModel!.SetVideoMode(mode);
        m_controlBar.ShowMode(mode);
    }

    private void ApplyCollisionMode(Mode mode)
    {
        // Before the film is ready the value just stays in m_collisionMode, from which ShowFilm
        // applies it.
        if (m_isReady)
            m_youtubeModel!.SetCollisionMode(mode);
    }

    private void ApplyPlaybackStatus(float status)
    {
        if (!m_isReady)
            return;
        // 100.25 means play from 0.25, and 0.25 means pause there. Near 100 a float still tells
        // steps of less than 0.00001 apart, far finer than the 0.001 that SkipTo heeds.
        bool isPlaying = status >= k_playing;
        float place = isPlaying ? status - k_playing : status;
        m_youtubeModel!.SkipTo(place);
        m_controlBar.ShowPlace(place);
        m_youtubeModel.SetPlaybackTo(isPlaying);
        m_controlBar.ShowWhetherItPlays(isPlaying);
    }

    private void ShowFilm()
    {
        m_loadingIcon.SceneObject.SetActive(false);
        m_controlBar.SceneObject.SetActive(true);
        // ShowScreen of the model hears the same event and sets the width for this film; these
        // bounds need it done.
        Bounds bounds = m_youtubeModel!.GetVideoBoundsUnscaled();
        float scale = Interactible.m_currentScale;
        Interactible.MeshSizeChanged();
        Interactible.SetBeaconCustomBounds(new Bounds(bounds.Center * scale, bounds.Extents * scale));
        // A further film on the same screen ends here: the status isn't applied to it again.
        if (m_isReady)
            return;
        // Has to be set before the two calls below, which return at once without it, and before
        // ReadyStateChanged, so that ModelIsReady is already true.
        m_isReady = true;
        ApplyCollisionMode(m_collisionMode.Value);
        ApplyPlaybackStatus(m_encodedPlaybackStatus.Value);
        ReadyStateChanged();
    }

    private void ShowFailure((int Code, string Message) failure)
    {
        // ShowFilm may have hidden the frame for an earlier film, and the message needs it shown.
        m_loadingIcon.SceneObject.SetActive(true);
        m_loadingIcon.Fail($"Error code {failure.Code}", failure.Message);
    }
}
