namespace Brelun.Manipulation;

[Pending]
public sealed class TractorBeam : Component
{
    public bool m_shouldPlaySound;
    public bool IsOperating() => false;
    public void UpdatePoints(Vector3 worldEnd) { }
    public void UseDefaultColor(bool useDefault) { }
    public void Stop() { }
}
