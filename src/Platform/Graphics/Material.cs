namespace Platform.Graphics;

/// <summary>
/// How a surface is drawn. Materials are compared by identity and shared; who needs one of its own clones and
/// destroys it.
/// </summary>
public sealed class Material(Shading shading, Colour colour)
{
    private readonly Dictionary<string, Vector4> m_values = [];

    public Shading Shading { get; set; } = shading;

    /// <summary>Also reached as "_Color".</summary>
    public Colour Colour { get; set; } = colour;

    public Texture? Texture { get; set; }
    public float Metallic { get; set; }
    public float Roughness { get; set; } = 0.55f;
    public bool IsTransparent { get; set; }
    public bool IsDoubleSided { get; set; }

    /// <summary>Lower numbers are drawn first; 2000 for solid things, 3000 for transparent ones.</summary>
    public int? DrawOrder { get; set; }

    /// <summary>The material that this one and all its clones come from.</summary>
    public Material Origin { get; private init; } = null!;

    public bool IsDestroyed { get; private set; }

    public Colour GetColour(string name) =>
        name == "_Color" ? Colour : m_values.TryGetValue(name, out Vector4 v) ? new Colour(v.X, v.Y, v.Z, v.W) : Colour.White;

    public void SetColour(string name, Colour value)
    {
        if (name == "_Color")
            Colour = value;
        else
            m_values[name] = value.ToVector();
    }

    public float GetFloat(string name) => m_values.TryGetValue(name, out Vector4 v) ? v.X : 0;
    public void SetFloat(string name, float value) => m_values[name] = new Vector4(value, 0, 0, 0);

    public Material Clone()
    {
        var copy = new Material(Shading, Colour)
        {
            Texture = Texture,
            Metallic = Metallic,
            Roughness = Roughness,
            IsTransparent = IsTransparent,
            IsDoubleSided = IsDoubleSided,
            DrawOrder = DrawOrder,
            Origin = Origin ?? this,
        };
        foreach ((string name, Vector4 value) in m_values)
            copy.m_values[name] = value;
        return copy;
    }

    /// <summary>True for a material and all clones of it.</summary>
    public bool IsSameKindAs(Material other) => (Origin ?? this) == (other.Origin ?? other);

    public void Destroy() => IsDestroyed = true;
}

public enum Shading
{
    /// <summary>Sun, ambient light, metal and roughness.</summary>
    Lit,

    /// <summary>The pure colour, exact on screen.</summary>
    Unlit,

    /// <summary>Interface parts: their own light from above, exact on screen.</summary>
    Interface,

    /// <summary>Colour plus "_RimColor" where the surface turns away.</summary>
    Rim,

    MatCap,
    Hologram,

    /// <summary>Hides what is behind it and shows nothing itself.</summary>
    DepthOnly,
}
