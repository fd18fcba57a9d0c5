namespace Brelun.UI;

public sealed partial class Ui
{
    /// <summary>A beam that leads from here to something in the room.</summary>
    public LaserPointerArrow PointerArrow() => Child("Pointer arrow", m_root).Add<LaserPointerArrow>();
}
