using Platform.Animation;

namespace Brelun.Content;

/// <summary>A model from a glTF file, which may move.</summary>
public sealed class Brelun3DModel : BrelunModel, I_HasGaps
{
    private const float k_goldenRatio = 0.618034f;

    private AnimationClip[] m_animationClips = [];
    private AnimationPlayer? m_myAnimation;

    /// <summary>Shared with all copies. Kept, because nothing finds the parts of a model that is being destroyed.</summary>
    private Mesh[] m_meshes = [];

    private Material[] m_materials = [];

    /// <summary>Found when somebody first points at it.</summary>
    private List<(SceneObject Part, Mesh Shape)>? m_solids;

    /// <param name="clips">What came with the file.</param>
    public void InitializeWith(int triangleCount, AnimationClip[] clips)
    {
        InitializeWith(triangleCount);
        m_animationClips = clips;
        FindAnimation();
        foreach (AnimationClip clip in clips)
            m_myAnimation!.AddClip(clip);
        List<SurfaceRenderer> surfaces = [.. SceneObject.GetAllBelow<SurfaceRenderer>(inactiveToo: true)];
        m_meshes = [.. surfaces.Select(static surface => surface.Mesh).OfType<Mesh>().Distinct()];
        m_materials = [.. surfaces.SelectMany(static surface => surface.Materials).Distinct()];
    }

    public override bool HasAnimation() => m_myAnimation.IsAlive();
    public override bool IsPlayingAnimation() => m_myAnimation.OrNull() is { IsPlaying: true };
    public override void StopAnimation() => m_myAnimation.OrNull()?.Stop();

    public override void PlayAnimation()
    {
        if (m_animationClips.Length > 0)
            m_myAnimation.OrNull()?.Play(m_animationClips[0].Name);
    }

    /// <summary>Bytes of its pictures. Of all that serve the same purpose, the first one counts.</summary>
    public override long GetMemoryUse()
    {
        var sizes = new Dictionary<string, long>();
        foreach (Material material in m_materials)
            foreach ((string purpose, Texture texture) in material.Textures)
                sizes.TryAdd(purpose, GameUtils.GetTextureMemoryUse(texture));
        return sizes.Values.Sum();
    }

    public override void ReleaseResources()
    {
        foreach (Material material in m_materials)
            GameUtils.DestroyMaterialAndTextures(material);
        foreach (Mesh mesh in m_meshes)
            mesh.Destroy();
    }

    /// <summary>The box around the model. While it plays, that has room for all its moves: it can be taken wherever it is at the time.</summary>
    internal override Bounds Measure(Transform transform)
    {
        const int most = 32, fewest = 6, mostParts = 4000;
        Bounds box = base.Measure(transform);
        if (m_myAnimation.OrNull() is not { IsPlaying: true, Current: { } clip } player)
            return box;
        // All in one frame: of what has thousands of parts there are fewer looks.
        int samples = Math.Clamp(mostParts / Math.Max(SceneObject.GetAllBelow<SurfaceRenderer>().Count, 1), fewest, most);
        for (int i = 0; i < samples; i++)
        {
            // Never in step with what comes again within the clip.
            player.ShowAt(clip.Length * (i * k_goldenRatio % 1));
            box = box.With(base.Measure(transform));
        }
        return box;
    }

    /// <summary>What moves, or would take long to search, counts as a whole.</summary>
    bool I_HasGaps.IsInGap(in Ray ray, float length)
    {
        if (IsPlayingAnimation() || GetTriangleCount() > k_heavy)
            return false;
        foreach ((SceneObject part, Mesh shape) in m_solids ??= FindSolids())
            if (World.Physics.Baked.IsMet(shape, part.Transform, ray, length))
                return false;
        return true;
    }

    protected override void OnCreated() => FindAnimation();

    protected override void CloneFrom(Component source, CloneMap copies)
    {
        base.CloneFrom(source, copies);
        var original = (Brelun3DModel)source;
        (m_animationClips, m_meshes, m_materials) = (original.m_animationClips, original.m_meshes, original.m_materials);
    }

    private void FindAnimation()
    {
        m_myAnimation = m_myAnimation.OrNull() ?? Get<AnimationPlayer>();
        if (!m_myAnimation.IsAlive() && m_animationClips.Length > 0)
            m_myAnimation = SceneObject.Add<AnimationPlayer>();
        if (m_myAnimation.IsAlive())
            m_myAnimation.Loops = true;
    }
}
