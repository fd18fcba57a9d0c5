using Brelun.Content.Cloud;

namespace Brelun.Menus;

/// <summary>Lets a found thing fly out of its code to a place before the user.</summary>
public sealed class ImportWindowQRCodeController : I_ImportWindowController
{
    private const float k_distance = 0.7f, k_secondsWithoutCode = 10;

    /// <summary>Degrees to the right of the view's middle, where neither the menu nor the code stands.</summary>
    private const float k_aside = 25;

    /// <summary>Above and below each other, for more of them.</summary>
    private static readonly float[] s_rows = [0, 0.16f, -0.16f];

    private QRCodeImportWindow m_importWindow = null!;
    private RemoteAssetDetails m_remoteAsset = null!;
    private Vector3 m_currentTargetPosition;
    private float m_trackingLossTime;
    private bool m_isBeingTracked;

    private float Time => (float)m_importWindow.World.Clock.Time;

    public void InitializeWith(QRCodeImportWindow window, RemoteAssetDetails details) => (m_importWindow, m_remoteAsset) = (window, details);

    public void OnBeforeDisplay()
    {
        QRCodePublishingManager.Instance.ImportWindowShowing(m_remoteAsset.codeTrackingId, this);
        TrackingRegained();
        PickTarget();
    }

    public void OnPreviewLoaded() { }

    public void OnUpdate()
    {
        if (m_importWindow.GetCurrentState() != AssetBody.ImportState.INITIAL)
            return;
        if (m_isBeingTracked)
            PickTarget();
        else if (Time - m_trackingLossTime > k_secondsWithoutCode)
            m_importWindow.DismissWindow();
    }

    public void OnBeforeDestroy() => QRCodePublishingManager.Instance.OrNull()?.ImportWindowDismissed(m_remoteAsset.codeTrackingId);

    internal bool IsNear(Vector3 place, float distance) => Vector3.Distance(place, m_currentTargetPosition) < distance;
    internal void TrackingLost() => (m_isBeingTracked, m_trackingLossTime) = (false, Time);
    internal void TrackingRegained() => m_isBeingTracked = true;

    /// <summary>Another one once the user looks elsewhere.</summary>
    private void PickTarget()
    {
        if (m_currentTargetPosition != Vector3.Zero && GameUtils.IsInCameraView(m_currentTargetPosition, GameCamera.main, 0))
            return;
        const float apart = 0.15f;
        Vector3[] places = Array.ConvertAll(s_rows, row => GameUtils.GetPointAroundCamFwdInArc(k_distance, k_aside, 0, 0) + GameCamera.main.Transform.Up * row);
        m_currentTargetPosition = places.FirstOrDefault(place => !QRCodePublishingManager.Instance.HasWindowNear(place, apart, except: this), places[0]);
        m_importWindow.UpdateTargetTransform(m_currentTargetPosition, Rotation.LookRotation(GameCamera.main.Transform.Forward));
    }
}
