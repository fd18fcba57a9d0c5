/*
 * Declares a singleton with no members beyond those it inherits.
 */
namespace Brelun.Xr;

[Pending]
public sealed class SpatialManager : Singleton<SpatialManager>;
