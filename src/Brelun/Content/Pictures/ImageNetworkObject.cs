namespace Brelun.Content;

/// <summary>A picture or GIF, known by its address.</summary>
public sealed partial class ImageNetworkObject : LoadedNetworkObject<BrelunImageModel, ImageNetworkObject.ObjectState>
{
    private readonly SharedValue<string> m_imageURL;

    /// <summary>How many times as large as usual it comes, until it has its first size. Also in what is saved meanwhile.</summary>
    private readonly SharedValue<float?> m_growth;

    public enum ObjectState { NONE, DOWNLOADING, LOADING, SUCCESS, ERROR_NO_INTERNET, ERROR }

    public ImageNetworkObject() : base("Image", ObjectState.SUCCESS, ObjectState.ERROR)
    {
        m_imageURL = m_shared.Add("I_URL", "", BeginLoading);
        m_growth = m_shared.Add<float?>("I_GR", null, allows: static growth => growth is null or (>= 1 and <= PicturePlace.k_mostEnlarged));
        ShareCollisionMode("I_CO");
    }

    public override int GetTriangleCount() => 2;
    protected override string Source => m_imageURL.Value;
    protected override string? FileAddress => m_imageURL.Value;

    /// <summary>Says which picture it shows. To be called before the object first runs.</summary>
    public void InitializeWith(string url) => m_imageURL.Set(url);

    public override int GetComponentId() => (int)NETWORK_COMPONENT_ID.IMAGE_MODEL;
}
