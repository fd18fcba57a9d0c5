namespace Brelun.Content;

/// <summary>
/// Shows a picture, an animated GIF or a short film on a quad of the same proportions. Copies of a loaded model share its
/// material and what is in it, so only the last of them may release it.
/// </summary>
public sealed partial class BrelunImageModel : BrelunModel
{
    /// <summary>
    /// Larger pictures are made smaller: nobody could tell. Long narrow ones, as of a whole page, may have as many points on
    /// a longer side.
    /// </summary>
    private const int k_longestSide = 4096, k_longestOfNarrow = 8192;

    private const int k_trianglesOfQuad = 2;

    private Material? m_myMaterial;
    private BrelunGIFPlayer? m_gifPlayer;
    private IMAGE_TYPE m_currentImageType;
    private long m_memoryUse;
    private bool m_autoSetAspectRatio = true;
    private Action? m_onLoadedCallback;
    private Action? m_onFailedCallback;

    /// <summary>What is being read at present; an earlier picture that comes late is no longer wanted.</summary>
    private Task? m_reading;

    /// <summary>Most memory for a GIF's decoded pictures, in MB; 0 or less for no limit.</summary>
    [Authored(optional: true)] public int m_maxMemoryAllowed = -1;

    public enum IMAGE_TYPE { ERROR, STANDARD, GIF, GIFV }

    /// <summary>The ending of a link in small letters, from behind the last dot of the path, else of the whole link. Null without a dot.</summary>
    public static string? GetFileExtension(string url)
    {
        string? ofPath = FindExtension(url.Split('?', '#')[0]);
        return FileFormatSupported(ofPath) ? ofPath : FindExtension(url);
    }

    private static string? FindExtension(string url)
    {
        int dot = url.LastIndexOf('.');
        return dot < 0 ? null : url[(dot + 1)..].Split('&')[0].ToLowerInvariant();
    }

    public static IMAGE_TYPE GetImageTypeFromFileExtension(string? extension) => extension?.ToLowerInvariant() switch
    {
        "jpg" or "jpeg" or "png" => IMAGE_TYPE.STANDARD,
        "gif" => IMAGE_TYPE.GIF,
        "gifv" => IMAGE_TYPE.GIFV,
        _ => IMAGE_TYPE.ERROR,
    };

    public static bool FileFormatSupported(string? extension) => GetImageTypeFromFileExtension(extension) != IMAGE_TYPE.ERROR;

    /// <summary>Whether copies can share it. Short films play by themselves, each for its own object.</summary>
    public static bool FileFormatSupportsCloning(string? extension) => GetImageTypeFromFileExtension(extension) != IMAGE_TYPE.GIFV;

    /// <summary>Begins to show a file. False when it is plainly no picture; then nothing is called.</summary>
    /// <param name="onLoaded">In a later frame, once it is seen.</param>
    /// <param name="onFailed">Instead, when the file turns out to be damaged.</param>
    public bool InitializeWith(byte[] bytes, string? fileExtension, Action? onLoaded, Action? onFailed = null)
    {
        RememberBox();
        if (fileExtension is null)
        {
            Log.Error("null file extension");
            return false;
        }
        IMAGE_TYPE type = GetImageTypeFromFileExtension(fileExtension);
        if (type == IMAGE_TYPE.ERROR)
        {
            Log.Error($"Invalid file extension {fileExtension}");
            return false;
        }
        string? film = type == IMAGE_TYPE.GIFV ? FindFilm(bytes) : null;
        if (type == IMAGE_TYPE.GIFV ? film is null : PictureFile.SizeOf(bytes) is null)
        {
            Log.Error("failed to load image");
            return false;
        }
        ClearTextures();
        if (type != IMAGE_TYPE.GIF)
            DropGifPlayer();
        if (type != IMAGE_TYPE.GIFV)
            DropFilm();
        (m_onLoadedCallback, m_onFailedCallback, m_currentImageType) = (onLoaded, onFailed, type);
        SetTriangleCount(k_trianglesOfQuad);
        m_myMaterial ??= TakeOwnMaterial();
        if (film is not null)
            PlayFilm(film);
        else if (type == IMAGE_TYPE.GIF)
            PlayGif(bytes);
        else
            m_reading = World.Background.Run(this, () => ReadPicture(bytes), ShowPicture, failure =>
            {
                Log.Error("A picture can't be read", failure);
                ShowPicture(default);
            });
        return true;
    }

    /// <summary>Size of the picture in points.</summary>
    public (int Width, int Height) GetTextureSize()
    {
        if (m_myMaterial?.Texture is { } texture)
            return (texture.Width, texture.Height);
        Log.Error("No texture loaded!");
        return (0, 0);
    }

    /// <summary>Leaves the quad as it is, for those who lay it out themselves.</summary>
    public void DisableSetAspectRatio() => m_autoSetAspectRatio = false;

    /// <summary>Hides the quad and frees the present picture.</summary>
    public void ClearTextures()
    {
        ShowQuad(false);
        if (m_reading is { } reading)
            World.Background.Forget(this, reading);
        m_reading = null;
        (m_onLoadedCallback, m_onFailedCallback) = (null, null);
        m_gifPlayer.OrNull()?.ReleaseResources();
        m_videoPlayerComp.OrNull()?.Close();
        if (m_myMaterial is not { Texture: { } texture } material)
            return;
        material.Texture = null;
        // That of a film belongs to its player.
        if (!m_videoPlayerComp.IsAlive())
            texture.Destroy();
    }

    /// <summary>The model that loaded the picture is leaving: what moves it moves in here.</summary>
    public void SetAsNewMasterImage(BrelunImageModel? oldMaster)
    {
        if (oldMaster?.m_gifPlayer is { } old && m_gifPlayer.OrNull() is { } player)
            player.SetAsNewMasterPlayer(old);
    }

    public override long GetMemoryUse() => m_memoryUse;
    public override bool HasAnimation() => m_gifPlayer.IsAlive() || m_videoPlayerComp.IsAlive();

    /// <summary>A GIF that is paused counts too.</summary>
    public override bool IsPlayingAnimation() => m_gifPlayer.IsAlive() || m_videoPlayerComp.OrNull()?.IsPlaying == true;

    public override void StopAnimation()
    {
        m_gifPlayer.OrNull()?.Pause();
        m_videoPlayerComp.OrNull()?.Pause();
    }

    public override void PlayAnimation()
    {
        m_gifPlayer.OrNull()?.Resume();
        m_videoPlayerComp.OrNull()?.Play();
    }

    public override void ResetToInitialAnimationState() { }

    public override void ReleaseResources()
    {
        if (m_myMaterial is null)
            return;
        ClearTextures();
        m_myMaterial = null;
    }

    protected override void OnCreated() => RememberBox();

    protected override void CloneFrom(Component source, CloneMap copies)
    {
        base.CloneFrom(source, copies);
        var original = (BrelunImageModel)source;
        CloneLook(original, copies);
        m_gifPlayer = copies.Of(original.m_gifPlayer.OrNull());
        m_maxMemoryAllowed = original.m_maxMemoryAllowed;
        m_currentImageType = original.m_currentImageType;
        m_memoryUse = original.m_memoryUse;
        m_autoSetAspectRatio = original.m_autoSetAspectRatio;
    }

    [AnyThread]
    private static (Texture? Texture, PictureEdge Edge) ReadPicture(byte[] file)
    {
        (int width, int height) = PictureFile.SizeOf(file) ?? (1, 1);
        float narrowness = (float)Math.Max(width, height) / Math.Min(width, height);
        Texture? texture = PictureFile.LoadPhoto(file, (int)MathF.Min(k_longestSide * MathF.Sqrt(narrowness), k_longestOfNarrow));
        return (texture, texture is null ? default : PictureEdges.Find(texture));
    }

    private void ShowPicture((Texture? Texture, PictureEdge Edge) picture)
    {
        m_reading = null;
        if (picture.Texture is null)
        {
            Fail();
            return;
        }
        m_memoryUse = GameUtils.GetTextureMemoryUse(picture.Texture);
        Show(picture.Texture, picture.Edge);
    }

    private void PlayGif(byte[] bytes)
    {
        BrelunGIFPlayer player = m_gifPlayer = m_gifPlayer.OrNull() ?? SceneObject.Add<BrelunGIFPlayer>();
        player.m_maxMemoryAllowedMB = m_maxMemoryAllowed;
        player.PlayFromBytes(bytes, () =>
        {
            if (player.Texture is not { } texture)
            {
                Fail();
                return;
            }
            m_memoryUse = player.GetMemoryUse();
            Show(texture, player.Edge);
        });
    }

    private void Show(Texture texture, PictureEdge edge)
    {
        m_myMaterial!.Texture = texture;
        TakeShape(texture, edge);
        ShowQuad(true);
        Answer(m_onLoadedCallback);
    }

    private void Fail()
    {
        Log.Warning("failed to load image");
        Answer(m_onFailedCallback);
    }

    /// <summary>Calls back once and forgets both callbacks: those who wait for them hold the whole file.</summary>
    private void Answer(Action? callback)
    {
        (m_onLoadedCallback, m_onFailedCallback) = (null, null);
        callback?.Invoke();
    }

    private void DropGifPlayer()
    {
        m_gifPlayer.OrNull()?.Uninitialize();
        m_gifPlayer = null;
    }
}
