namespace Brelun.Manipulation;

[Pending]
public sealed class InputSocket : Component
{
    public Beacon? m_myBeacon;
    internal void SetBeacon(Beacon beacon) => m_myBeacon = beacon;
    public bool Connect(InputPlug plug) => false;
}
