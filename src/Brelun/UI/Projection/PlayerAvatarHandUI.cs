namespace Brelun.UI;

[Pending]
public sealed class PlayerAvatarHandUI : Component
{
    public void SetOwner(BodyPart owner) { }
    public void ShowUI(SceneObject? theUI) { }
}
