namespace Platform;

/// <summary>Shows web pages outside of the program.</summary>
public interface I_Browser
{
    /// <summary>False where none opens.</summary>
    Task<bool> Open(Uri address);
}
