/*
 * Shows one button that starts and stops filming, and a status text that takes its place while an
 * answer is awaited. A press either toggles the capture or first asks for the camera permission.
 * The camera then reports start, stop or error through the observer methods, and these bring the
 * button back with the caption that fits.
 */
namespace Brelun.Menus;

/// <summary>The button that films the view, and says in its place what it waits for.</summary>
public sealed class VideoCaptureWidget : Component, I_VideoCaptureObserver, I_UiLayout<VideoCaptureWidget>
{
    [Authored] private UIButton3D m_videoCaptureButton = null!;
    [Authored] private UIText3D m_statusMessage = null!;

    public static void Layout(VideoCaptureWidget widget, Ui ui)
    {
        ui.Stack(() =>
        {
            widget.m_videoCaptureButton = ui.Button("Record a video", Icons.Recording, widget.OnVideoCaptureTogglePressed);
            widget.m_statusMessage = ui.Detail("", lines: 2);
        }, growsHigh: false);
    }

    /// <summary>
    /// Registers for the camera's reports, without which the button would stay hidden after a
    /// press. OnDestroyed undoes it.
    /// </summary>
    protected override void OnCreated()
    {
        if (GameCamera.Instance.OrNull() is { } camera)
            camera.RegisterVideoCaptureObserver(this);
        else
            Log.Error("No camera!!");
    }

    /// <summary>Shows a film that the first window has begun already.</summary>
    protected override void OnStart()
    {
        if (GameCamera.Instance.OrNull() is { IsCapturing: true })
            OnVideoCaptureStarted();
    }

    protected override void OnDestroyed() => GameCamera.Instance.OrNull()?.UnRegisterVideoCaptureObserver(this);

    public void OnVideoCaptureTogglePressed()
    {
        if (PermissionsManager.Instance.HasPermission(DevicePermission.CAMERA))
        {
            // The text is set before the call, so that a report which comes during it is not
            // overwritten by "Processing...".
            SetStatusText("Processing...");
            GameCamera.Instance.ToggleVideoCapture();
            return;
        }
        SetStatusText("Requesting camera<br>permission..");
        PermissionsManager.Instance.RequestPermission(DevicePermission.CAMERA, OnCameraPermissionResult);
    }

    public void OnVideoCaptureStarted() => ShowButton("Stop recording", Icons.Close);
    public void OnVideoCaptureStopped() => SetToReadyState();

    public void OnVideoCaptureError()
    {
        // The reason floats at the widget's place, because SetToReadyState empties the status text
        // at once.
        FloatingTextManager.Instance.Display($"Capture error<br>{GameCamera.Instance.CaptureFailure}", Transform.Position);
        SetToReadyState();
    }

    private void SetToReadyState() => ShowButton("Record a video", Icons.Recording);

    /// <summary>
    /// A granted permission does not start the film: the button returns and must be pressed again.
    /// </summary>
    private void OnCameraPermissionResult(bool didGrant)
    {
        if (!didGrant)
            FloatingTextManager.Instance.Display("No camera permission", Transform.Position);
        SetToReadyState();
    }

    private void SetStatusText(string text)
    {
        // With the button hidden, a second press cannot toggle the capture back while the first is
        // still under way.
        m_videoCaptureButton.SetActive(false);
        m_statusMessage.SetText(text);
    }

    private void ShowButton(string caption, string icon)
    {
        m_statusMessage.SetText("");
        m_videoCaptureButton.SetActive(true);
        m_videoCaptureButton.SetLabel(icon, caption);
    }
}
