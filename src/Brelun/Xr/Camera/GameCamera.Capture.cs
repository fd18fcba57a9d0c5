namespace Brelun.Xr;

/// <summary>Video capture, for cameras that have it.</summary>
public partial class GameCamera
{
    private readonly List<I_VideoCaptureObserver> m_videoCaptureObservers = [];

    public virtual bool SupportsVideoCapture() => false;
    public virtual void ToggleVideoCapture() { }
    public virtual bool VideoCameraIsReadyToToggle() => false;

    public void RegisterVideoCaptureObserver(I_VideoCaptureObserver observer)
    {
        if (m_videoCaptureObservers.Contains(observer))
            Log.Error("I already had registered that video capture observer!");
        else
            m_videoCaptureObservers.Add(observer);
    }

    public void UnRegisterVideoCaptureObserver(I_VideoCaptureObserver observer)
    {
        if (!m_videoCaptureObservers.Remove(observer))
            Log.Error("I didn't have that video capture observer!");
    }

    /// <summary>Observers must not register or leave from inside the call.</summary>
    private protected void TellObservers(Action<I_VideoCaptureObserver> tell)
    {
        foreach (I_VideoCaptureObserver observer in m_videoCaptureObservers)
        {
            try
            {
                tell(observer);
            }
            catch (Exception e)
            {
                Log.Error("exception on I_VideoCaptureObserver", e);
            }
        }
    }
}

public interface I_VideoCaptureObserver
{
    void OnVideoCaptureStarted();
    void OnVideoCaptureStopped();
    void OnVideoCaptureError();
}
