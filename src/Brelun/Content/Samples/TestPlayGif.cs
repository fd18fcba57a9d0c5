/*
 * Takes the bytes of a GIF from the web or from the shipped files and hands both to Play, which
 * starts the player and, in its callback, puts the player's texture on the player's own renderer.
 * An empty path and a failed load only reach the log. The texture is kept so that OnDestroyed can
 * destroy it if asked to.
 */
namespace Brelun.Content;

/// <summary>Fetches a GIF and lets it run on the player's own surface.</summary>
[Agreed]
public sealed class TestPlayGif : Component
{
    private Texture? m_shown;

    [Authored] public BrelunGIFPlayer m_player = null!;

    /// <summary>A web address, or a file that comes with the program.</summary>
    [Authored(optional: true)] public string m_GifPath = "";

    /// <summary>What it showed ends with it.</summary>
    [Authored(optional: true)] public bool m_autoReleaseResouces;

    protected override void OnStart()
    {
        if (m_GifPath.Length == 0)
            Log.Info("URL is nothing.");
        else if (m_GifPath.StartsWith("http", StringComparison.OrdinalIgnoreCase))
            World.Web.Get(this, m_GifPath, answer =>
            {
                if (answer.HasSucceeded)
                    Play(answer.Bytes);
                else
                    Log.Warning($"File load error.\n{answer.Error}");
            });
        else
            World.Background.Run(this, () => World.Shipped.Read(m_GifPath), Play, failure => Log.Warning($"File load error.\n{failure.Message}"));
    }

    protected override void OnDestroyed()
    {
        if (m_autoReleaseResouces)
        {
            m_shown?.Destroy();
            return;
        }
        if (m_player.IsHeld())
            m_player.ReleaseResources();
        Log.Info("material leak");
    }

    private void Play(byte[] file) => m_player.PlayFromBytes(file, () =>
    {
        // Assigned before the checks, so OnDestroyed knows the texture even where the player has
        // no renderer.
        if ((m_shown = m_player.Texture) is not { } picture || m_player.Get<MeshRenderer>() is not { } renderer)
            return;
        renderer.Material = new Material(Shading.Unlit, Colour.White) { Texture = picture };
        Transform surface = m_player.Transform;
        // Keeps the height and fits the width: 400 by 200 pixels at a height of 0.5 give a width
        // of 1.
        surface.LocalScale = surface.LocalScale with { X = surface.LocalScale.Y * picture.Width / picture.Height };
    });
}
