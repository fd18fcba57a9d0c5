namespace Brelun.Sketchfab;

/// <summary>Who is logged into the model library.</summary>
public sealed class SketchfabProfile
{
    private const int k_megabyte = 1024 * 1024;

    public SketchfabProfile(string username, string displayName, string? plan)
    {
        (this.username, this.displayName) = (username, displayName);
        (accountLabel, maxUploadSize) = plan switch
        {
            "pro" => ("PRO", 200 * k_megabyte),
            "prem" => ("PREMIUM", 500 * k_megabyte),
            "biz" => ("BUSINESS", 500 * k_megabyte),
            "ent" => ("ENTERPRISE", 500 * k_megabyte),
            _ => ("BASIC", 50 * k_megabyte),
        };
    }

    public string username { get; }
    public string displayName { get; }
    public string accountLabel { get; }

    /// <summary>Most bytes that the user may bring.</summary>
    public int maxUploadSize { get; }

    public Texture? avatar { get; private set; }
    public bool hasAvatar { get; private set; }

    /// <summary>-1 until asked, then 0 or 1: the user may protect models.</summary>
    public int _userCanPrivate { get; internal set; } = -1;

    public void setAvatar(Texture picture) => (avatar, hasAvatar) = (picture, true);
    [Agreed]
    public bool isDisplayable() => displayName.Length > 0;
}
