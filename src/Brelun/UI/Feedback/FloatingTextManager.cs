namespace Brelun.UI;

[Pending]
public sealed class FloatingTextManager : Singleton<FloatingTextManager>
{
    public void Display(string text, Vector3 atPos) { }
    public void Display(string text) { }
    public void CloneAndDisplay(UIText3D uiTextToClone) { }
    public void ShowBreadcrumb(Vector3 start, Vector3 end, float speed, float scale) { }
    public void ShowKeystrokeVFX(Vector3 position, Quaternion rotation, Vector3 scale) { }
}
