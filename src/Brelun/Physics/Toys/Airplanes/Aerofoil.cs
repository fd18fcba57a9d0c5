namespace Brelun.Physics;

/// <summary>How a wing's section lifts and brakes by its angle to the air, in degrees.</summary>
public sealed record Aerofoil(Curve CL, Curve CD)
{
    private static readonly Curve s_drag = new((-180, 0.05f), (-90, 1.3f), (-20, 0.28f), (-10, 0.06f), (0, 0.035f), (10, 0.06f), (20, 0.28f), (90, 1.3f), (180, 0.05f));

    /// <summary>Lifts at no angle too.</summary>
    public static readonly Aerofoil s_cambered = new(
        new Curve((-180, 0), (-135, 0.9f), (-90, 0), (-45, -1), (-18, -0.7f), (-12, -0.95f), (0, 0.25f), (12, 1.4f), (18, 1), (45, 1), (90, 0), (135, -0.9f), (180, 0)), s_drag);

    /// <summary>For tails.</summary>
    public static readonly Aerofoil s_straight = new(
        new Curve((-180, 0), (-135, 0.9f), (-90, 0), (-45, -1), (-18, -0.9f), (-13, -1.2f), (13, 1.2f), (18, 0.9f), (45, 1), (90, 0), (135, -0.9f), (180, 0)), s_drag);
}
