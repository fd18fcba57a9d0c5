namespace Brelun.Xr;

/// <summary>Where the parts of one tracked hand are. Each answer is false, with zero and identity, while it isn't known.</summary>
public interface I_HandSkeletonTracker
{
    bool GetPalmRotation(out Quaternion palmRotation);
    bool GetPalmCenter(out Vector3 palmCenter);

    /// <summary>Where a pinch is: between the tips of thumb and index.</summary>
    bool GetPinchCenter(out Vector3 pinchCenter);

    /// <summary>The web between thumb and index, where its pointer begins.</summary>
    bool GetThroatCenter(out Vector3 throatCenter);

    bool GetIndexFingerTip(out Vector3 position);
    bool GetWrist(out Pose wrist);
}
