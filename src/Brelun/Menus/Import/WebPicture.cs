using Brelun.Content;
using Brelun.Content.Cloud;

namespace Brelun.Menus;

/// <summary>Fetches a picture from the web and shows it in its frame. What it holds is freed when it is hidden.</summary>
public sealed class WebPicture : Component, I_DownloadFileCallback
{
    /// <summary>Seconds from the delivery to the decoding, which begins in a later frame.</summary>
    private const float k_decodeDelay = 0.0001f;

    [Authored] public BrelunImageModel m_imageLoader = null!;

    private I_CloudRequest? m_currentDownloadImageRequest;
    private byte[]? m_loadedTextureBytes;
    private string m_fileExtension = "";
    private Action<Outcome, long>? m_then;

    public enum Outcome { Shown, Failed, Empty, Unreadable }

    internal static WebPicture AddTo(UIPictureFrame frame)
    {
        WebPicture picture = frame.SceneObject.Add<WebPicture>();
        picture.m_imageLoader = frame.SceneObject.Add<BrelunImageModel>(loader => loader.m_myRenderer = frame.m_face);
        return picture;
    }

    /// <summary>Says how the download ended, for users.</summary>
    public static string Describe(Outcome outcome, long code) => outcome switch
    {
        Outcome.Empty => "Empty image",
        Outcome.Unreadable => "Empty or invalid image",
        _ => code switch
        {
            404 => "Image not found",
            0 => "Download failed<br>Server unreachable",
            _ => $"Download failed, Code: {code}",
        },
    };

    /// <summary>Width by height, once it is shown.</summary>
    public float Aspect => m_imageLoader.GetTextureSize() is (> 0 and var width, > 0 and var height) ? (float)width / height : 1;

    public bool IsLoading => m_then is not null;

    /// <summary>How much of the download is here, from 0 to 1.</summary>
    public float Progress { get; private set; }

    /// <summary>Leaves the picture's shape to whoever shows it.</summary>
    protected override void OnCreated() => m_imageLoader.DisableSetAspectRatio();

    protected override void OnDisabled() => Clear();
    protected override void OnDestroyed() => m_imageLoader.ReleaseResources();

    /// <param name="then">Gets the answer's code too; 0 stands for none. Not called after <see cref="Clear"/>.</param>
    /// <returns>False when it can't begin.</returns>
    public bool Load(string url, string extension, Action<Outcome, long> then)
    {
        Clear();
        (m_fileExtension, m_then, Progress) = (extension, then, 0);
        m_currentDownloadImageRequest = DownloadFileCloudRequest.CreateRequest(url, this);
        if (CloudManager.Instance.PerformCloudRequest(m_currentDownloadImageRequest))
            return true;
        (m_currentDownloadImageRequest, m_then) = (null, null);
        return false;
    }

    public void Clear()
    {
        CloudManager.Instance.OrNull()?.CancelCloudRequest(m_currentDownloadImageRequest);
        (m_currentDownloadImageRequest, m_loadedTextureBytes, m_then) = (null, null, null);
        Cancel(Decode);
        m_imageLoader.ClearTextures();
    }

    void I_DownloadFileCallback.DownloadProgress(float progress) => Progress = progress;

    void I_DownloadFileCallback.DownloadFileComplete(long httpCode, byte[]? data, string url)
    {
        m_currentDownloadImageRequest = null;
        if (httpCode != 200)
        {
            Finish(Outcome.Failed, httpCode);
            return;
        }
        m_loadedTextureBytes = data;
        After(k_decodeDelay, Decode);
    }

    private void Decode()
    {
        byte[]? bytes = m_loadedTextureBytes;
        m_loadedTextureBytes = null;
        if (bytes is null or [])
            Finish(Outcome.Empty, 200);
        else if (!m_imageLoader.InitializeWith(bytes, m_fileExtension, () => Finish(Outcome.Shown, 200), () => Finish(Outcome.Unreadable, 200)))
            Finish(Outcome.Unreadable, 200);
    }

    private void Finish(Outcome outcome, long code)
    {
        Action<Outcome, long>? then = m_then;
        m_then = null;
        then?.Invoke(outcome, code);
    }
}
