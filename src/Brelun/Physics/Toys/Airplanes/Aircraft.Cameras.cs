/*
 * Lets the pilot step through the cameras below the airplane. OnCreated calls FindCameras once;
 * connecting and disconnecting both go back to camera 0, and a press of the button goes one
 * further. All of them switch through ChooseCamera, which does nothing without cameras.
 */
namespace Brelun.Physics;

/// <summary>The views that its pilot can choose from.</summary>
public sealed partial class Aircraft : I_HasToyViews
{
    private readonly InputController m_changeCamera = new() { Source = InputController.InputSource.InputManager, ButtonName = "CONTROLLER_RIGHT_STICK_CLICK" };

    private AircraftCamera[] m_cameras = [];

    public int CurrentCameraIndex { get; private set; }

    public I_ToyView? View => m_cameras.Length > 0 ? m_cameras[CurrentCameraIndex] : null;

    private void FindCameras() => m_cameras = [.. SceneObject.GetAllBelow<AircraftCamera>()];

    [Notice]
    private void InputConnectedEvent()
    {
        WakeParts();
        ChooseCamera(0);
    }

    [Notice]
    private void InputDisconnectedEvent() => ChooseCamera(0);

    protected override void OnFrame()
    {
        if (GameManager.Instance.m_localConnectedToy == SceneObject && m_changeCamera.GetButtonPressed())
            ChooseCamera(CurrentCameraIndex + 1);
    }

    private void ChooseCamera(int index)
    {
        if (m_cameras.Length == 0)
            return;
        // Off comes before on: with a single camera both are the same one, which must end up on.
        m_cameras[CurrentCameraIndex].SetCameraActive(false);
        // Wraps around: of three cameras, index 3 is 0 again.
        CurrentCameraIndex = index % m_cameras.Length;
        m_cameras[CurrentCameraIndex].SetCameraActive(GameManager.Instance.m_localConnectedToy == SceneObject);
    }
}
