/*
 * Gets a picture from its address to the object. Fetch derives the cache key and extension from
 * the address and starts the load, at once or through JoinDirector. ProceedWithModelLoad looks in
 * the cache and downloads only on a miss; the bytes from either go to ShowFile, which makes the
 * model and places it. A cached file that can't be read or shown is downloaded again, while a
 * downloaded one that can't be shown ends in an error, so the two don't alternate forever.
 */
using System.Net;
using Brelun.Content.Cloud;
using Platform.Web;

namespace Brelun.Content;

/// <summary>From the address to the picture: the cache, or the web.</summary>
public sealed partial class ImageNetworkObject : I_DownloadFileCallback
{
    private string? m_fileExtension;
    private I_CloudRequest? m_currentDownloadImageRequest;

    private static PersistentFileCache Cache => PersistentFileCacheManager.Instance.GetWebCache();

    /// <summary>
    /// With m_modelKey this names the cache entry. DroppedPicture.Keep stores under the same pair,
    /// the SHA256 of the address and a name such as "img.png", so a dropped picture is found
    /// without a download; the two must change together.
    /// </summary>
    private string FileName => "img." + m_fileExtension;

    public override ModelLoadDirector.DirectableModelTypes GetModelType() => ModelLoadDirector.DirectableModelTypes.IMAGE;

    public override void ProceedWithModelLoad()
    {
        SetState(ObjectState.LOADING, "Loading");
        if (!Cache.IsInPersistentModels(m_modelKey, FileName, null, out string? path))
        {
            After(0, Download);
            return;
        }
        // Taken before the background work starts, so that the work itself needs only the file
        // layer and the path.
        Platform.Storage.I_FileLayer files = World.Data.Files;
        World.Background.Run(this, () => files.Read(path), bytes => ShowFile(bytes, isFromCache: true), failure =>
        {
            Log.Warning($"failed to read cached file from {path} {failure.Message}");
            Download();
        });
    }

    public void DownloadProgress(float progress) => m_loadingWidget.OrNull()?.SetProgress(progress);

    public void DownloadFileComplete(long httpCode, byte[]? data, string url)
    {
        // Cleared first, because AwaitsFile is handed Download, which stores a new request here
        // that a later clearing would lose.
        m_currentDownloadImageRequest = null;
        if (AwaitsFile(httpCode, Download))
            return;
        // Only code 200 with at least one byte gets through: 404 fails with its number, and 200
        // with no data counts as a damaged picture.
        if (httpCode == 0)
            Fail("Error", "Download failed, no internet", ObjectState.ERROR_NO_INTERNET);
        else if (httpCode == WebTransfer.k_near)
            Fail("Error", "Drop the file instead");
        else if (httpCode == (long)HttpStatusCode.RequestEntityTooLarge)
            Fail("Error", "This picture is too large");
        else if (httpCode != 200)
            Fail("Error", $"Download failed, Code: {httpCode}");
        else if (data is not { Length: > 0 })
            Fail("Error", "invalid image", isDamaged: true);
        else
            ShowFile(data, isFromCache: false);
    }

    protected override void Fetch(string url)
    {
        m_modelKey = GameUtils.GetSHA256(url);
        m_fileExtension = BrelunImageModel.GetFileExtension(url);
        if (m_fileExtension is null)
            Log.Warning("could not find file extension of image");
        if (!BrelunImageModel.FileFormatSupported(m_fileExtension))
        {
            Fail("Error", "Invalid file format");
            return;
        }
        m_loadingWidget.OrNull()?.SetName(m_fileExtension!);
        if (BrelunImageModel.FileFormatSupportsCloning(m_fileExtension))
            JoinDirector();
        else
            ProceedWithModelLoad();
    }

    protected override void StopLoading() => CloudManager.Instance.OrNull()?.CancelCloudRequest(m_currentDownloadImageRequest);

    private void Download()
    {
        I_CloudRequest request = DownloadFileCloudRequest.CreateRequest(m_imageURL.Value, this);
        if (!CloudManager.Instance.HasInternetConnection() || !CloudManager.Instance.PerformCloudRequest(request))
        {
            Fail("Network Error", "No internet?", ObjectState.ERROR_NO_INTERNET);
            return;
        }
        m_currentDownloadImageRequest = request;
        SetState(ObjectState.DOWNLOADING, "Downloading");
    }

    /// <summary>Shows a picture from its file. Only what can be shown stays in the cache.</summary>
    private void ShowFile(byte[] bytes, bool isFromCache)
    {
        // The model exists before the bytes are known to be good, so Refuse has to release and
        // destroy it.
        var model = World.Instantiate(m_3dModelPrefab, m_modelContainer).Get<BrelunImageModel>()!;
        if (!model.InitializeWith(bytes, m_fileExtension, Loaded, Refuse))
            Refuse();

        void Loaded()
        {
            if (!isFromCache)
                Keep(bytes);
            Place(model);
        }

        void Refuse()
        {
            model.ReleaseResources();
            model.SceneObject.Destroy();
            if (isFromCache)
                Download();
            else
                Fail("Error", "Empty image", isDamaged: true);
        }
    }

    private void Keep(byte[] bytes)
    {
        // Key and name are copied now, since another Fetch may change the fields before the work
        // runs. The result is ignored: if nothing was saved, the next load misses the cache and
        // downloads.
        PersistentFileCache cache = Cache;
        (string? key, string name) = (m_modelKey, FileName);
        World.Background.Run(World, () => cache.SaveByteArrayToPersistentModels(bytes, key, name), static _ => { });
    }
}
