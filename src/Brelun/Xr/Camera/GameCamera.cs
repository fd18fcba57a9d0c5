using Platform.Xr;

namespace Brelun.Xr;

/// <summary>The user's eyes.</summary>
public partial class GameCamera : Singleton<GameCamera>
{
    /// <summary>Corner of the view where the search for codes is shown. Keys stand in the other corners: those of what is held at the lower right.</summary>
    private static readonly Vector2 s_upperRight = Vector2.One;

    [Authored(optional: true)] private protected Template? m_qrCodeScanOverlayPrefab = Ui.Window<UIWindow3D>("Scanning", theme: 0, (_, ui) =>
    {
        ui.Frame(0.13f, hasText: true);
        ui.Note(Icons.QrCode, "A picture of a code can be<br>dropped anywhere here.");
    });

    private Camera m_camera = null!;
    private SceneObject? m_currentOverlay;
    private SceneObject? m_cameraStabilizer;

    /// <summary>The place that the user looks from: the head, or one behind the toy that is driven.</summary>
    public static Camera main => Instance.m_camera;

    /// <summary>The user looks from elsewhere than the head.</summary>
    public static bool IsAway => AutoFollowCamera.Instance.OrNull() is { IsAway: true };

    /// <summary>The view is on its way from the head to a toy, or back.</summary>
    public static bool IsOnWay => AutoFollowCamera.Instance.OrNull() is { IsOnWay: true };

    /// <summary>Where the user is, also while the view is elsewhere.</summary>
    public static Pose Head
    {
        get
        {
            if (IsAway)
                return World.Current.Xr.Rig.Head;
            Transform eye = main.Transform;
            return new Pose(eye.Position, eye.Rotation);
        }
    }

    protected override void OnCreated()
    {
        DeviceManager.Instance.Eye = m_camera = Get<Camera>()!;
        SeeThroughDisplayChanged();
    }

    /// <summary>Shows the real room behind a see-through display, and the sky behind an opaque one.</summary>
    [Notice]
    public void SeeThroughDisplayChanged() => m_camera.ShowsSky = !DeviceManager.Instance.IsSeeThroughDisplay();

    public void ClearOverlay()
    {
        m_currentOverlay.OrNull()?.Destroy();
        m_currentOverlay = null;
    }

    public void SetShowQRcodeOverlay(bool doShow)
    {
        ClearOverlay();
        if (!doShow || m_qrCodeScanOverlayPrefab is null)
            return;
        UIBeforeCamera overlay = UIBeforeCamera.Show(m_qrCodeScanOverlayPrefab, s_upperRight);
        m_currentOverlay = overlay.SceneObject;
        // In a narrow picture only the page says so.
        if (overlay.LiesOnWindow)
            ClearOverlay();
    }

    /// <summary>Switches on or off a view that never tilts sideways.</summary>
    public void SetUseCinematicCamera(bool doUse)
    {
        m_cameraStabilizer.OrNull()?.Destroy();
        m_cameraStabilizer = null;
        if (doUse)
        {
            m_cameraStabilizer = World.CreateObject("CinematicCameraProvider");
            m_cameraStabilizer.Transform.SetPose(Transform.Position, Transform.Rotation);
            m_cameraStabilizer.Add<CinematicGameCameraProvider>();
        }
        // A view that is elsewhere comes back to it.
        if (!IsAway && Get<TrackedPoseDriver>() is { } driver)
            driver.PoseProvider = Stabilizer;
    }

    internal CinematicGameCameraProvider? Stabilizer => m_cameraStabilizer.OrNull()?.Get<CinematicGameCameraProvider>();

    /// <summary>The cinematic view keeps its direction and only moves along with the head.</summary>
    public void FreezeCinematicCameraRotation(bool doFreeze)
    {
        if (Stabilizer is { } provider)
            provider.m_frozenRotation = doFreeze;
    }
}
