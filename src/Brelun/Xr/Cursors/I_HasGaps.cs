namespace Brelun.Xr;

/// <summary>A thing whose box is larger than what is seen of it, as that of a word or a model: who points past its parts means what is behind.</summary>
public interface I_HasGaps
{
    /// <summary>Whether a ray meets no part of it within a length.</summary>
    bool IsInGap(in Ray ray, float length);

    /// <summary>How far a word is seen beyond its box on each side, in metres: as far as the plates behind letters reach. Null for all else.</summary>
    Vector3? Rim => null;

    /// <summary>Boxes around its parts, in its own frame; none for what counts as a whole.</summary>
    IReadOnlyList<Bounds> Boxes => [];
}
