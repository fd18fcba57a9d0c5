namespace Platform.Physics;

/// <summary>How a surface rubs and bounces. Shared by colliders; changes act at once.</summary>
public sealed class PhysicMaterial
{
    public float Bounciness { get; set; }
    public float StaticFriction { get; set; } = 0.6f;
    public float DynamicFriction { get; set; } = 0.6f;
    public CombineMode BounceCombine { get; set; }
    public CombineMode FrictionCombine { get; set; }
}

/// <summary>Stored as numbers.</summary>
public enum CombineMode { Average = 0, Multiply = 1, Minimum = 2, Maximum = 3 }
