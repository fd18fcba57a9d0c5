namespace Brelun.Sketchfab;

internal static class Guard
{
    /// <summary>What one caller does wrong must not keep the others from their answers.</summary>
    internal static void Call(string message, Action call)
    {
        try
        {
            call();
        }
        catch (Exception e)
        {
            Log.Error(message, e);
        }
    }
}
