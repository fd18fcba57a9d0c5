/*
 * Takes registrations and updates of body parts through a singleton, and ignores them.
 */
namespace Brelun.UI;

[Pending]
public sealed class UIInputManager : Singleton<UIInputManager>
{
    public void RegisterBodyPartForUIInput(BodyPart bodyPart) { }
    public void UnRegisterBodyPartForUIInput(BodyPart bodyPart) { }
    public void UpdateInput(BPNode aBodyPartNode) { }
}
