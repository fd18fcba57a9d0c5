namespace Brelun.Xr;

/// <summary>Place for the joints of the standalone headset family, which reports none.</summary>
public sealed class OculusQuestSkeletonTracker : HandInputDataProvider, I_HandSkeletonTracker
{
    public override void UpdateData() { }

    public bool GetPalmRotation(out Quaternion palmRotation)
    {
        palmRotation = Quaternion.Identity;
        return false;
    }

    public bool GetPalmCenter(out Vector3 palmCenter) => Unknown(out palmCenter);
    public bool GetPinchCenter(out Vector3 pinchCenter) => Unknown(out pinchCenter);
    public bool GetThroatCenter(out Vector3 throatCenter) => Unknown(out throatCenter);
    public bool GetIndexFingerTip(out Vector3 position) => Unknown(out position);

    public bool GetWrist(out Pose wrist)
    {
        wrist = Pose.Identity;
        return false;
    }

    private static bool Unknown(out Vector3 position)
    {
        position = Vector3.Zero;
        return false;
    }
}
