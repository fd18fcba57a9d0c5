namespace Brelun.Xr;

/// <summary>Marks what holds things, but doesn't keep the camera that follows them from going through it.</summary>
public interface I_SeenThrough;
