namespace Brelun.Sharing;

/// <summary>A component that network objects add and remove on every peer alike.</summary>
public interface I_NetworkComponent
{
    /// <summary>Whether its state would have to follow through the view's own stream; none does so far.</summary>
    bool RequiresViewSync();

    void OnComponentAttached();
    void OnBeforeCompomentDestroy();
}
