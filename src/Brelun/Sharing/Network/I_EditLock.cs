namespace Brelun.Sharing;

/// <summary>Knows who edits its thing: meanwhile nobody else changes or moves it.</summary>
internal interface I_EditLock
{
    /// <summary>The local player edits it, as everybody knows.</summary>
    bool IsEditedHere { get; }

    bool IsEditedByAnotherThan(int player);
}
