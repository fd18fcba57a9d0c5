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

    /// <summary>A value that the solver can work with: from 0 to a hundred, beyond which nothing holds better.</summary>
    private static float Sound(float value) => value > 0 ? MathF.Min(value, 100) : 0;

    internal static float Bounce(PhysicMaterial a, PhysicMaterial b) =>
        Combine(a.Bounciness, b.Bounciness, a.BounceCombine, b.BounceCombine);

    internal static float Friction(PhysicMaterial a, PhysicMaterial b, bool slides) => slides
        ? Combine(a.DynamicFriction, b.DynamicFriction, a.FrictionCombine, b.FrictionCombine)
        : Combine(a.StaticFriction, b.StaticFriction, a.FrictionCombine, b.FrictionCombine);

    /// <summary>Finds one value for two surfaces that touch. Where they ask for different ways, the higher number wins.</summary>
    private static float Combine(float a, float b, CombineMode modeA, CombineMode modeB) =>
        (CombineMode)Math.Max((int)modeA, (int)modeB) switch
        {
            CombineMode.Multiply => a * b,
            CombineMode.Minimum => MathF.Min(a, b),
            CombineMode.Maximum => MathF.Max(a, b),
            _ => (a + b) / 2,
        };
}

/// <summary>How the values of two surfaces that touch become one. Stored as numbers.</summary>
public enum CombineMode { Average = 0, Multiply = 1, Minimum = 2, Maximum = 3 }
