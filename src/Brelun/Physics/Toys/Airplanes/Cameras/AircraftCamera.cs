/*
 * Carries what the airplane's views share: a subclass answers Find with a pose, and may set
 * FieldOfView as it does so. SetCameraActive runs the hooks, on a change alone, and StartAnew runs
 * the enabling one again while CameraActive stays as it is.
 */
namespace Brelun.Physics;

/// <summary>A view that an airplane offers to its pilot. Lengths are those at scale 1.</summary>
public abstract class AircraftCamera : Component, I_ToyView
{
    [Authored(optional: true)] public float FieldOfView { get; set; } = 50;

    public virtual float? Near => null;

    public bool CameraActive { get; private set; }

    protected Aircraft TargetAeroplane { get; private set; } = null!;

    /// <summary>
    /// An override must call this first, as OrbitCam does: its enabling hook reads TargetAeroplane.
    /// </summary>
    protected override void OnCreated() => TargetAeroplane = SceneObject.GetAbove<Aircraft>()!;

    public void SetCameraActive(bool isActive)
    {
        if (isActive == CameraActive)
            return;
        CameraActive = isActive;
        if (isActive)
            OnCameraEnabled();
        else
            OnCameraDisabled();
    }

    public void StartAnew() => OnCameraEnabled();

    public abstract Pose Find(Vector2 look, float delta);

    protected virtual void OnCameraEnabled() { }
    protected virtual void OnCameraDisabled() { }

    protected static Pose LookAt(Vector3 place, Vector3 target, Vector2 look) =>
        new(place, Rotation.LookRotation(target - place) * Rotation.FromEuler(-look.Y, look.X, 0));
}
