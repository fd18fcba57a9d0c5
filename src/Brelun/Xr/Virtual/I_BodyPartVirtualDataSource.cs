namespace Brelun.Xr;

/// <summary>Stands in for a device behind a <see cref="BodyPartVirtual"/>.</summary>
public interface I_BodyPartVirtualDataSource
{
    Vector3 GetVirtualBodyPartPosition();
    Quaternion GetVirtualBodyPartRotation();
    bool GetDeviceActionStart(BPAction anAction);
    bool GetDeviceActionActive(BPAction anAction);
    bool GetDeviceActionEnd(BPAction anAction);
    void PerformInterfaceClickFeedback();
}
