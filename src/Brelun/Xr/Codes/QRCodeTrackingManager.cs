/*
 * Runs the search for QR codes on behalf of listeners, using a tracker that can be swapped. Adding
 * or removing a listener schedules EvaluateTrackingStateMode, which starts the tracker while
 * somebody listens, stops it when nobody does, and turns to AskForPermission when the camera is
 * not allowed. Finds, losses and state changes come in through the public QRCode methods, which
 * hand them to the listeners. OnCreated has to load a tracker before other calls arrive, since the
 * forwarding members use m_implementation directly.
 */
namespace Brelun.Xr;

/// <summary>Looks for codes as long as somebody wants them, and says what they mean.</summary>
public sealed class QRCodeTrackingManager : Singleton<QRCodeTrackingManager>
{
    private const float k_delayOfEvaluation = 1;
    private const string k_cameraPermissionRequested = "Camera permission requested", k_noPermissionError = "Error: No camera permission";

    [Authored] public Template m_dummyImplementation = new("Simulated codes", scope => scope.Add<QRCodeTrackingDummy>());
    [Authored] public AudioClip m_qrCodeAquiredClip = UiSounds.s_rise;

    private readonly Observers<I_QRCodeTrackingListener> m_listeners = new();
    private I_QRCodeTrackingImplementation m_implementation = null!;
    private AudioSource m_mySound = null!;
    private bool m_didRequestCameraPermission;
    /// <summary>
    /// Kept here and not in the tracker, because LoadImplementation destroys the tracker's object
    /// at a swap. The first number given out is 0.
    /// </summary>
    private int m_simulatedCodes;

    protected override void OnCreated()
    {
        LoadImplementation(DeviceManager.Instance.GetQRCodeTrackingImplementationPrefab());
        m_mySound = DeviceManager.Instance.BuildAudioSourceFor(Transform, m_qrCodeAquiredClip, loop: false, dopplerLevel: 2);
    }

    public bool HasListener(I_QRCodeTrackingListener listener) => m_listeners.Contains(listener);
    public bool IsInOperation() => m_listeners.Count > 0;
    [Agreed]
    public bool CanTrack() => m_implementation.CanTrack();
    [Agreed]
    public bool IsTracking() => m_implementation.IsTracking();
    public bool IsDummyImplementation() => m_implementation.IsDummyImplementation();
    [Agreed]
    public void ResetTrackedCodes() => m_implementation.ResetTrackedCodes();
    public bool GetTrackingState(int codeTrackingId, out Vector3 position, out Quaternion rotation) =>
        m_implementation.GetTrackingState(codeTrackingId, out position, out rotation);
    public DecodedQRCode PerformDecodeQRCode(int codeTrackingId, string? content) => DecodedQRCode.Read(codeTrackingId, content);

    /// <summary>What takes codes that people bring themselves; null with a device that finds them.</summary>
    internal QRCodeTrackingDesktop? Desktop => m_implementation as QRCodeTrackingDesktop;

    public void AddTrackingListener(I_QRCodeTrackingListener listener)
    {
        if (!m_listeners.Add(listener))
            Log.Error($"attempt to add qr tracking listener twice {listener}");
        EvaluateSoon();
    }

    public void RemoveTrackingListener(I_QRCodeTrackingListener listener)
    {
        if (!m_listeners.Remove(listener))
            Log.Error($"attempt to remove qr tracking listener i don't have {listener}");
        EvaluateSoon();
    }

    /// <summary>Stops the search for codes. Where people bring them nothing looks for them: whoever types one goes on.</summary>
    public void ForceStopOperations()
    {
        // The tracker is not stopped here: listeners are only told. It stops once they have
        // removed themselves and the evaluation that follows finds none left.
        if (Desktop is null)
            m_listeners.Tell(static listener => listener.ForceStopQRCodetracking());
    }

    /// <summary>Puts codes that are made up in place of the device's, or takes them away again.</summary>
    public void SimulateQRCodes(bool doSimulate)
    {
        // A running tracker is stopped and reported as stopped before its object is destroyed. The
        // listeners stay registered, so the evaluation at the end can start the new tracker for
        // them.
        if (m_implementation.IsTracking())
        {
            m_implementation.StopTracking();
            QRCodeTrackingStateChanged(false, null);
        }
        LoadImplementation(doSimulate ? m_dummyImplementation : DeviceManager.Instance.GetQRCodeTrackingImplementationPrefab());
        EvaluateSoon();
    }

    public void SetShowCameraOverlay(bool doShow) => GameCamera.Instance.OrNull()?.SetShowQRcodeOverlay(doShow);

    public void QRCodeAquired(int codeTrackingId, string? content, Vector3 worldPosition, Quaternion worldRotation)
    {
        m_mySound.Transform.Position = worldPosition;
        // A sound still playing is moved to the new code but not started again, so codes found in
        // quick succession share one. It is heard for invalid codes too, as decoding comes later.
        if (!m_mySound.IsPlaying)
            m_mySound.Play();
        DecodedQRCode code = PerformDecodeQRCode(codeTrackingId, content);
        // An invalid code ends here with a text for the user; listeners receive only codes with
        // another status.
        if (code.status == DecodedQRCode.DecodedQRCodeStatus.INVALID)
            FloatingTextManager.Instance.Display("Invalid QRCode");
        else
            m_listeners.Tell(listener => listener.QRCodeAquired(codeTrackingId, code, worldPosition, worldRotation));
    }

    public void QRCodeTrackingLost(int codeTrackingId) => m_listeners.Tell(listener => listener.QRCodeTrackingLost(codeTrackingId));

    public void QRCodeTrackingStateChanged(bool isTracking, string? errorMessage)
    {
        // Starting in EvaluateTrackingStateMode does not touch the overlay; it is switched on
        // through this call, when tracking is reported.
        SetShowCameraOverlay(isTracking);
        m_listeners.Tell(listener => listener.TrackingStateChanged(isTracking, errorMessage));
    }

    /// <summary>Number of the next code that is made up, which counts on when trackers change.</summary>
    internal int NextSimulatedCode() => m_simulatedCodes++;

    private void LoadImplementation(Template? template)
    {
        // On the first load, from OnCreated, there is no tracker yet to destroy.
        if (m_implementation.IsAlive())
            m_implementation.GetSceneObject().Destroy();
        // Without a template from the device the simulated tracker steps in, so the field is
        // filled either way.
        m_implementation = World.Instantiate(template ?? m_dummyImplementation, SceneObject).Get<I_QRCodeTrackingImplementation>()!;
    }

    /// <summary>Decides a little later whether codes are looked for: many changes in a row lead to one decision.</summary>
    private void EvaluateSoon()
    {
        // Dropping the waiting call restarts the delay. If one listener leaves at 0 and another
        // joins at 0.5, the only decision falls at 1.5 and finds a listener, so the tracker runs
        // on without a stop.
        Cancel(EvaluateTrackingStateMode);
        After(k_delayOfEvaluation, EvaluateTrackingStateMode);
    }

    private void EvaluateTrackingStateMode()
    {
        // A tracker that cannot work ends the decision before the user is bothered about the
        // camera.
        if (!m_implementation.CanTrack())
            return;
        if (!PermissionsManager.Instance.HasPermission(DevicePermission.CAMERA))
            AskForPermission();
        else if (IsInOperation() && !m_implementation.IsTracking())
            m_implementation.StartTracking();
        else if (!IsInOperation() && m_implementation.IsTracking())
        {
            // Nobody is listening in this branch, so no state change is sent and only the overlay
            // has to be cleared.
            m_implementation.StopTracking();
            SetShowCameraOverlay(false);
        }
    }

    private void AskForPermission()
    {
        // The first time, listeners hear that permission is being requested. If the user refuses,
        // PermissionsRequestComplete evaluates again, this method runs a second time, and they
        // hear the error instead.
        string message = m_didRequestCameraPermission ? k_noPermissionError : k_cameraPermissionRequested;
        m_listeners.Tell(listener => listener.TrackingStateChanged(false, message));
        if (m_didRequestCameraPermission)
            return;
        // Set before the request, so that an answer arriving at once already finds it true. It is
        // not reset, which limits this manager to one request and keeps a refusal from asking in a
        // loop.
        m_didRequestCameraPermission = true;
        PermissionsManager.Instance.RequestPermission(DevicePermission.CAMERA, PermissionsRequestComplete);
    }

    /// <summary>Takes the user's answer about the camera. Without permission, the listeners hear why nothing is found.</summary>
    private void PermissionsRequestComplete(bool permissionGranted) => EvaluateTrackingStateMode();
}
