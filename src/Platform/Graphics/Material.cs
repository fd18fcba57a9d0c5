namespace Platform.Graphics;

/// <summary>
/// How a surface is drawn. Materials are compared by identity and shared; who needs one of its own clones and
/// destroys it.
/// </summary>
public sealed class Material(Shading shading, Colour colour)
{
    public Shading Shading { get; set; } = shading;

    public Colour Colour { get; set; } = colour;

    /// <summary>
    /// A second colour for what the shading does with one: the rim, the lines of a grid, the edges of an interface part. Without
    /// alpha there is none.
    /// </summary>
    public Colour Accent { get; set; } = Colour.Clear;

    public Texture? Texture { get; set; }

    /// <summary>Lit surfaces: bumps, glow and the like, or null for a plain one.</summary>
    public SurfaceDetail? Detail { get; set; }

    /// <summary>All its pictures and what each is for.</summary>
    public IEnumerable<(string Purpose, Texture Texture)> Textures
    {
        get
        {
            if (Texture is not null)
                yield return ("Colour", Texture);
            foreach ((string purpose, SurfaceMap map) in Detail?.Maps ?? [])
                yield return (purpose, map.Texture);
        }
    }

    /// <summary>Lit and unlit surfaces: where alpha is less, there is a hole. 0 for none.</summary>
    public float AlphaCutoff { get; set; }

    /// <summary>How far a surface is pushed in, in metres: interface parts along their own z, grids along their normals.</summary>
    public float Sink { get; set; }

    /// <summary>Repeats of the texture, or lines of a grid, along each axis.</summary>
    public Vector2 Tiling { get; set; } = Vector2.One;

    public Vector2 TextureOffset { get; set; }
    public float Metallic { get; set; }
    public float Roughness { get; set; } = 0.55f;

    /// <summary>Blends by alpha, hides nothing behind it and casts no shadow.</summary>
    public bool IsTransparent { get; set; }

    /// <summary>None of the surfaces of a transparent thing shows through another one.</summary>
    public bool ShowsNearestOnly { get; set; }

    public bool IsDoubleSided { get; set; }

    /// <summary>Shows through whatever stands before it.</summary>
    public bool IgnoresDepth { get; set; }

    /// <summary>It is drawn before things and windows, as the camera's foreground is. What hangs close before the eye still hides it.</summary>
    public bool IsForemost { get; set; }

    /// <summary>Lit surfaces: vertex alpha says how much ambient light reaches the place.</summary>
    public bool HasBakedShade { get; set; }

    /// <summary>
    /// Lower numbers are drawn first; 2000 for solid things, 3000 for transparent ones. From 2500 on, equals are drawn
    /// from far to near.
    /// </summary>
    public int? DrawOrder { get; set; }

    /// <summary>The material that this one and all its clones come from, or null for an original.</summary>
    public Material? Origin { get; private init; }

    public Material Clone() => new(Shading, Colour)
    {
        Accent = Accent,
        Texture = Texture,
        Detail = Detail,
        AlphaCutoff = AlphaCutoff,
        Sink = Sink,
        Tiling = Tiling,
        TextureOffset = TextureOffset,
        Metallic = Metallic,
        Roughness = Roughness,
        IsTransparent = IsTransparent,
        ShowsNearestOnly = ShowsNearestOnly,
        IsDoubleSided = IsDoubleSided,
        IgnoresDepth = IgnoresDepth,
        IsForemost = IsForemost,
        HasBakedShade = HasBakedShade,
        DrawOrder = DrawOrder,
        Origin = Origin ?? this,
    };

    /// <summary>Whether both are the same material or clones of it.</summary>
    public bool IsSameKindAs(Material other) => (Origin ?? this) == (other.Origin ?? other);
}

public enum Shading
{
    /// <summary>Sun, ambient light, metal and roughness.</summary>
    Lit,

    /// <summary>The pure colour, exact on screen.</summary>
    Unlit,

    /// <summary>
    /// Interface parts, exact on screen: their own light from above in the mesh's frame, whose readers look along z.
    /// The accent colours what does not face the reader.
    /// </summary>
    Interface,

    /// <summary>Colour, and the accent where the surface turns away.</summary>
    Rim,

    /// <summary>Colour, and the accent as lines along the texture's axes.</summary>
    Grid,

    /// <summary>A wall of light with the accent as lines a quarter metre apart; brighter near things, and gone at its top.</summary>
    Boundary,

    MatCap,
    Hologram,

    /// <summary>Hides what is behind it and shows nothing itself.</summary>
    DepthOnly,

    /// <summary>The colour where something keeps the sun from a level surface, and nothing elsewhere.</summary>
    Shade,
}
