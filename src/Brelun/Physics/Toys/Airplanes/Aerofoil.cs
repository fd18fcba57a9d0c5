namespace Brelun.Physics;

/// <summary>How a wing's section lifts, brakes and pitches by its angle to the air, in degrees.</summary>
public sealed record Aerofoil(Curve CL, Curve CD, Curve CM)
{
    private static readonly Curve s_drag = new((-180, 0.05f), (-90, 1.3f), (-20, 0.28f), (-10, 0.06f), (0, 0.035f), (10, 0.06f), (20, 0.28f), (90, 1.3f), (180, 0.05f));

    /// <summary>A bent wing, which lifts at no angle too, and lowers its nose for it.</summary>
    public static readonly Aerofoil s_cambered = new(
        new Curve((-180, 0), (-135, 0.9f), (-90, 0), (-45, -1), (-18, -0.7f), (-12, -0.95f), (0, 0.25f), (12, 1.4f), (18, 1), (45, 1), (90, 0), (135, -0.9f), (180, 0)),
        s_drag, new Curve((-180, 0), (-20, 0.02f), (-12, -0.03f), (12, -0.03f), (20, -0.08f), (90, -0.25f), (180, 0)));

    /// <summary>A straight wing, for tails and for whoever also flies on his back.</summary>
    public static readonly Aerofoil s_straight = new(
        new Curve((-180, 0), (-135, 0.9f), (-90, 0), (-45, -1), (-18, -0.9f), (-13, -1.2f), (13, 1.2f), (18, 0.9f), (45, 1), (90, 0), (135, -0.9f), (180, 0)),
        s_drag, new Curve((-180, 0), (180, 0)));
}
