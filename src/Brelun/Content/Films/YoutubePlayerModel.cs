/*
 * Turns the id of a film into a picture and sound. InitializeWith asks the video service for the
 * film's data, OpenStream picks a stream from the answer and opens it in the player, and the
 * player's Ready event runs ShowScreen, which fits the screen to the picture and shows it.
 * Failures of the request and of the player both end in m_onVideoFailed. The quality counts when
 * the answer is read, so a later SetVideoQuality leaves the open stream alone. Pictures go to the
 * material in m_shown, which SetVideoMode exchanges.
 */
using Brelun.Content.Cloud;
using Platform.Video;
using Platform.Web;

namespace Brelun.Content;

/// <summary>The screen of a film: finds its stream, shows the pictures and lets it be heard.</summary>
public sealed class YoutubePlayerModel : BrelunModel
{
    private const int k_trianglesOfScreen = 2;
    private const int k_longestAnswer = 1 << 20;

    /// <summary>Lines of the picture, by quality.</summary>
    private static readonly int[] s_lines = [360, 720, 1080, 1440, 2160];

    /// <summary>1 by 1, flat, its upper edge where z is more.</summary>
    private static readonly Lazy<Mesh> s_screen = new(() =>
    {
        var builder = new MeshBuilder();
        builder.AddFace(new Vector3(-0.5f, 0, -0.5f), new Vector3(-0.5f, 0, 0.5f), new Vector3(0.5f, 0, 0.5f), new Vector3(0.5f, 0, -0.5f));
        Mesh mesh = builder.ToMesh("Screen");
        mesh.TexturePoints = [.. mesh.TexturePoints.Select(point => point with { Y = 1 - point.Y })];
        return mesh;
    });

    [Authored] private VideoPlayer m_youtubePlayer = null!;

    /// <summary>A flat mesh that was turned upright.</summary>
    [Authored] private MeshRenderer m_videoRenderSurface = null!;

    [Authored] private Material m_standardMaterial = null!, m_3dSBSMaterial = null!, m_3DOEMaterial = null!;

    private readonly ListenerList<(int Code, string Message)> m_onVideoFailed = new();
    private readonly ListenerList m_onVideoInfoReady = new();
    private AudioSource m_audioSource = null!;
    private Material m_shown = null!;
    private int m_wantedLines = s_lines[0];
    private bool m_wasPlayingBeforeScan;

    /// <summary>
    /// The numbers are places in s_lines, so both must keep the same order and length: p2k is 3 and
    /// gives 1440.
    /// </summary>
    public enum YoutubeQuality { p360, p720, p1080, p2k, p4k }

    /// <summary>Films of two pictures, one for each eye; here everybody sees that of the left one.</summary>
    public enum VideoMode { STANDARD, SBS_3D, OE_3D }

    internal static readonly Template Template = new("Film model", scope =>
    {
        SceneObject surface = scope.Child("Screen"), back = scope.World.CreateObject("Back", surface);
        surface.Transform.LocalRotation = Rotation.FromEuler(-90, 0, 0);
        // The mesh lies flat, so z is its height once turned. 16:9, or 0.569 by 0.32, holds until
        // ShowScreen knows the picture.
        surface.Transform.LocalScale = new Vector3(YoutubeNetworkObject.k_height * 16 / 9, 1, YoutubeNetworkObject.k_height);
        VideoPlayer player = scope.Add<VideoPlayer>();
        var plain = new Material(Shading.Unlit, Colour.White);
        Material left = plain.Clone(), upper = plain.Clone();
        // Half the tiling across shows one of two pictures side by side, and half of it down one
        // of two stacked.
        left.Tiling = new Vector2(0.5f, 1);
        upper.Tiling = new Vector2(1, 0.5f);
        // As a child of the surface the back widens with it. The surface's y scale is 1, so the
        // box, 0.01 thick around -0.006, reaches from -0.011 to -0.001 and leaves a gap to the
        // picture.
        back.Transform.LocalPosition = new Vector3(0, -0.006f, 0);
        back.Transform.LocalScale = new Vector3(1, 0.01f, 1);
        back.Add<MeshRenderer>(renderer => (renderer.Mesh, renderer.Material, renderer.IsBacking) = (Primitives.Box, new Material(Shading.Lit, UI.UiStyle.s_body), true));
        scope.Add<YoutubePlayerModel>(model =>
        {
            model.m_youtubePlayer = player;
            model.m_videoRenderSurface = surface.Add<MeshRenderer>(renderer => (renderer.Mesh, renderer.Material) = (s_screen.Value, plain));
            (model.m_standardMaterial, model.m_3dSBSMaterial, model.m_3DOEMaterial) = (plain, left, upper);
        });
    });

    public void AddOnVideoFailedListener(Action<(int Code, string Message)> listener) => m_onVideoFailed.Add(listener);
    public void AddOnVideoReadyListener(Action listener) => m_youtubePlayer.Ready.Add(listener);

    [Agreed]
    public void AddOnVideoStartedListener(Action listener) => m_youtubePlayer.Started.Add(listener);

    public void AddOnVideoFinishedListener(Action listener) => m_youtubePlayer.Finished.Add(listener);

    /// <summary>Adds a listener that hears when the film's title is known.</summary>
    public void AddOnVideoInfoReadyListener(Action listener) => m_onVideoInfoReady.Add(listener);

    public void InitializeWith(string videoId)
    {
        // Escaping keeps signs in the id from ending the value: a&b becomes a%26b.
        string link = $"{ServiceAddresses.Current.VideoPages}/watch?v={Uri.EscapeDataString(videoId)}";
        m_youtubePlayer.Play();
        World.Web.Send(this, new WebRequest(link) { LargestAnswer = k_longestAnswer }, answer => OpenStream(answer));
    }

    /// <summary>Sets the quality of films that are opened from now on.</summary>
    public void SetVideoQuality(YoutubeQuality quality)
    {
        YoutubeQuality best = DeviceManager.Instance.GetDeviceConfiguration().maximumVideoQuality;
        // The device's limit caps the wish: p4k with a limit of p1080 gives index 2, 1080 lines.
        // Numbers outside the table, such as 7 or -1, fall back to 360.
        int index = Math.Min((int)quality, (int)best);
        m_wantedLines = s_lines[index > 0 && index < s_lines.Length ? index : 0];
    }

    public void SetVideoMode(VideoMode mode)
    {
        m_shown = mode switch
        {
            VideoMode.SBS_3D => m_3dSBSMaterial,
            VideoMode.OE_3D => m_3DOEMaterial,
            _ => m_standardMaterial,
        };
        // ShowScreen gives the texture only to the material then shown, so one that is chosen
        // later must get it here.
        m_shown.Texture = m_youtubePlayer.Texture;
        m_videoRenderSurface.Material = m_shown;
    }

    public void SetPlaybackTo(bool isPlaying)
    {
        if (isPlaying == m_youtubePlayer.IsPlaying)
            return;
        if (isPlaying)
            m_youtubePlayer.Play();
        else
            m_youtubePlayer.Pause();
    }

    public bool IsPlaying() => m_youtubePlayer.IsPlaying;

    /// <summary>Seconds of the whole film; 0 while it is unknown.</summary>
    public float GetDuration() => (float)m_youtubePlayer.Length;

    public float GetCurrentTime() => (float)m_youtubePlayer.Time;

    /// <summary>How much of the film was shown, from 0 to 1.</summary>
    public float GetCurrentPlaybackPercentage() => GetDuration() > 0 ? MathF.Min(GetCurrentTime() / GetDuration(), 1) : 0;

    /// <param name="fraction">From 0 to 1. Who is there already stays.</param>
    public void SkipTo(float fraction)
    {
        // In a film of ten minutes, places less than about 0.6 seconds away count as reached,
        // which spares those who play in step a jump.
        if (!GameUtils.ApproximatelyEqualEpsilon(fraction, GetCurrentPlaybackPercentage(), 0.001f))
            m_youtubePlayer.Time = fraction * m_youtubePlayer.Length;
    }

    public void SetIsLooping(bool isLooping) => m_youtubePlayer.IsLooping = isLooping;
    public void SetVolume(float volume) => m_audioSource.Volume = volume;
    [Agreed]
    public float GetVolume() => m_audioSource.Volume;

    /// <param name="blend">0 is heard the same everywhere, 1 comes from the screen.</param>
    public void SetSpatialBlend(float blend) => m_audioSource.SpatialBlend = blend;

    /// <summary>The box around the screen as it stands, at scale 1.</summary>
    public Bounds GetVideoBoundsUnscaled()
    {
        Transform surface = m_videoRenderSurface.Transform;
        if (m_videoRenderSurface.Mesh is not { } mesh)
            return default;
        // The flat size (0.569, 0, 0.32) turns to about 0.569 by 0.32 upright, where the turn can
        // make a side negative; Abs puts that right.
        Vector3 center = surface.LocalRotation.Rotate(mesh.Bounds.Center * surface.LocalScale),
            size = surface.LocalRotation.Rotate(mesh.Bounds.Size * surface.LocalScale);
        return Bounds.FromSize(Vector3.Abs(center), Vector3.Abs(size));
    }

    public override long GetMemoryUse() => m_youtubePlayer.Texture?.Planes?.Length ?? 0;
    public override bool HasAnimation() => true;
    public override bool IsPlayingAnimation() => m_youtubePlayer.IsPlaying;
    public override void StopAnimation() => m_youtubePlayer.Pause();
    public override void PlayAnimation() => m_youtubePlayer.Play();

    /// <summary>The picture stands still, so that it can be read like any other.</summary>
    public override void PrepareForScan()
    {
        // Or-ed, as a second call before ScanComplete finds the player already paused and would
        // otherwise forget that it played.
        m_wasPlayingBeforeScan |= m_youtubePlayer.IsPlaying;
        m_youtubePlayer.Pause();
    }

    public override void ScanComplete()
    {
        if (m_wasPlayingBeforeScan)
            m_youtubePlayer.Play();
        m_wasPlayingBeforeScan = false;
    }

    public override void ReleaseResources() => m_youtubePlayer.Close();

    protected override void OnCreated()
    {
        m_audioSource = DeviceManager.Instance.BuildAudioSourceFor(Transform, null, loop: false, dopplerLevel: 0);
        m_youtubePlayer.Output = m_audioSource;
        m_youtubePlayer.Ready.Add(ShowScreen);
        m_youtubePlayer.Failed.Add(reason => m_onVideoFailed.Run((0, reason)));
        m_shown = m_standardMaterial;
        SetTriangleCount(k_trianglesOfScreen);
        // Hidden until ShowScreen has a picture and its proportions.
        m_videoRenderSurface.SceneObject.SetActive(false);
    }

    private void OpenStream(WebTransfer answer)
    {
        // Sorted from few lines to many, as the choice below counts on it.
        Json film = Json.Parse(answer.Text);
        (int Lines, string? Url)[] streams =
            [.. film["streams"].Items.Select(static stream => (stream["height"].Number, stream["url"].Text)).OrderBy(static stream => stream.Number)];
        // The last stream not above the wish is the best allowed: of 360, 720 and 1080 with 720
        // wanted it is 720. If all are above, the lowest is taken; without any, the address is
        // null and the film fails.
        string? url = streams.LastOrDefault(stream => stream.Lines <= m_wantedLines, streams.FirstOrDefault()).Url;
        if (!answer.HasSucceeded || url is null || !Uri.TryCreate(World.Web.WithHost(url), UriKind.Absolute, out Uri? address)
            || address.Scheme is not ("http" or "https"))
        {
            // Other codes, also that of an answer that succeeded but holds no usable address, get
            // the last message.
            m_onVideoFailed.Run((answer.Code, answer.Code == 0 ? "No internet?" : answer.Code == 404 ? "There is no such video" : "There is nothing to play"));
            return;
        }
        // The title is set before the listeners run, since they read it with GetTitle.
        SetTitle(film["title"].Text ?? "");
        m_onVideoInfoReady.Run();
        m_youtubePlayer.Open(address.AbsoluteUri);
    }

    private void ShowScreen()
    {
        Transform surface = m_videoRenderSurface.Transform;
        float height = surface.LocalScale.Z;
        // The height stays and the width follows the picture: 4 to 3 gives 0.427 by 0.32.
        // Multiplying by the height first keeps the reckoning in floats, where Width / Height
        // alone could lose its fraction.
        surface.LocalScale = new Vector3(height * m_youtubePlayer.Width / m_youtubePlayer.Height, 1, height);
        m_shown.Texture = m_youtubePlayer.Texture;
        m_videoRenderSurface.SceneObject.SetActive(true);
    }
}
