namespace Brelun.Core;

[Pending]
public sealed class Player : Component
{
    public void MenuButtonPress(BPNode node) { }
}
