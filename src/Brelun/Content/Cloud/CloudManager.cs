namespace Brelun.Content.Cloud;

[Pending]
public sealed class CloudManager : Singleton<CloudManager>
{
    public string? m_userID;
}
