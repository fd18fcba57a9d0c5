/*
 * Keeps how far loading has come and tells the user through the loading frame. SetState shows
 * progress, while Fail shows a title and a text and records an error state; FailWith picks these
 * from a response code. The frame may be gone already, so it is checked before each use, and the
 * state is recorded even without it.
 */
namespace Brelun.Content;

public sealed partial class SketchfabNetworkObject
{
    private ObjectState m_currentState;

    [Authored] private LoadingFrame m_loadingWidget = null!;

    public enum ObjectState { NONE, DOWNLOADING, DECOMPRESSING, LOADING, SUCCESS, ERROR_NOT_AUTHENTICATED, ERROR_NO_INTERNET, ERROR }

    public ObjectState GetState() => m_currentState;

    /// <summary>Upright, facing the user, and as large as the model will be.</summary>
    private void ShowFrame()
    {
        if (!m_loadingWidget.IsAlive())
            return;
        float side = GameManager.Instance.GetDefault3DModelSize();
        Transform frame = m_loadingWidget.Transform;
        frame.LocalScale = new Vector3(side / LoadingFrame.k_side);
        // Without its vertical part the camera's direction leaves the frame upright, even when the
        // user looks up or down.
        frame.Rotation = Rotation.LookRotation(GameCamera.main.Transform.Forward.ProjectOnPlane(Vector3.UnitY));
        var interactible = Get<Interactible>()!;
        interactible.SetBeaconCustomBounds(Bounds.FromSize(Vector3.Zero, new Vector3(side, side, UiStyle.k_widgetHeight)));
        interactible.GetBeacon()!.Transform.LocalRotation = frame.LocalRotation;
    }

    private void SetState(ObjectState state)
    {
        m_currentState = state;
        // States without a text of their own, such as SUCCESS, empty the line.
        m_loadingWidget.OrNull()?.SetState(state switch
        {
            ObjectState.DOWNLOADING => "Downloading",
            ObjectState.DECOMPRESSING => "Processing",
            ObjectState.LOADING => "Loading",
            _ => "",
        });
    }

    /// <summary>For good: nobody tries again until the object is deleted.</summary>
    private void Fail(string title, string text, ObjectState state = ObjectState.ERROR)
    {
        m_currentState = state;
        m_loadingWidget.OrNull()?.Fail(title, text);
    }

    private void FailWithoutInternet() => Fail("Network Error", "No internet?", ObjectState.ERROR_NO_INTERNET);

    private void FailWith(long code)
    {
        // Code 0 counts as no connection and gets its own state. Others end in ERROR: 429 names
        // the limit, 404 reads "Code: 404".
        if (code == 0)
            FailWithoutInternet();
        else
            Fail("Sketchfab Error", code == 429 ? "Download limit reached" : $"Code: {code}");
    }
}
