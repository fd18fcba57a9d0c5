namespace Brelun.Manipulation;

/// <summary>The least upright rectangle in which an eye sees some things, measured a metre before it.</summary>
internal struct SeenOutline(Transform eye)
{
    /// <summary>Metres before the eye: what lies nearer or behind it counts as there.</summary>
    private const float k_nearest = 0.05f;

    private readonly Matrix4x4 m_toEye = Matrix4x4.CreateTranslation(-eye.Position) * Matrix4x4.CreateFromQuaternion(eye.Rotation.Inverse());

    internal Vector2 Least { get; private set; } = new(float.PositiveInfinity);
    internal Vector2 Most { get; private set; } = new(float.NegativeInfinity);

    /// <summary>Metres before the eye at which the first of it is.</summary>
    internal float Nearest { get; private set; } = float.PositiveInfinity;

    /// <summary>Takes in what is drawn of an object and all below it.</summary>
    /// <param name="parts">Room for them, to be used again.</param>
    internal void Add(SceneObject thing, List<SurfaceRenderer> parts)
    {
        parts.Clear();
        thing.GetAllBelow(parts);
        foreach (SurfaceRenderer part in parts)
            if (part is { IsEnabled: true, IsBacking: false, Mesh: { } mesh })
                Add(part, mesh);
    }

    internal void Add(Bounds box, in Matrix4x4 toWorld)
    {
        Span<Vector3> corners = stackalloc Vector3[8];
        for (int i = 0; i < corners.Length; i++)
            corners[i] = box.Corner(i);
        Add(corners, toWorld);
    }

    private void Add(SurfaceRenderer part, Mesh mesh)
    {
        if (part is SkinnedMeshRenderer || part.MorphWeights.Length > 0)
        {
            Add(part.WorldBounds, Matrix4x4.Identity);
            return;
        }
        // Most parts lie among the others, which their boxes tell sooner.
        Matrix4x4 toWorld = part.Transform.ToWorld;
        SeenOutline withBox = this;
        withBox.Add(mesh.Bounds, toWorld);
        if (withBox.Least != Least || withBox.Most != Most)
            Add(mesh.Outermost, toWorld);
    }

    private void Add(ReadOnlySpan<Vector3> points, in Matrix4x4 toWorld)
    {
        Matrix4x4 toEye = toWorld * m_toEye;
        foreach (Vector3 point in points)
        {
            Vector3 seen = Vector3.Transform(point, toEye);
            float depth = MathF.Max(seen.Z, k_nearest);
            var place = new Vector2(seen.X / depth, seen.Y / depth);
            Least = Vector2.Min(Least, place);
            Most = Vector2.Max(Most, place);
            Nearest = MathF.Min(Nearest, depth);
        }
    }
}
