namespace Brelun.UI;

[Pending]
public sealed class UIManager : Singleton<UIManager>
{
    public float GetParentUITransformScale() => 1;
}
