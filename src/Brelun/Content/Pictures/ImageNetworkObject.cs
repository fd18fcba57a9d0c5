namespace Brelun.Content;

/// <summary>A picture or GIF, known by its address.</summary>
public sealed partial class ImageNetworkObject : LoadedNetworkObject<BrelunImageModel, ImageNetworkObject.ObjectState>
{
    private readonly SharedValue<string> m_imageURL;

    public enum ObjectState { NONE, DOWNLOADING, LOADING, SUCCESS, ERROR_NO_INTERNET, ERROR }

    public ImageNetworkObject() : base("Image", ObjectState.SUCCESS, ObjectState.ERROR)
    {
        m_imageURL = m_shared.Add("I_URL", "", BeginLoading);
        ShareCollisionMode("I_CO");
    }

    public override int GetTriangleCount() => 2;
    protected override string Source => m_imageURL.Value;
    protected override string? FileAddress => m_imageURL.Value;

    /// <summary>Says which picture it shows. To be called before the object first runs.</summary>
    public void InitializeWith(string url) => m_imageURL.Set(url);

    public override int GetComponentId() => (int)NETWORK_COMPONENT_ID.IMAGE_MODEL;
}
