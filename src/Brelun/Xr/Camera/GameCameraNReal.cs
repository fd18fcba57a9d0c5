using System.Globalization;
using Platform.Video;

namespace Brelun.Xr;

/// <summary>A camera that films what it sees, and puts the film into the user's album.</summary>
public sealed class GameCameraNReal : GameCamera
{
    /// <summary>Seconds after the start until films of last time are finished and told of: earlier nobody reads that.</summary>
    private const float k_timeToRead = 5;

    private static readonly Template s_farewell = Ui.Window<UIWindow3D>("Last film", theme: 0, (_, ui) =>
    {
        ui.Frame(0.2f, hasText: true);
        ui.Title("Finishing your film");
        ui.Detail("Then the window closes");
    });

    private SceneObject? m_farewell;
    private bool m_isCapturing;
    private bool m_isReadyForCaptureToggle = true;
    private string m_currentSavePath = "";
    private string m_failure = "";
    private Task m_keeping = Task.CompletedTask;

    private I_ViewRecorder? Recorder => World.ServiceOrNull<I_ViewRecorder>();

    private static bool HasPermission => PermissionsManager.Instance.HasPermission(DevicePermission.CAMERA);

    public override bool IsCapturing => m_isCapturing;
    public override string CaptureFailure => m_failure;
    public override bool SupportsVideoCapture() => Recorder is not null;
    public override bool VideoCameraIsReadyToToggle() => HasPermission && m_isReadyForCaptureToggle;

    public override void ToggleVideoCapture()
    {
        if (!HasPermission || Recorder is not { } recorder)
        {
            Log.Error("no camera permission!, check that before calling me");
            return;
        }
        if (!m_isReadyForCaptureToggle)
            return;
        if (m_isCapturing)
            Stop(recorder);
        else
            Start(recorder);
    }

    internal override bool FinishesLastFilm()
    {
        if (m_isCapturing && Recorder is { } recorder)
            Stop(recorder);
        if (m_keeping.IsCompleted)
            return false;
        m_farewell = m_farewell.OrNull() ?? UIBeforeCamera.Show(s_farewell).SceneObject;
        return true;
    }

    protected override void OnStart()
    {
        After(k_timeToRead, FinishThoseOfLastTime);
    }

    protected override void OnFrame()
    {
        if (!m_isCapturing || Recorder is not { Halt: { } reason } recorder)
            return;
        FloatingTextManager.Instance.Display($"{reason}:<br>the film ends here");
        Stop(recorder);
    }

    /// <summary>Finishes a film that runs: who leaves while filming has it all the same.</summary>
    protected override void OnDestroyed()
    {
        if (m_isCapturing && Recorder is { } recorder)
            Stop(recorder);
        m_keeping.Wait();
    }

    private void Start(I_ViewRecorder recorder)
    {
        m_currentSavePath = FindFreePath();
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(m_currentSavePath)!);
            recorder.Begin(m_currentSavePath);
        }
        catch (Exception e) when (e is FilmException or IOException or UnauthorizedAccessException)
        {
            Fail(e);
            return;
        }
        m_isCapturing = true;
        TellObservers(static observer => observer.OnVideoCaptureStarted());
    }

    private void Stop(I_ViewRecorder recorder)
    {
        (m_isCapturing, m_isReadyForCaptureToggle) = (false, false);
        recorder.End();
        var album = World.Service<FilmAlbum>();
        m_keeping = World.Background.Run(this, () => Keep(recorder, m_currentSavePath, album), Announce, Fail);
    }

    /// <summary>Ends a film and moves it into the album: its place there, or null when the album can't be written.</summary>
    [AnyThread]
    private static string? Keep(I_ViewRecorder recorder, string path, FilmAlbum album)
    {
        recorder.Finish(path);
        try
        {
            return album.Take(path);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    private void Announce(string? place)
    {
        m_isReadyForCaptureToggle = true;
        TellObservers(static observer => observer.OnVideoCaptureStopped());
        FloatingTextManager.Instance.Display(place is null
            ? $"No gallery permission<br>Saved to:<br>{m_currentSavePath}"
            : $"Saved to:<br>{Path.GetDirectoryName(place)}<br>{Path.GetFileName(place)}",
            Transform.Position + Transform.Forward * 0.5f);
    }

    private void Fail(Exception failure)
    {
        Log.Error($"The view can't be recorded: {failure.Message}");
        m_failure = failure.Message;
        (m_isCapturing, m_isReadyForCaptureToggle) = (false, true);
        TellObservers(static observer => observer.OnVideoCaptureError());
    }

    /// <summary>Finishes films that were left when the program was killed, or that had no room as a whole.</summary>
    private void FinishThoseOfLastTime()
    {
        if (Recorder is not { } recorder)
            return;
        if (m_isCapturing || !m_isReadyForCaptureToggle)
        {
            // The film of now isn't whole either until it is finished.
            After(k_timeToRead, FinishThoseOfLastTime);
            return;
        }
        var album = World.Service<FilmAlbum>();
        foreach (string path in recorder.FindUnfinished(World.Data.Root))
            m_keeping = World.Background.Run(this, () => Keep(recorder, path, album) ?? path,
                place => FloatingTextManager.Instance.Display($"A film of last time is in:<br>{place}"),
                failure => Log.Warning($"{path} still can't be finished: {failure.Message}"));
    }

    /// <summary>A free path for a film, named by the time of the game, with more digits where that name is taken.</summary>
    private string FindFreePath()
    {
        string folder = World.Data.Root, digits = World.Clock.Time.ToString("0.###", CultureInfo.InvariantCulture).Replace(".", "");
        for (int more = 0; ; more++)
        {
            string name = $"BrelunVideo_{digits}{(more > 0 ? more : "")}.mp4";
            if (!File.Exists(Path.Combine(folder, name)) && !File.Exists(Path.Combine(World.Service<FilmAlbum>().Folder, name)))
                return Path.Combine(folder, name);
        }
    }
}
