/*
 * Loads a model's preview, derives the thumbnail from it and counts who uses the model.
 * FetchPreview queues its callback and StartPreviewFetch runs one fetch at a time, which downloads
 * the picture or, without an address or after a failure, has one drawn. Both ways end in
 * FinishPreview, which stores the textures and calls those who wait. ReleaseMemory goes back to
 * the default thumbnail, after which a new fetch can start.
 */
namespace Brelun.Sketchfab;

public sealed partial class SketchfabModel
{
    private const int k_thumbnailSize = 128;

    private readonly List<SketchfabModelCallback> m_pendingPreviewCallbacks = [];
    private bool m_isPreviewReady;
    private bool m_fetchingPreview;
    /// <summary>
    /// Each MarkAsInUse needs its own MarkAsNotInUse: after two marks and one release the model is
    /// still in use. It does not go below 0.
    /// </summary>
    private int m_inUseCounter;

    /// <summary>A small square one; a general one until it arrives.</summary>
    public Texture _thumbnail { get; private set; }

    /// <summary>The whole picture, once it has arrived.</summary>
    public Texture? _preview { get; private set; }

    public string? previewUrl { get; private set; }

    /// <summary>What is in use keeps its pictures.</summary>
    public void MarkAsInUse() => m_inUseCounter++;

    public void MarkAsNotInUse()
    {
        if (m_inUseCounter > 0)
            m_inUseCounter--;
        else
            Log.Error("Programming error, we marked this model not in use more than possible");
    }

    public bool IsInUse() => m_inUseCounter != 0;

    /// <summary>Calls once the pictures are there, at once if they are, and also when there will be none.</summary>
    public void FetchPreview(SketchfabModelCallback? callback)
    {
        if (callback is null)
        {
            Log.Error("Null fetch preview callback!");
            return;
        }
        if (m_isPreviewReady)
        {
            callback(this);
            return;
        }
        // Queued before the start, so that a fetch which ends within that call would still find
        // this callback.
        m_pendingPreviewCallbacks.Add(callback);
        StartPreviewFetch();
    }

    public void ReleaseMemory()
    {
        // Until the preview is ready, _thumbnail is the default one shared with other models,
        // which must not be destroyed here. The use count is not checked; that is left to the
        // caller.
        if (!m_isPreviewReady)
            return;
        _preview!.Destroy();
        _thumbnail.Destroy();
        (_preview, _thumbnail, m_isPreviewReady) = (null, SketchfabBrowserManager._defaultThumbnail, false);
    }

    private void StartPreviewFetch()
    {
        if (m_isPreviewReady || m_fetchingPreview)
            return;
        m_fetchingPreview = true;
        if (string.IsNullOrEmpty(previewUrl))
        {
            DrawPreview();
            return;
        }
        var request = new SketchfabRequest(previewUrl);
        // ReadPreview decodes and resamples as a background job, and FinishPreview takes its
        // result. Bytes that can't be read lead to a drawn picture, just as a failed download
        // does.
        request.setCallback((byte[] file) => m_manager.World.Background.Run(m_manager, () => ReadPreview(file), FinishPreview, failure =>
        {
            Log.Error("A preview can't be read", failure);
            DrawPreview();
        }));
        request.setFailedCallback((long code) =>
        {
            Log.Warning($"fetch preview failed: {code}");
            DrawPreview();
        });
        m_manager.GetAPI().registerRequest(request);
    }

    private void DrawPreview() => m_manager.DrawnPictures.Draw(this, picture => FinishPreview(WithThumbnail(picture)));

    private static (Texture Preview, Texture Thumbnail)? ReadPreview(byte[] file) => WithThumbnail(PictureFile.Load(file));

    private static (Texture Preview, Texture Thumbnail)? WithThumbnail(Texture? picture) =>
        picture is null ? null : (picture, TextureResampler.Resample(TextureResampler.Square(picture), k_thumbnailSize, k_thumbnailSize));

    private void FinishPreview((Texture Preview, Texture Thumbnail)? pictures)
    {
        // Without pictures the ready flag stays false, yet those who wait are called all the same,
        // and a later FetchPreview tries again.
        m_fetchingPreview = false;
        if (pictures is { } loaded)
            (_preview, _thumbnail, m_isPreviewReady) = (loaded.Preview, loaded.Thumbnail, true);
        SketchfabModelCallback[] waiting = [.. m_pendingPreviewCallbacks];
        // Emptied before the calls, so a callback that asks again joins a new queue and is not
        // lost or called twice.
        m_pendingPreviewCallbacks.Clear();
        foreach (SketchfabModelCallback callback in waiting)
            Callbacks.RunGuarded(() => callback(this), "callback exception");
    }
}
