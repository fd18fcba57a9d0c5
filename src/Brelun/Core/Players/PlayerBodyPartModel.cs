namespace Brelun.Core;

[Pending]
public sealed class PlayerBodyPartModel : Component
{
    public void ConfigureWith(BPNode node) { }
    public void BodyPartInputTypeChangedLocal() { }
    public void SetActiveState(bool isActive) { }
    public void SetIsGrabbingLocal(bool isGrabbing) { }
    public void PhysicsObjectSpawningAt(Vector3 worldPosition) { }
    public bool IsTractorBeamEngaged() => false;
    public void EngageTractorBeam(Vector3 targetPos) { }
    public void TractorBeamShouldPlaySound(bool shouldPlay) { }
    public void ChangeTractorBeamColor(bool useDefaultColor) { }
    public void EndTractorBeam() { }
}
