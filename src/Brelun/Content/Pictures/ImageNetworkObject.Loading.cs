using Brelun.Content.Cloud;

namespace Brelun.Content;

/// <summary>From the address to the picture: the cache, or the web.</summary>
public sealed partial class ImageNetworkObject : I_DirectableModelLoader, I_DownloadFileCallback
{
    /// <summary>Also the entry of the cache.</summary>
    private string? m_uniqueKey;

    private string? m_fileExtension;
    private I_CloudRequest? m_currentDownloadImageRequest;

    private static PersistentFileCache Cache => PersistentFileCacheManager.Instance.GetWebCache();

    private string FileName => "img." + m_fileExtension;

    public string? GetModelKey() => m_uniqueKey;
    public ModelLoadDirector.DirectableModelTypes GetModelType() => ModelLoadDirector.DirectableModelTypes.IMAGE;

    /// <summary>Asked for a last time while it is being destroyed: others take over what is in it.</summary>
    public SceneObject? GetModel() => ModelIsReady ? m_myBrelunModel!.SceneObject : null;

    public void ProceedWithModelLoad()
    {
        SetState(ObjectState.LOADING);
        if (!Cache.IsInPersistentModels(m_uniqueKey, FileName, null, out string? path))
        {
            After(0, Download);
            return;
        }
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
        m_currentDownloadImageRequest = null;
        if (httpCode == 0)
            Fail("Error", "Download failed, no internet", ObjectState.ERROR_NO_INTERNET);
        else if (httpCode != 200)
            Fail("Error", $"Download failed, Code: {httpCode}");
        else if (data is not { Length: > 0 })
            Fail("Error", "invalid image");
        else
            ShowFile(data, isFromCache: false);
    }

    private void BeginLoading(string url)
    {
        if (url.Length == 0 || m_uniqueKey is not null)
            return;
        OfferFile();
        m_uniqueKey = GameUtils.GetSHA256(url);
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
            After(0, () => ModelLoadDirector.Instance.RegisterDirectableModelLoader(this));
        else
            ProceedWithModelLoad();
    }

    private void Download()
    {
        I_CloudRequest request = DownloadFileCloudRequest.CreateRequest(m_imageURL.Value, this);
        if (!CloudManager.Instance.HasInternetConnection() || !CloudManager.Instance.PerformCloudRequest(request))
        {
            Fail("Network Error", "No internet?", ObjectState.ERROR_NO_INTERNET);
            return;
        }
        m_currentDownloadImageRequest = request;
        SetState(ObjectState.DOWNLOADING);
    }

    /// <summary>Only what can be shown stays in the cache.</summary>
    private void ShowFile(byte[] bytes, bool isFromCache)
    {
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
                Fail("Error", "Empty image");
        }
    }

    private void Keep(byte[] bytes)
    {
        PersistentFileCache cache = Cache;
        (string? key, string name) = (m_uniqueKey, FileName);
        World.Background.Run(World, () => cache.SaveByteArrayToPersistentModels(bytes, key, name), static _ => { });
    }

    /// <summary>False when nobody else may share the picture.</summary>
    private bool LeaveDirector()
    {
        if (m_uniqueKey is null || ModelLoadDirector.Instance.OrNull() is not { } director || !director.IsModelLoaderRegistered(this))
            return false;
        director.DeregisterDirectableModelLoader(this);
        return true;
    }
}
