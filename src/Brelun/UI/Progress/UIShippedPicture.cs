namespace Brelun.UI;

/// <summary>A picture that came with the program, as large as its place.</summary>
public sealed class UIShippedPicture : Component
{
    private const int k_longestSide = 1280;

    [Authored] public MeshRenderer m_face = null!;
    [Authored] public Vector2 m_size;
    [Authored] public float m_radius;

    /// <summary>Path of the picture among the shipped files.</summary>
    [Authored(optional: true)] public string m_file = "";

    private string m_shown = "";

    /// <summary>Whether the picture came with this build, which may have none.</summary>
    internal bool IsThere => World.Shipped.Find(m_file) is not null;

    /// <summary>Width by height of the picture in its file, also before it is shown. Null without one.</summary>
    internal float? FindAspect() =>
        World.Shipped.Find(m_file) is { } path && PictureFile.SizeOf(File.ReadAllBytes(path)) is var (width, height) ? (float)width / height : null;

    public void Show(string file)
    {
        m_file = file;
        Load();
    }

    protected override void OnCreated() => Load();
    protected override void OnDestroyed() => m_face.Material?.Texture?.Destroy();

    private void Load()
    {
        if (m_file == m_shown)
            return;
        string file = m_shown = m_file;
        m_face.IsEnabled = false;
        if (World.Shipped.Find(file) is not { } path)
            return;
        World.Background.Run(this, () => PictureFile.LoadPhoto(File.ReadAllBytes(path), k_longestSide), picture =>
        {
            if (file != m_shown || picture is null)
                return;
            picture.Filter = TextureFilter.SmoothWithMips;
            m_face.Material!.Texture?.Destroy();
            m_face.Material.Texture = picture;
            m_face.Mesh = World.Service<UiAssets>().PictureOf(m_size, m_radius, (float)picture.Width / picture.Height);
            m_face.IsEnabled = true;
        });
    }
}
