/*
 * Keeps a socket's beacon and answers false to a plug offered.
 */
namespace Brelun.Manipulation;

[Pending]
public sealed class InputSocket : Component
{
    public Beacon? m_myBeacon;
    public bool Connect(InputPlug plug) => false;
}
