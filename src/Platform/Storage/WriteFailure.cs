namespace Platform.Storage;

/// <summary>Why something can't be written, in words for users.</summary>
public static class WriteFailure
{
    /// <summary>What the systems answer when there is no space left, or none for this user.</summary>
    private const int k_noSpace = 28, k_noShareOnLinux = 122, k_noShareOnMac = 69, k_diskFull = unchecked((int)0x80070070), k_handleDiskFull = unchecked((int)0x80070027);

    private const int k_readOnly = 30;

    public static string Explain(Exception failure) => failure switch
    {
        IOException { HResult: k_noSpace or k_noShareOnLinux or k_noShareOnMac or k_diskFull or k_handleDiskFull } => "The disk is full.",
        UnauthorizedAccessException or IOException { HResult: k_readOnly } => "The program may not write there.",
        _ => "It can't be written.",
    };
}
