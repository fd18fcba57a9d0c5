namespace Platform;

/// <summary>Shows web pages outside of the program.</summary>
public interface I_Browser
{
    /// <summary>Opens a web page in the user's browser; false where none opens.</summary>
    Task<bool> Open(Uri address);
}
