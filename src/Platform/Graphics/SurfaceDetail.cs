namespace Platform.Graphics;

/// <summary>What a lit surface shows beside its colour, point by point. Never changed once made: materials share it.</summary>
public sealed class SurfaceDetail
{
    private static int s_count;

    public int Id { get; } = Interlocked.Increment(ref s_count);

    /// <summary>Bumps. Red points to the right on the picture, green up, blue out of it.</summary>
    public SurfaceMap? Normals { get; init; }

    /// <summary>Red says how much light from around reaches the place.</summary>
    public SurfaceMap? Occlusion { get; init; }

    /// <summary>Green is roughness, blue is metal; both multiply the material's own.</summary>
    public SurfaceMap? Metal { get; init; }

    /// <summary>Picture that multiplies <see cref="Glow"/>.</summary>
    public SurfaceMap? GlowMap { get; init; }

    /// <summary>Light that comes from the surface itself. Linear, may be more than 1.</summary>
    public Vector3 Glow { get; init; }

    public IEnumerable<(string Purpose, SurfaceMap Map)> Maps
    {
        get
        {
            if (Normals is not null)
                yield return (nameof(Normals), Normals);
            if (Occlusion is not null)
                yield return (nameof(Occlusion), Occlusion);
            if (Metal is not null)
                yield return (nameof(Metal), Metal);
            if (GlowMap is not null)
                yield return (nameof(GlowMap), GlowMap);
        }
    }
}

public sealed class SurfaceMap(Texture texture)
{
    public Texture Texture => texture;
    public float Strength { get; init; } = 1;

    /// <summary>Lies on the mesh's second texture points.</summary>
    public bool IsOnSecondPoints { get; init; }

    /// <summary>The way from the mesh's texture points to those of this picture.</summary>
    public Matrix3x2 Placement { get; init; } = Matrix3x2.Identity;
}
