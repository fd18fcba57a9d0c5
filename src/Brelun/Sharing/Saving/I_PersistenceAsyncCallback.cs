namespace Brelun.Sharing;

public interface I_PersistenceAsyncCallback
{
    /// <summary>Called on the main thread in a later frame, when a load has ended.</summary>
    /// <param name="result">The <see cref="DataSave"/> or preview; null when there is none that can be read.</param>
    /// <param name="filename">The name that was asked for.</param>
    /// <param name="yourParameters">What the caller gave along.</param>
    void PersistenceLoadOperationComplete(object? result, string filename, object? yourParameters);
}
