namespace Platform;

/// <summary>Shows web pages outside of the program. Where there is none, nothing opens.</summary>
public interface I_Browser
{
    void Open(Uri address);
}
