namespace Brelun.Xr;

/// <summary>A thing whose box is larger than what is seen of it, as a word is: who points between its letters means what is behind.</summary>
public interface I_HasGaps
{
    bool IsInGap(in Ray ray);
}
