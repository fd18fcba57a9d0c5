namespace Brelun.Xr;

/// <summary>A thing whose box is larger than what is seen of it, as a word is: who points between its letters means what is behind.</summary>
public interface I_HasGaps
{
    bool IsInGap(in Ray ray);

    /// <summary>How far it is seen beyond its box on each side, in metres: as far as the plates behind letters reach.</summary>
    Vector3 Rim { get; }
}
