namespace Brelun.Xr;

[Pending]
public sealed class Stage : Component
{
    public void SeeThroughDisplayChanged() { }
}
