/*
 * Simulates a code reader with timers. A start reports the tracking state after 0.01 seconds and a
 * made-up code after 1 second, which counts as lost 10 seconds later. Starting and stopping both
 * cancel the timers that still wait, then set their own. The place of a code isn't stored but
 * worked out from the eyes at each question.
 */
namespace Brelun.Xr;

/// <summary>Makes up a code each time it starts, and keeps it before the eyes.</summary>
public sealed class QRCodeTrackingDummy : Component, I_QRCodeTrackingImplementation
{
    private const float k_distance = 0.38f, k_timeToReport = 0.01f, k_timeToCode = 1, k_lifeOfCode = 10;

    /// <summary>The first things on the shelf of every service.</summary>
    private static readonly string[] s_codes =
        [.. Enumerable.Range(0, 3).Select(static number => DecodedQRCode.TextOf(DecodedQRCode.QRCodeType.ASSET, $"shelf-{number}"))];

    private bool m_isTracking;
    private int m_trackId;

    public bool CanTrack() => true;
    public bool IsTracking() => m_isTracking;
    public bool IsDummyImplementation() => true;
    public void ResetTrackedCodes() { }
    public SceneObject GetSceneObject() => SceneObject;

    public void StartTracking()
    {
        m_isTracking = true;
        // Has to come before the new timers are set, as it would cancel them too. It keeps a code
        // of an earlier start from turning up in this one.
        CancelAll();
        After(k_timeToReport, SendDebugServiceStart);
        After(k_timeToCode, SendDebugTrackingStart);
    }

    public void StopTracking()
    {
        m_isTracking = false;
        CancelAll();
        After(k_timeToReport, SendDebugServiceEnd);
    }

    /// <summary>
    /// Answers alike for any id, also after the code was told as lost: 0.38 metres along the
    /// present line of sight.
    /// </summary>
    public bool GetTrackingState(int codeTrackingId, out Vector3 position, out Quaternion rotation)
    {
        Transform eye = GameCamera.main.Transform;
        (position, rotation) = (eye.Position + eye.Forward * k_distance, Rotation.LookRotation(eye.Forward));
        return true;
    }

    private static void SendDebugServiceStart() => QRCodeTrackingManager.Instance.QRCodeTrackingStateChanged(true, null);
    private static void SendDebugServiceEnd() => QRCodeTrackingManager.Instance.QRCodeTrackingStateChanged(false, null);

    private void SendDebugTrackingStart()
    {
        m_trackId = QRCodeTrackingManager.Instance.NextSimulatedCode();
        // The id picks the code in turn: 4 % 3 is 1, which gives "BRL:A:shelf-1".
        string code = s_codes[m_trackId % s_codes.Length];
        GetTrackingState(m_trackId, out Vector3 position, out Quaternion rotation);
        QRCodeTrackingManager.Instance.QRCodeAquired(m_trackId, code, position, rotation);
        After(k_lifeOfCode, SendDebugTrackingEnd);
    }

    private void SendDebugTrackingEnd() => QRCodeTrackingManager.Instance.QRCodeTrackingLost(m_trackId);
}
