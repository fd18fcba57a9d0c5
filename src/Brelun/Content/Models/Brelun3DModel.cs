using Platform.Animation;

namespace Brelun.Content;

/// <summary>A model from a glTF file, which may move.</summary>
public sealed class Brelun3DModel : BrelunModel
{
    private AnimationClip[] m_animationClips = [];
    private AnimationPlayer? m_myAnimation;

    /// <param name="clips">What came with the file.</param>
    public void InitializeWith(int triangleCount, AnimationClip[] clips)
    {
        InitializeWith(triangleCount);
        m_animationClips = clips;
        FindAnimation();
        foreach (AnimationClip clip in clips)
            m_myAnimation!.AddClip(clip);
    }

    public override bool HasAnimation() => m_myAnimation.IsAlive();
    public override bool IsPlayingAnimation() => m_myAnimation.OrNull() is { IsPlaying: true };
    public override void StopAnimation() => m_myAnimation.OrNull()?.Stop();

    public override void PlayAnimation()
    {
        if (m_animationClips.Length > 0)
            m_myAnimation.OrNull()?.Play(m_animationClips[0].Name);
    }

    /// <summary>Of pictures. Of all that serve the same purpose, the first one counts.</summary>
    public override long GetMemoryUse()
    {
        var sizes = new Dictionary<string, long>();
        foreach (Material material in Surfaces.SelectMany(static renderer => renderer.Materials))
            foreach ((string purpose, Texture texture) in material.Textures)
                sizes.TryAdd(purpose, GameUtils.GetTextureMemoryUse(texture));
        return sizes.Values.Sum();
    }

    public override void ReleaseResources()
    {
        foreach (SurfaceRenderer renderer in Surfaces)
        {
            foreach (Material material in renderer.Materials)
                GameUtils.DestroyMaterialAndTextures(material);
            renderer.Mesh?.Destroy();
        }
    }

    protected override void OnCreated() => FindAnimation();

    protected override void CloneFrom(Component source, CloneMap copies)
    {
        base.CloneFrom(source, copies);
        m_animationClips = ((Brelun3DModel)source).m_animationClips;
    }

    private IEnumerable<SurfaceRenderer> Surfaces => SceneObject.GetAllBelow<SurfaceRenderer>(inactiveToo: true);

    private void FindAnimation()
    {
        m_myAnimation = m_myAnimation.OrNull() ?? Get<AnimationPlayer>();
        if (!m_myAnimation.IsAlive() && m_animationClips.Length > 0)
            m_myAnimation = SceneObject.Add<AnimationPlayer>();
        if (m_myAnimation.IsAlive())
            m_myAnimation.Loops = true;
    }
}
