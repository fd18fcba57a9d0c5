using Brelun.Xr;

namespace Brelun.House;

/// <summary>The leaves of a plant: things aren't put behind them, but who points there means what is seen between them.</summary>
internal sealed class Leaves : Component, I_HasGaps
{
    public bool IsInGap(in Ray ray, float length) => true;
}
