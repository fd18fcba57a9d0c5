namespace Brelun.Manipulation;

/// <summary>A window that comes up before the user: level with the eyes, towards a target, or lying below them.</summary>
[Agreed]
public sealed class OptionsMenuController : UIWindow3D
{
    private const float k_distance = 0.8f;
    private const float k_distanceToTarget = 1;
    private const float k_depthBelowEyes = 0.35f;

    private Transform? m_targetTransform;

    /// <summary>What is put before the user.</summary>
    [Authored] public Transform m_placementTransform = null!;

    [Authored(optional: true)] public bool m_horizontalMode;

    [Agreed]
    public void SetTarget(Transform? target) => m_targetTransform = target;

    protected override void OnStart() => UpdatePlacementTransform();

    public void UpdatePlacementTransform()
    {
        Transform eye = GameCamera.main.Transform;
        (Vector3 direction, float distance) = m_horizontalMode ? (-Vector3.UnitY, k_depthBelowEyes)
            : m_targetTransform is { } target ? ((target.Position - eye.Position).NormalisedOrZero(), k_distanceToTarget)
            : (eye.Forward, k_distance);
        m_placementTransform.SetPose(eye.Position + direction * distance, Rotation.LookRotation(direction));
    }
}
