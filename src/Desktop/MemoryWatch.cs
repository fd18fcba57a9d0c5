namespace Desktop;

/// <summary>Sends the notice "OnLowMemory" through the scene while the computer runs short of memory.</summary>
public sealed class MemoryWatch : Component
{
    private const float k_secondsBetweenLooks = 5;

    protected override void OnStart() => Look();

    private void Look()
    {
        if (SystemMemory.IsShort())
            World.NotifyAll("OnLowMemory");
        After(k_secondsBetweenLooks, Look);
    }
}
