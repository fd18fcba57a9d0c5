namespace Brelun.Xr;

/// <summary>How a device finds codes. It tells <see cref="QRCodeTrackingManager"/> of each.</summary>
public interface I_QRCodeTrackingImplementation
{
    bool CanTrack();
    void StartTracking();
    void StopTracking();
    bool IsTracking();

    /// <summary>Where a code is; false when it isn't seen any more.</summary>
    bool GetTrackingState(int codeTrackingId, out Vector3 position, out Quaternion rotation);

    void ResetTrackedCodes();

    /// <summary>Whether its codes are made up.</summary>
    bool IsDummyImplementation();

    SceneObject GetSceneObject();
}

/// <summary>Whoever wants codes to be looked for hears of them. Listeners come and go outside of these calls only.</summary>
public interface I_QRCodeTrackingListener
{
    void QRCodeAquired(int codeTrackingId, DecodedQRCode content, Vector3 worldPosition, Quaternion worldRotation);
    void QRCodeTrackingLost(int codeTrackingId);

    /// <param name="errorMessage">For the user, if there is something to say.</param>
    void TrackingStateChanged(bool isTracking, string? errorMessage);

    /// <summary>Tells the listener to leave the list now.</summary>
    void ForceStopQRCodetracking();
}
