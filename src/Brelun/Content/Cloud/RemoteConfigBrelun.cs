namespace Brelun.Content.Cloud;

[Pending]
public sealed class RemoteConfigBrelun(string versionCheckKey, string motdKey)
{
    public void FetchData() => _ = (versionCheckKey, motdKey);
}
