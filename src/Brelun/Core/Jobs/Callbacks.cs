namespace Brelun.Core;

internal static class Callbacks
{
    /// <summary>Whether there is anybody to call: a callback into a destroyed component counts as none.</summary>
    internal static bool IsBound([NotNullWhen(true)] this Action? callback) =>
        callback is not null && (callback.Target is not Entity target || target.IsAlive());

    /// <summary>Calls back and logs what goes wrong there, which must not keep the others from their answers.</summary>
    internal static void RunGuarded(Action callback, string failure)
    {
        try
        {
            callback();
        }
        catch (Exception e)
        {
            Log.Error(failure, e);
        }
    }
}
