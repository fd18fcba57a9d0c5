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

    /// <summary>Found when something is first put beside it, and none until then.</summary>
    private List<Bounds>? m_boxes;

    /// <summary>Those of its solids that move while it plays, and whether bones move it. Found when somebody points at it while it plays.</summary>
    private HashSet<SceneObject>? m_moving;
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
        m_boxes = null;
    }

    public override void PlayAnimation()
    {
        m_boxes = null;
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

    /// <summary>What would take long to search counts as a whole, and so does what bones move.</summary>
    private bool IsWhole => GetTriangleCount() > k_heavy || IsPlayingAnimation() && (m_hasBones ??= SceneObject.GetBelow<SkinnedMeshRenderer>() is not null);

    IReadOnlyList<Bounds> I_HasGaps.Boxes
    {
        get
        {
            if (IsWhole)
                return [];
            if (m_boxes is null)
                BeginToFindBoxes();
            return m_boxes!;
        }
    }

    bool I_HasGaps.IsInGap(in Ray ray, float length)
    {
        if (IsWhole)
            return false;
        foreach ((SceneObject part, Mesh shape) in m_solids ??= FindSolids())
            if (FindRoomOfMoves(part, shape) is { } room
                ? room.Raycast(ray, out float way) && way < length
                : World.Physics.Baked.IsMet(shape, part.Transform, ray, length))
                return false;
        return true;
    }

    /// <summary>
    /// A box in the world around wherever a part may turn to while the model plays: between the blades of a propeller one points at that. Null if it
    /// keeps still.
    /// </summary>
    private Bounds? FindRoomOfMoves(SceneObject part, Mesh shape)
    {
        if (!IsPlayingAnimation() || !(m_moving ??= FindMoving()).Contains(part))
            return null;
        Vector3 middle = part.Transform.ToWorldPoint(shape.Bounds.Center);
        return new Bounds(middle, new Vector3(Vector3.Distance(middle, part.Transform.ToWorldPoint(shape.Bounds.Max))));
    }

    private HashSet<SceneObject> FindMoving()
    {
        HashSet<SceneObject> nodes = [.. (m_myAnimation!.Current?.Tracks ?? []).Select(track => m_myAnimation.Nodes[track.Node])];
        return [.. m_solids!.Select(static solid => solid.Part).Where(IsMoved)];

        bool IsMoved(SceneObject? part) => part is not null && (nodes.Contains(part) || IsMoved(part.Parent));
    }

    /// <summary>Beside the scene: on a full table there are ten of them.</summary>
    private void BeginToFindBoxes()
    {
        m_boxes = [];
        Matrix4x4.Invert(Transform.ToWorld, out Matrix4x4 toOwn);
        List<(Mesh, Matrix4x4)> still = [];
        List<Bounds> moving = [];
        foreach ((SceneObject part, Mesh shape) in m_solids ??= FindSolids())
            if (FindRoomOfMoves(part, shape) is { } room)
                moving.Add(room.Transformed(toOwn));
            else
                still.Add((shape, part.Transform.ToWorld * toOwn));
        int triangles = GetTriangleCount();
        World.Background.Run(this, () => FindBoxes(still, moving, triangles), found => m_boxes = found);
    }

    /// <param name="moving">Boxes around what moves.</param>
    [AnyThread]
    private static List<Bounds> FindBoxes(List<(Mesh Shape, Matrix4x4 Frame)> still, List<Bounds> moving, int triangles)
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
