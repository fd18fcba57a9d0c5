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

    private List<(SceneObject Part, Mesh Shape)>? m_solids;

    /// <summary>Boxes around its parts, in its own frame; none until they are found, and for what counts as a whole.</summary>
    private IReadOnlyList<Bounds> m_boxes = [];

    /// <summary>The same for when it doesn't play. Shared with all copies that are made once they are found.</summary>
    private IReadOnlyList<Bounds>? m_stillBoxes;

    /// <summary>Boxes around wherever its solids come to that move while it plays, in its own frame: between the blades of a propeller one points at that.</summary>
    private Dictionary<SceneObject, Bounds> m_moves = [];

    private bool? m_hasBones;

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

    public override void StopAnimation()
    {
        m_myAnimation.OrNull()?.Stop();
        FindBoxes();
    }

    public override void PlayAnimation()
    {
        if (m_animationClips.Length == 0)
            return;
        m_myAnimation.OrNull()?.Play(m_animationClips[0].Name);
        FindBoxes();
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
        Bounds box = base.Measure(transform);
        LookAtMoves(() => box = box.With(base.Measure(transform)));
        return box;
    }

    /// <summary>Looks at the model in many of its moves, if it plays.</summary>
    private void LookAtMoves(Action look)
    {
        const int most = 32, fewest = 6, mostParts = 4000;
        if (m_myAnimation.OrNull() is not { IsPlaying: true, Current: { } clip } player)
            return;
        // All in one frame: of what has thousands of parts there are fewer looks.
        int samples = Math.Clamp(mostParts / Math.Max(SceneObject.GetAllBelow<SurfaceRenderer>().Count, 1), fewest, most);
        for (int i = 0; i < samples; i++)
        {
            // Never in step with what comes again within the clip.
            player.ShowAt(clip.Length * (i * k_goldenRatio % 1));
            look();
        }
    }

    /// <summary>What would take long to search counts as a whole, and so does what bones move.</summary>
    private bool IsWhole => GetTriangleCount() > k_heavy || IsPlayingAnimation() && (m_hasBones ??= SceneObject.GetBelow<SkinnedMeshRenderer>() is not null);

    IReadOnlyList<Bounds> I_HasGaps.Boxes => m_boxes;

    private protected override IReadOnlyList<Bounds> Solids => m_boxes;

    bool I_HasGaps.IsInGap(in Ray ray, float length)
    {
        if (IsWhole)
            return false;
        Vector3 from = Transform.ToLocalPoint(ray.Origin), way = Transform.ToLocalPoint(ray.At(length)) - from;
        foreach ((SceneObject part, Mesh shape) in m_solids ??= FindSolids())
            if (m_moves.TryGetValue(part, out Bounds room)
                ? room.Raycast(new Ray(from, way), out float distance) && distance < 1
                : World.Physics.Baked.IsMet(shape, part.Transform, ray, length))
                return false;
        return true;
    }

    /// <param name="toOwn">From the world.</param>
    private Dictionary<SceneObject, Bounds> FindMoves(Matrix4x4 toOwn)
    {
        if (!IsPlayingAnimation())
            return [];
        HashSet<SceneObject> nodes = [.. (m_myAnimation!.Current?.Tracks ?? []).Select(track => m_myAnimation.Nodes[track.Node])];
        List<(SceneObject Part, Mesh Shape)> moving = m_solids!.FindAll(solid => IsMoved(solid.Part));
        var moves = new Dictionary<SceneObject, Bounds>();
        LookAtMoves(() =>
        {
            foreach ((SceneObject part, Mesh shape) in moving)
            {
                Bounds box = shape.Bounds.Transformed(part.Transform.ToWorld * toOwn);
                moves[part] = moves.TryGetValue(part, out Bounds others) ? others.With(box) : box;
            }
        });
        return moves;

        bool IsMoved(SceneObject? part) => part is not null && (nodes.Contains(part) || IsMoved(part.Parent));
    }

    /// <summary>Beside the scene: on a full table there are ten of them.</summary>
    /// <param name="then">Called in any case, once they are known.</param>
    internal void FindBoxes(Action? then = null)
    {
        bool isPlaying = IsPlayingAnimation();
        if ((IsWhole ? [] : isPlaying ? null : m_stillBoxes) is { } known)
        {
            m_moves = [];
            TakeBoxes(known);
            then?.Invoke();
            return;
        }
        m_solids ??= FindSolids();
        Matrix4x4.Invert(Transform.ToWorld, out Matrix4x4 toOwn);
        m_moves = FindMoves(toOwn);
        List<(Mesh, Matrix4x4)> still = [.. m_solids.Where(solid => !m_moves.ContainsKey(solid.Part))
            .Select(solid => (solid.Shape, solid.Part.Transform.ToWorld * toOwn))];
        Bounds[] moving = [.. m_moves.Values];
        int triangles = GetTriangleCount();
        World.Background.Run(this, () => FindBoxes(still, moving, triangles), found =>
        {
            if (!isPlaying)
                m_stillBoxes = found;
            if (isPlaying == IsPlayingAnimation())
                TakeBoxes(found);
            then?.Invoke();
        }, failure =>
        {
            Log.Error($"{this} counts as a whole, because its parts can't be measured", failure);
            then?.Invoke();
        });
    }

    private void TakeBoxes(IReadOnlyList<Bounds> boxes)
    {
        m_boxes = boxes;
        SolidsChanged();
    }

    /// <param name="moving">Boxes around what moves.</param>
    [AnyThread]
    private static List<Bounds> FindBoxes(List<(Mesh Shape, Matrix4x4 Frame)> still, Bounds[] moving, int triangles)
    {
        const int most = 8, mostPieces = 4000;
        // Triangles that follow each other are neighbours: of a fine mesh several make one piece.
        int corners = 3 * (triangles / mostPieces + 1);
        List<Bounds> pieces = [.. moving];
        foreach ((Mesh shape, Matrix4x4 frame) in still)
        {
            Vector3[] points = Array.ConvertAll(shape.Vertices, vertex => Vector3.Transform(vertex, frame));
            foreach (int[] piece in shape.SubMeshes.SelectMany(mesh => mesh.Chunk(corners)))
                pieces.Add(Bounds.FromPoints(Array.ConvertAll(piece, corner => points[corner])));
        }
        return FewBoxes.Around(pieces, most);
    }

    protected override void OnCreated() => FindAnimation();

    protected override void CloneFrom(Component source, CloneMap copies)
    {
        base.CloneFrom(source, copies);
        var original = (Brelun3DModel)source;
        (m_animationClips, m_meshes, m_materials) = (original.m_animationClips, original.m_meshes, original.m_materials);
        (m_boxes, m_stillBoxes) = (original.m_boxes, original.m_stillBoxes);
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
