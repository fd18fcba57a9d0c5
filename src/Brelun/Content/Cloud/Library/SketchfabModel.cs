using Brelun.Content.Cloud;
using Platform.Web;

namespace Brelun.Sketchfab;

/// <summary>What is known of one model of the library. All who show it share this record and count their use.</summary>
public sealed partial class SketchfabModel
{
    private const int k_widestPreview = 256;

    private readonly SketchfabManager m_manager;

    /// <summary>Makes a model that is known by its id alone, so far.</summary>
    internal SketchfabModel(SketchfabManager manager, string uid)
    {
        (m_manager, this.uid) = (manager, uid);
        _thumbnail = SketchfabBrowserManager._defaultThumbnail;
    }

    public string uid { get; }
    public string? name { get; private set; }
    public string? author { get; private set; }
    public string description { get; private set; } = "";
    public int vertexCount { get; private set; } = -1;
    public int faceCount { get; private set; } = -1;
    public bool hasAnimation { get; private set; }

    /// <summary>The licence, with "label", "fullName" and "requirements". Its presence means that the details are there.</summary>
    public Json? licenseJson { get; private set; }

    /// <summary>Bytes of the packed model; 0 when unknown.</summary>
    public int archiveSize { get; private set; }

    public bool downloadable { get; private set; }

    /// <summary>It is not for everybody's age.</summary>
    public bool restricted { get; private set; }

    public bool isFetched { get; private set; }

    public bool HasDetails() => licenseJson is not null;
    [Agreed]
    public string GetModelID() => uid;

    /// <summary>Takes over a search result, or the answer about this model.</summary>
    internal void Fill(Json source)
    {
        name = SearchAnswers.ReadableText(source["name"].Text);
        description = SearchAnswers.ReadableText(source["description"].Text);
        author = SearchAnswers.ReadableText(source["user"]["displayName"].Text);
        vertexCount = source["vertexCount"].Number;
        faceCount = source["faceCount"].Number;
        archiveSize = source["archives"]["gltf"]["size"].Number;
        downloadable = source["isDownloadable"].Flag;
        restricted = source["isAgeRestricted"].Flag;
        previewUrl = source["thumbnails"]["images"].Items
            .Where(static image => image["width"].Number <= k_widestPreview)
            .OrderByDescending(static image => image["width"].Number)
            .FirstOrDefault()["url"].Text;
        StartPreviewFetch();
    }

    internal void FillDetails(Json source)
    {
        isFetched = true;
        hasAnimation = source["animationCount"].Number > 0;
        licenseJson = source["license"];
    }
}
