/*
 * Brings a model from its id to a shown object. ProceedWithModelLoad imports it straight from the
 * cache or goes through FetchInformation, RequestArchive and Unpack first; both ways meet in
 * Import and end in ImportComplete. While m_extractionPath is set, the files lie in a temporary
 * folder that this object must either move into the cache or delete; null means there is no such
 * folder, as with a model from the cache. StopLoading ends whatever is under way, and failures end
 * in Fail, except that a model just dropped is removed when its import fails.
 */
using Brelun.Content.Cloud;
using Brelun.Sketchfab;
using Platform.Animation;
using Platform.Models;
using Platform.Web;

namespace Brelun.Content;

/// <summary>From the id to the model: the cache, or the library's archive.</summary>
public sealed partial class SketchfabNetworkObject : I_SketchfabModelInfoCallback
{
    internal const string k_expectedFile = "scene.gltf", k_otherFiles = "*.gl*";

    /// <summary>An empty file beside a model that isn't for everybody's age. Whoever finds it in the cache asks the library nothing.</summary>
    private const string k_restrictedMark = "restricted";

    /// <summary>
    /// One GiB, given to the request as the largest answer it may take.
    /// </summary>
    private const long k_largestArchive = 1024L * 1024 * 1024;

    /// <summary>
    /// Pause before FetchInformation looks again whether a login under way has ended.
    /// </summary>
    private const float k_untilLogin = 0.1f;

    /// <summary>
    /// Set only while an archive is requested: success and failure both clear it, and StopLoading
    /// drops the request through it.
    /// </summary>
    private SketchfabRequest? m_currentSketchfabRequest;
    private ModelImport? m_importGLTFCancelHandle;

    /// <summary>Where the archive was unpacked, until it moves into the cache.</summary>
    private string? m_extractionPath;

    /// <summary>
    /// True for a new object whose id is 64 uppercase hex digits, the form of a SHA-256 hash. Such
    /// a model tells its flaws as floating text, and vanishes when it can't be imported.
    /// </summary>
    private bool IsJustDropped => IsNew && DroppedModels.IsId(m_modelKey!);

    private static PersistentFileCache Cache => PersistentFileCacheManager.Instance.GetSketchfabCache();

    public override ModelLoadDirector.DirectableModelTypes GetModelType() => ModelLoadDirector.DirectableModelTypes.SKETCHFAB;

    internal static bool IsCached(string? uid, [NotNullWhen(true)] out string? path) =>
        Cache.IsInPersistentModels(uid, k_expectedFile, k_otherFiles, out path);

    /// <summary>Folder of a cached model.</summary>
    internal static string FolderOf(string uid) => Path.Combine(Cache.GetPersistentStoragePath(), uid);

    /// <summary>
    /// The id is checked before anything else, because the cache lookup makes a folder name of it
    /// and the request a part of an address. An id such as "../x" fails here on its dots and slash.
    /// </summary>
    public override void ProceedWithModelLoad()
    {
        if (!IsPlain(m_modelKey!))
            Fail("Error", "Internal error");
        else if (IsCached(m_modelKey, out string? path))
            After(0, () => Import(path));
        else
            After(0, FetchInformation);
    }

    public void ModelDetailsRetrieved(SketchfabModel? aModel, int responseCode)
    {
        // A 429 that still brings a model goes on like a 200. Without a model it falls to the next
        // branch and is told as a reached limit.
        if (responseCode == 429 && aModel is not null)
            Log.Warning("Sketchfab license bug detected, attempting to overcome");
        else if (responseCode != 200)
        {
            FailWith(responseCode);
            return;
        }
        if (aModel is null)
            return;
        TakeDescription(aModel);
        if (!aModel.downloadable)
        {
            Fail("Error", "Not downloadable");
            return;
        }
        SetState(ObjectState.DOWNLOADING, "Downloading");
        // The address may have come with the details. Otherwise it is asked for first, and that
        // answer may arrive after this object's end, hence IfAlive.
        if (aModel.HasDownloadURL())
            RequestArchive(aModel.tempDownloadUrl);
        else
            aModel.FetchDownloadURL(() => IfAlive(() => RequestArchive(aModel.tempDownloadUrl)), code => IfAlive(() => FailWith(code)));
    }

    /// <summary>Whether an id is harmless: it comes from anybody, and becomes a folder and a part of an address.</summary>
    private static bool IsPlain(string uid) => uid.All(static letter => char.IsAsciiLetterOrDigit(letter) || letter is '-' or '_');

    protected override void Fetch(string uid)
    {
        SceneObject.Name = m_modelKey = uid;
        JoinDirector();
    }

    /// <summary>What failed for want of a login can be had now.</summary>
    [Notice]
    private void OnLibraryEntered()
    {
        if (GetState() == ObjectState.ERROR_NOT_AUTHENTICATED)
            TryAgain();
    }

    /// <summary>
    /// Dropped models come first, since they are fetched from their own address and need no library
    /// login. For the others, a login under way is waited for by calling this again, so that nobody
    /// is told to log in while it is still running.
    /// </summary>
    private void FetchInformation()
    {
        if (DroppedModels.IsId(m_modelKey!))
        {
            SetState(ObjectState.DOWNLOADING, "Downloading");
            RequestArchive(DroppedModels.AddressOf(m_modelKey!));
        }
        else if (!CloudManager.Instance.HasInternetConnection())
            FailWithoutInternet();
        else if (SketchfabManager.Instance.IsLoggingIn)
            After(k_untilLogin, FetchInformation);
        else if (!SketchfabManager.Instance.IsLoggedIn())
            Fail("Error: Not authenticated", "Log into your Sketchfab account", ObjectState.ERROR_NOT_AUTHENTICATED);
        else
            SketchfabManager.Instance.FetchModelDetails(m_modelKey!, this);
    }

    private void RequestArchive(string url)
    {
        if (url.Length == 0)
        {
            Fail("Error", "Invalid download URL");
            return;
        }
        var request = new SketchfabRequest(new WebRequest(url) { LargestAnswer = k_largestArchive });
        request.setProgressCallback(progress => m_loadingWidget.OrNull()?.SetProgress(progress));
        request.setCallback((byte[] archive) => Unpack(archive));
        // AwaitsFile gets FetchInformation as the way to begin again; the failure is shown only
        // when it answers false.
        request.setFailedCallback((long code) =>
        {
            m_currentSketchfabRequest = null;
            if (!AwaitsFile(code, FetchInformation))
                FailWith(code);
        });
        // Kept before it is registered, so that a callback which clears the field can't be
        // overwritten by this line.
        m_currentSketchfabRequest = request;
        SketchfabManager.Instance.GetAPI().registerRequest(request);
    }

    private void Unpack(byte[] archive)
    {
        m_currentSketchfabRequest = null;
        m_loadingWidget.OrNull()?.ShowWork();
        SetState(ObjectState.DECOMPRESSING, "Processing");
        string folder = m_extractionPath = Cache.GetUniqueTemporaryStoragePath();
        Platform.Storage.I_FileLayer files = World.Data.Files;
        // Read before the work goes to the background, which then uses only these local values and
        // no state of the object.
        bool isRestricted = GetIsRestricted();
        World.Background.Run(this, () =>
        {
            string? model = ModelArchive.Unpack(files, archive, folder);
            // The mark is put into the unpacked folder so that it moves into the cache with the
            // model, where Import finds it on later loads.
            if (isRestricted)
                files.Write(Path.Combine(folder, k_restrictedMark), [], isPrivate: false);
            return model;
        }, Import, failure =>
        {
            Log.Warning($"A model's archive can't be unpacked: {failure.Message}");
            // An archive that ends too early throws EndOfStreamException, which is an IOException
            // too, but speaks of bad data and not of the disk. It is therefore treated as damage,
            // like InvalidDataException; other IOExceptions are told as missing room.
            if (failure is not IOException or EndOfStreamException)
            {
                Import(null);
                return;
            }
            DropUnpacked();
            Fail("Error", "There is no room for it");
        });
    }

    private void Import(string? path)
    {
        if (path is null)
        {
            DropUnpacked();
            Fail("Error", "Invalid compressed data", isDamaged: true);
            return;
        }
        // A fresh download is still in its temporary folder; without one, the model is read from
        // its folder in the cache.
        string folder = m_extractionPath ?? FolderOf(m_modelKey!);
        if (World.Data.Files.FileExists(Path.Combine(folder, k_restrictedMark)))
            SetIsRestricted(true);
        m_loadingWidget.OrNull()?.ShowWork();
        SetState(ObjectState.LOADING, "Loading");
        GameSettings.TextureQuality quality = GameSettings.Instance.GetTextureQuality();
        m_importGLTFCancelHandle = ModelImport.Begin(this, path, ImportComplete, (width, height) => GameUtils.FindSize(width, height, quality), folder);
    }

    private void ImportComplete(SceneObject? model, AnimationClip[] clips)
    {
        (ModelException? obstacle, string[] flaws) = (m_importGLTFCancelHandle?.Obstacle, m_importGLTFCancelHandle?.Flaws ?? []);
        // Cleared only after obstacle and flaws were read from it; from here on StopLoading has no
        // import to cancel.
        m_importGLTFCancelHandle = null;
        if (model is null)
        {
            // What lies in the cache was whole once, but for files that somebody brought.
            bool isDamaged = m_extractionPath is not null || DroppedModels.IsId(m_modelKey!);
            // Must come after isDamaged is worked out, since it sets m_extractionPath to null.
            DropUnpacked();
            Refuse(obstacle, isDamaged);
            return;
        }
        if (flaws.Length > 0 && IsJustDropped)
            FloatingTextManager.Instance.Display(string.Join("<br>", flaws));
        // Only a fresh download has to move; what came from the cache is already there.
        if (m_extractionPath is not null)
            After(0.1f, MoveIntoCache);
        Brelun3DModel content = model.Add<Brelun3DModel>();
        content.InitializeWith(m_triangleCount, clips);
        // Toys may stand between its parts, and would be pushed away by a whole box.
        model.IsActive = false;
        content.FindBoxes(() =>
        {
            model.IsActive = true;
            Place(content);
        });
    }

    /// <param name="isDamaged">For everybody.</param>
    private void Refuse(ModelException? obstacle, bool isDamaged)
    {
        string why = obstacle is null ? "" : $"<br>{obstacle.Message}";
        if (IsJustDropped)
        {
            // A frame is for what others see or have saved: they must know that something belongs there.
            FloatingTextManager.Instance.Display($"This model can't be shown{(why.Length > 0 ? ":" : "")}{why}");
            Get<Interactible>()!.DespawnRequest();
        }
        else
            Fail("Error", (obstacle is { IsDamaged: false } ? "3D Model not supported" : "Can't load 3D Model") + why, isDamaged: isDamaged);
    }

    private void MoveIntoCache()
    {
        if (Cache.MoveToPersistentModels(m_extractionPath, m_modelKey))
        {
            // The folder now belongs to the cache. Were the path kept, the next DropUnpacked would
            // try to delete by it.
            m_extractionPath = null;
            return;
        }
        Log.Error("Couldn't move to permanent storage");
        // Without its place in the cache the model isn't found there next time, and has to be
        // fetched again.
        DropUnpacked();
    }

    private void DropUnpacked()
    {
        if (m_extractionPath is not { } folder)
            return;
        // Forgotten before the deletion is scheduled, so that a second call finds nothing to do;
        // the background work has its own copy of the path.
        m_extractionPath = null;
        Platform.Storage.I_FileLayer files = World.Data.Files;
        // Large files take their time to go.
        World.Background.Schedule(() =>
        {
            try
            {
                if (files.FolderExists(folder))
                    files.DeleteFolder(folder);
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                Log.Error($"failed to delete extraction directory {e.Message}");
            }
        });
    }

    /// <summary>
    /// The request and the import are stopped first, and only then is the folder deleted from which
    /// the import may be reading.
    /// </summary>
    protected override void StopLoading()
    {
        SketchfabManager.Instance.OrNull()?.GetAPI().dropRequest(ref m_currentSketchfabRequest);
        m_importGLTFCancelHandle?.Cancel();
        DropUnpacked();
    }

    private void FailWithoutInternet() => Fail("Network Error", "No internet?", ObjectState.ERROR_NO_INTERNET);

    private void FailWith(long code)
    {
        // Code 0 is told as a missing connection. A 401 sets the state that OnLibraryEntered looks
        // for, so a later login tries again; 404, say, shows "Code: 404" and names no state.
        if (code == 0)
            FailWithoutInternet();
        else
            Fail("Sketchfab Error", code == 429 ? "Download limit reached" : $"Code: {code}", code == 401 ? ObjectState.ERROR_NOT_AUTHENTICATED : null);
    }

    /// <summary>Runs an answer that comes through others, who don't know of this object's end.</summary>
    private void IfAlive(Action action)
    {
        if (this.IsAlive())
            action();
    }
}
