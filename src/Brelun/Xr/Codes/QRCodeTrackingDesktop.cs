/*
 * Turns entered text and picture files into codes and reports them to QRCodeTrackingManager. A
 * picture is loaded and read in the background, and the text found in it then takes the same path
 * as typed text. Each entry gets an id of its own, and m_posters maps the ids of codes that hang
 * in the room to their posters. Questions for a place, resets and removal go by that map.
 */
namespace Brelun.Xr;

/// <summary>
/// A desk has no camera that looks around: people type or paste a code, or drop a picture of one on the window. Each hangs
/// in the room as a poster until it was used, or somebody takes it down.
/// </summary>
public sealed class QRCodeTrackingDesktop : Component, I_QRCodeTrackingImplementation
{
    private const float k_timeToReport = 0.01f;

    private static readonly Vector3 s_placeOfPanel = new(0.5f, 0.02f, 0.9f);

    /// <summary>Where posters hang: before the eyes, to the right of the menu.</summary>
    private static readonly Vector3[] s_columns = [new(0.1f, 0.02f, 0.7f), new(0.222f, 0.02f, 0.7f)];

    private readonly Dictionary<int, CodePoster> m_posters = [];
    private DebugImageCamera? m_debugPanel;
    private bool m_isTracking;
    /// <summary>
    /// Counts up before use, so the first id is 1. A reset leaves it alone, so that a new code
    /// can't be mistaken for one taken down.
    /// </summary>
    private int m_lastId;

    internal ScanOptions Options { get; set; } = new();

    public bool CanTrack() => true;
    public bool IsTracking() => m_isTracking;
    public bool IsDummyImplementation() => false;
    public SceneObject GetSceneObject() => SceneObject;

    public void StartTracking()
    {
        if (GameSettings.Instance.GetEnableDebugImageCamera())
        {
            m_debugPanel = UIManager.Instance.MakeElement(DebugImageCamera.Template).Get<DebugImageCamera>()!;
            m_debugPanel.Transform.SetPose(GameCamera.main.Transform.ToWorldPoint(s_placeOfPanel), Rotation.LookRotation(GameCamera.main.Transform.Forward));
            m_debugPanel.InitializeWith(this);
        }
        SetIsTracking(true);
    }

    public void StopTracking()
    {
        m_debugPanel.OrNull()?.SceneObject.Destroy();
        SetIsTracking(false);
    }

    public bool GetTrackingState(int codeTrackingId, out Vector3 position, out Quaternion rotation)
    {
        // Without a poster the answer is false, with the place where the next one would hang.
        CodePoster? poster = m_posters.GetValueOrDefault(codeTrackingId);
        (position, rotation) = poster is null ? PlaceOfNew() : (poster.Transform.Position, poster.Transform.Rotation);
        return poster is not null;
    }

    public void ResetTrackedCodes()
    {
        // TakeDown removes entries from the map, so the loop walks a copy of the keys.
        foreach (int id in m_posters.Keys.ToArray())
            TakeDown(id);
    }

    [Notice] private void OnLocalPlayerDespawned() => ResetTrackedCodes();

    internal static bool IsCodeOrLink(string word) =>
        DecodedQRCode.Read(0, word).status == DecodedQRCode.DecodedQRCodeStatus.OK || AssetLinks.IsLink(word);

    /// <summary>Takes the text of a code, or the link to a published thing.</summary>
    internal void Enter(string text)
    {
        text = text.Trim();
        // A link is rewritten as the code of its asset: with the id "abc" it becomes "BRL:A:abc".
        if (AssetLinks.TryTake(text, out string? assetId))
            text = DecodedQRCode.TextOf(DecodedQRCode.QRCodeType.ASSET, assetId);
        int id = ++m_lastId;
        (Vector3 position, Quaternion rotation) = PlaceOfNew();
        // Decides only about the poster. Logins, invitations and unreadable text get none, but the
        // manager hears of them below all the same.
        DecodedQRCode code = DecodedQRCode.Read(id, text);
        // A login is not for everybody's eyes.
        if (code is { status: DecodedQRCode.DecodedQRCodeStatus.OK, qrCodeType: not DecodedQRCode.QRCodeType.LOGIN_TOKEN } && Invitation.Read(code) is null)
        {
            CodePoster poster = UIManager.Instance.MakeElement(CodePoster.Template).Get<CodePoster>()!;
            poster.Transform.SetPose(position, rotation);
            poster.Show(text, () => TakeDown(id));
            // Stored before the manager is told, so that whoever asks for the code's place during
            // that call finds the poster.
            m_posters[id] = poster;
        }
        QRCodeTrackingManager.Instance.QRCodeAquired(id, text, position, rotation);
    }

    /// <summary>Looks for a code in a picture file.</summary>
    internal void Enter(byte[] picture)
    {
        // Taken before the background work starts, so options changed meanwhile don't touch this
        // picture.
        ScanOptions options = Options;
        World.Background.Run(this, () => PictureFile.Load(picture) is { } loaded ? (loaded, ScanCode.Read(loaded, options)) : (null, null), found =>
        {
            (Texture? seen, string? code) = found;
            if (seen is not null)
                m_debugPanel.OrNull()?.ShowFrame(seen);
            // The tracking state is passed on as it is; the message is what's new. A file that
            // gives no picture leads to the same message as a picture without a code.
            QRCodeTrackingManager.Instance.QRCodeTrackingStateChanged(m_isTracking, code is null ? "There is no code in this picture" : null);
            if (code is not null)
                Enter(code);
        });
    }

    private void SetIsTracking(bool isTracking)
    {
        m_isTracking = isTracking;
        // Drops a report that still waits, so a stop right after a start gives one report, with
        // the state of that later moment.
        Cancel(Report);
        After(k_timeToReport, Report);
    }

    private void Report() => QRCodeTrackingManager.Instance.QRCodeTrackingStateChanged(m_isTracking, null);

    /// <summary>
    /// Goes by where posters are now, so one that was dragged away frees its place. With still
    /// eyes, the first hangs at height 0.02, the second at 0.18, the third at -0.14, and the fourth
    /// starts the second column.
    /// </summary>
    private (Vector3 Position, Quaternion Rotation) PlaceOfNew() =>
        (PlaceInView.Find(s_columns, m_posters.Values.Select(static poster => poster.Transform.Position)), Rotation.LookRotation(GameCamera.main.Transform.Forward));

    internal void TakeDown(int id)
    {
        // An id that is gone or had no poster ends here, so a loss is told once for each poster.
        if (!m_posters.Remove(id, out CodePoster? poster))
            return;
        poster.OrNull()?.SceneObject.Destroy();
        QRCodeTrackingManager.Instance.OrNull()?.QRCodeTrackingLost(id);
    }
}

/// <summary>A code that somebody brought, as a picture in the room.</summary>
public sealed class CodePoster : UIWindow3D
{
    private const float k_width = 0.112f;

    [Authored] public UICodePicture m_code = null!;

    private Action? m_takeDown;

    internal static readonly Template Template = Ui.Window<CodePoster>("Code", theme: 0, (poster, ui) =>
    {
        ui.Frame(k_width);
        ui.GrabBar();
        poster.m_code = ui.CodePicture(k_width - 2 * UiStyle.k_windowPadding);
        ui.Button("Take down", Icons.Close, () => poster.m_takeDown?.Invoke());
    });

    internal void Show(string text, Action takeDown)
    {
        m_code.Show(text);
        m_takeDown = takeDown;
    }
}
