namespace Brelun.Physics;

/// <summary>The wing on the same object turns as a whole.</summary>
public sealed class ControlSurfaceAllMoving : AircraftControlSurface;
