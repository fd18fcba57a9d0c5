namespace Platform.Physics;

/// <summary>How a surface rubs and bounces. Shared by colliders; changes act at once.</summary>
public sealed class PhysicMaterial
{
    /// <summary>What colliders without a material have.</summary>
    internal static readonly PhysicMaterial Plain = new();

    public float Bounciness { get; set => field = Sound(value); }
    public float StaticFriction { get; set => field = Sound(value); } = 0.6f;
    public float DynamicFriction { get; set => field = Sound(value); } = 0.6f;
    public CombineMode BounceCombine { get; set; }
    public CombineMode FrictionCombine { get; set; }

    public PhysicMaterial Copy() => (PhysicMaterial)MemberwiseClone();

    /// <summary>More than a hundred holds no better.</summary>
    private static float Sound(float value) => value > 0 ? MathF.Min(value, 100) : 0;

    internal static float Bounce(PhysicMaterial a, PhysicMaterial b) =>
        Combine(a.Bounciness, b.Bounciness, a.BounceCombine, b.BounceCombine);

    internal static float Friction(PhysicMaterial a, PhysicMaterial b, bool slides) => slides
        ? Combine(a.DynamicFriction, b.DynamicFriction, a.FrictionCombine, b.FrictionCombine)
        : Combine(a.StaticFriction, b.StaticFriction, a.FrictionCombine, b.FrictionCombine);

    /// <summary>Where the two ask for different ways, the higher number wins.</summary>
    private static float Combine(float a, float b, CombineMode modeA, CombineMode modeB) =>
        (CombineMode)Math.Max((int)modeA, (int)modeB) switch
        {
            CombineMode.Multiply => a * b,
            CombineMode.Minimum => MathF.Min(a, b),
            CombineMode.Maximum => MathF.Max(a, b),
            _ => (a + b) / 2,
        };
}

/// <summary>Stored as numbers.</summary>
public enum CombineMode { Average = 0, Multiply = 1, Minimum = 2, Maximum = 3 }
