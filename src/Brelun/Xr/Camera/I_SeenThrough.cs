namespace Brelun.Xr;

/// <summary>Holds things, but not the camera that follows them.</summary>
public interface I_SeenThrough;
