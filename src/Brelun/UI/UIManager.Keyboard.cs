namespace Brelun.UI;

public sealed partial class UIManager
{
    private void MakeKeyboard() { }
}
