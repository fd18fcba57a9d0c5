/*
 * Adds a small turn about Y to the object's local rotation in each frame while spinning is on.
 */
namespace Brelun.VoxelEditor;

/// <summary>Turns a preview about its upright axis.</summary>
public class SpinningModel : Component
{
    /// <summary>Degrees a second.</summary>
    [Authored(optional: true)] public float m_rotationSpeed = 20;

    [Authored(optional: true)] public bool m_isSpinning = true;

    public void SetIsSpinning(bool isSpinning) => m_isSpinning = isSpinning;
    public bool GetIsSpinning() => m_isSpinning;

    protected override void OnFrame()
    {
        // Scaled by the frame's length: at 20 degrees a second, a frame of 0.05 s turns it by 1
        // degree.
        if (m_isSpinning)
            Transform.LocalRotation = Rotation.AngleAxis(m_rotationSpeed * World.Clock.FrameDelta, Vector3.UnitY) * Transform.LocalRotation;
    }
}
