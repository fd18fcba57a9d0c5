namespace Brelun.UI;

[Pending]
public sealed class BodyPartUIContextMenuProjectionSource : Component
{
    public void SetCursor(BodyPartCursor cursor) { }
    public void ShowUI(SceneObject? theWindow, Transform? contextSource) { }
    public SceneObject? GetCurrentUI() => null;
    public void SetListener(I_UIProjectionSourceListener? listener) { }
}
