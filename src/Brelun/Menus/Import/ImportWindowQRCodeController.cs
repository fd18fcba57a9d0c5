namespace Brelun.Menus;

/// <summary>Lets a found thing fly out of its code to a place before the user.</summary>
public sealed class ImportWindowQRCodeController : I_ImportWindowController
{
    private const float k_distance = 0.7f, k_secondsWithoutCode = 10;

    /// <summary>Degrees to the right of the view's middle, where neither the menu nor the codes stand.</summary>
    private static readonly float[] s_aside = [26.2f, 33.4f];

    private QRCodeImportWindow m_importWindow = null!;
    private RemoteAssetDetails m_remoteAsset = null!;
    private Vector3 m_currentTargetPosition;
    private float m_trackingLossTime;
    private bool m_isBeingTracked;

    /// <summary>Whether the code is still seen. On the desk it can go while nobody looks for codes.</summary>
    private bool IsCodeThere => QRCodeTrackingManager.Instance.GetTrackingState(m_remoteAsset.codeTrackingId, out _, out _);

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
        {
            TakeCodeDown();
            return;
        }
        if (m_isBeingTracked && !IsCodeThere)
            TrackingLost();
        if (m_isBeingTracked)
            PickTarget();
        else if (Time - m_trackingLossTime > k_secondsWithoutCode)
            m_importWindow.DismissWindow();
    }

    public void OnBeforeDestroy()
    {
        QRCodePublishingManager.Instance.OrNull()?.ImportWindowDismissed(m_remoteAsset.codeTrackingId);
        TakeCodeDown();
    }

    internal void TrackingLost() => (m_isBeingTracked, m_trackingLossTime) = (false, Time);
    internal void TrackingRegained() => m_isBeingTracked = true;

    /// <summary>Removes the code from the room: it was used, and would only hang about.</summary>
    private void TakeCodeDown() => QRCodeTrackingManager.Instance.OrNull()?.Desktop?.TakeDown(m_remoteAsset.codeTrackingId);

    /// <summary>Chooses another place for the window once the user looks elsewhere.</summary>
    private void PickTarget()
    {
        if (m_currentTargetPosition != Vector3.Zero && GameUtils.IsInCameraView(m_currentTargetPosition, GameCamera.main, 0))
            return;
        Vector3[] columns = Array.ConvertAll(s_aside, angle => GameCamera.main.Transform.ToLocalPoint(GameUtils.GetPointAroundCamFwdInArc(k_distance, angle, 0, 0)));
        var place = new Pose(PlaceInView.Find(columns, QRCodePublishingManager.Instance.OthersThan(this).Select(static other => other.m_currentTargetPosition)),
            Rotation.LookRotation(GameCamera.main.Transform.Forward));
        // Those that were opened have gone elsewhere, and are larger.
        Rect room = UIWindowBody.RoomOf(m_importWindow.SceneObject).GrownBy(QRCodeImportWindow.k_positionReachedDelta);
        m_currentTargetPosition = WindowsInView.FindPlaceFor(m_importWindow.SceneObject, place.Position, room, own: [],
            Beacon.FindColliders(m_importWindow.World), out _);
        m_importWindow.UpdateTargetTransform(m_currentTargetPosition, place.Rotation);
    }
}
