namespace Brelun.Xr;

/// <summary>Video capture, for cameras that have it.</summary>
public partial class GameCamera
{
    private readonly Observers<I_VideoCaptureObserver> m_videoCaptureObservers = new();

    public virtual bool IsCapturing => false;

    /// <summary>Why the last film failed.</summary>
    public virtual string CaptureFailure => "";

    public virtual bool SupportsVideoCapture() => false;
    public virtual void ToggleVideoCapture() { }
    [Agreed]
    public virtual bool VideoCameraIsReadyToToggle() => false;

    /// <summary>Ends a film that runs, for a user who leaves. True while it is being finished, which the view says then.</summary>
    internal virtual bool FinishesLastFilm() => false;

    public void RegisterVideoCaptureObserver(I_VideoCaptureObserver observer)
    {
        if (!m_videoCaptureObservers.Add(observer))
            Log.Error("I already had registered that video capture observer!");
    }

    public void UnRegisterVideoCaptureObserver(I_VideoCaptureObserver observer)
    {
        if (!m_videoCaptureObservers.Remove(observer))
            Log.Error("I didn't have that video capture observer!");
    }

    private protected void TellObservers(Action<I_VideoCaptureObserver> tell) =>
        m_videoCaptureObservers.Tell(tell, "exception on I_VideoCaptureObserver");
}

public interface I_VideoCaptureObserver
{
    void OnVideoCaptureStarted();
    void OnVideoCaptureStopped();
    void OnVideoCaptureError();
}
